import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Button } from '@/ui/button';
import { leadsToEarlier } from '@/ui/earlier';
import { Field, FormSection } from '@/ui/form';
import { money } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import type { Chosen } from '@/ui/listField';
import { MoneyField } from '@/ui/numberField';
import { isBadMoney } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useLeave } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { svcErr } from '@/workspaces/service/errors';
import { CustomerField } from '@/workspaces/service/fields';
import { fetchRequest } from '@/workspaces/service/lists';
import { createQuotation } from '@/workspaces/service/quotations';
import { linesToSend, previewTotal, sentLine, type TypedLine, withQty } from '@/workspaces/service/quoteForm';
import { QuoteLineFields } from '@/workspaces/service/quoteLine';
import type { ServiceRequest } from '@/workspaces/service/requests';
import { pricingText, typedDec } from '@/workspaces/service/texts';
import { PRICING_METHODS, type PricingMethod } from '@/workspaces/service/workOrders';

type Params = Partial<Record<'request' | 'customer' | 'customer_name' | 'service_type' | 'description', string>>;
type Asked = Pick<ServiceRequest, 'customer_id' | 'customer_name' | 'service_type' | 'description'>;

const newLine = (key: string, description = ''): TypedLine => ({
  key,
  kind: 'service',
  description,
  qty: '1',
  price: '',
});

const formOf = ({ customer_id, customer_name, service_type, description }: Asked) => ({
  ...{ travel: '0', discount: '0', tax: '0' },
  customer: customer_id ? ({ id: customer_id, name: customer_name || '—' } as Chosen) : null,
  service_type: service_type ?? '',
  pricing_method: 'fixed' as PricingMethod,
  lines: [newLine('1', description ?? '')] as readonly TypedLine[],
});
const askedBy = ({ customer, customer_name, service_type, description }: Params): Asked => ({
  ...{ customer_id: customer || null, customer_name: customer_name || null },
  ...{ service_type: service_type || null, description: description || null },
});
const EMPTY = formOf(askedBy({}));

export default function NewQuotationScreen() {
  const params = useParams<Params>();
  return <NewQuotation key={JSON.stringify(params)} {...params} />;
}

/** Prices a job. It opens with what the address says of it, until the request itself is there. */
function NewQuotation({ request, ...link }: Params) {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const record = useForm<Asked, typeof EMPTY>(request ? () => fetchRequest(request) : null, formOf, EMPTY, {
    errorText: svcErr,
    start: askedBy(link),
    terms: ({ customer_id, customer_name }) => [customer_id, customer_name || null],
    proposes: true,
    rows: { lines: sentLine },
  });
  const { form, set, refuse } = record;
  const { customer, lines, pricing_method, travel, discount, tax } = form;
  const setLines = (change: (lines: readonly TypedLine[]) => readonly TypedLine[]) =>
    set((now) => ({ lines: change(now.lines) }));
  const open = (id: string) => leave(() => router.replace({ pathname: '/service/quotations/[id]', params: { id } }));
  const save = async () => {
    if (!customer) return refuse(t('mobile.svc2.wo.err_no_customer'));
    const sent = linesToSend(lines);
    if (sent.length === 0) return refuse(t('mobile.svc2.quote.err_no_lines'));
    if (sent.some((line) => withQty(line) !== line)) {
      setLines((all) => all.map(withQty)); // the cursor still stood in the field, and the total showed something else
      return refuse(t('mobile.svc2.quote.qty_one'));
    }
    const body = {
      ...{ customer_id: customer.id, request_id: request || null, pricing_method },
      service_type: form.service_type.trim() || null,
      travel_fee: typedDec(travel) || '0',
      discount_amount: typedDec(discount) || '0',
      tax_amount: typedDec(tax) || '0',
      lines: sent.map(sentLine),
    };
    await record.act(
      'save',
      () => createQuotation(body).catch(leadsToEarlier(open)),
      ({ id }) => open(id),
    );
  };
  const fee = (name: 'travel' | 'discount' | 'tax') => (
    <MoneyField
      label={`${t(`mobile.svc2.quote.${name}`)}, ₼`}
      value={form[name]}
      onChange={(text) => set({ [name]: text })}
      fault={isBadMoney(form[name]) ? t('mobile.svc2.quote.as_zero') : undefined}
    />
  );
  return (
    <FormScreen record={record} saveLabel={t('mobile.svc2.quote.create')} onSave={save}>
      <FormSection icon="account-outline" title={t('mobile.svc2.wo.customer')}>
        <CustomerField required value={customer} onChange={(customer) => set({ customer })} />
        <Field
          label={t('mobile.svc2.wo.service_type')}
          value={form.service_type}
          onChangeText={(service_type) => set({ service_type })}
        />
        <SelectField
          captioned
          title={t('mobile.svc2.wo.pricing_method')}
          options={PRICING_METHODS.map((id) => ({ id, label: pricingText(id) }))}
          selectedId={pricing_method}
          onSelect={(id) => id && set({ pricing_method: id as PricingMethod })}
        />
      </FormSection>
      <FormSection icon="format-list-bulleted" title={t('mobile.svc2.quote.lines')}>
        {lines.map((line, i) => (
          <QuoteLineFields
            key={line.key}
            line={line}
            place={i + 1}
            onChange={(change) =>
              setLines((all) => all.map((one) => (one.key === line.key ? { ...one, ...change } : one)))
            }
            onRemove={lines.length > 1 ? () => setLines((all) => all.filter(({ key }) => key !== line.key)) : undefined}
          />
        ))}
        <Button
          look="soft"
          icon="plus"
          label={t('mobile.svc2.quote.add_line')}
          onPress={() => setLines((all) => [...all, newLine(String(Number(all.at(-1)?.key ?? 0) + 1))])}
        />
      </FormSection>
      <FormSection icon="cash" title={t('mobile.svc2.quote.total')}>
        {fee('travel')}
        {fee('discount')}
        {fee('tax')}
        <Pair
          bold="both"
          label={t('mobile.svc2.quote.total')}
          value={<Text style={kit.heading}>{money(previewTotal(lines, form))}</Text>}
        />
      </FormSection>
    </FormScreen>
  );
}
