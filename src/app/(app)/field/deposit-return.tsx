import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { fetchWarehouses } from '@/core/company/places';
import { ToldError } from '@/core/sendOnce';
import { ChipSet } from '@/ui/chipSet';
import { tell } from '@/ui/dialog';
import { detailOf } from '@/ui/errors';
import { Field, FormSection } from '@/ui/form';
import { fmtDate, joined, qty, serverQty, uom } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { numberOf } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { SelectField } from '@/ui/picker';
import { QtyLine } from '@/ui/qtyLine';
import { kit } from '@/ui/styles';
import { useAskBack } from '@/ui/useAskBack';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { fetchDepositLines, fetchFieldSummary } from '@/workspaces/customers/summary';
import {
  checkReturn,
  EMPTY,
  goodsOf,
  placementsOf,
  type ReturnFault,
  type ReturnSource,
  startOf,
} from '@/workspaces/distribution/return/form';
import { fetchDepositReturnRequests, requestDepositReturn } from '@/workspaces/distribution/returnRequests';
import { fetchDepositReturnMode } from '@/workspaces/field/requests';

async function load(customer: string): Promise<ReturnSource> {
  const [summary, warehouses, lines, requests] = await Promise.all([
    fetchFieldSummary(customer),
    fetchWarehouses(),
    fetchDepositLines(customer).then(
      (answer) => answer.lines,
      () => [],
    ),
    fetchDepositReturnRequests(customer).catch(() => []),
  ]);
  return { goods: summary.deposit, warehouses, lines, requests };
}

export default function DepositReturnRequestScreen() {
  const { customer, from } = useParams<{ customer?: string; from?: string }>();
  return <ReturnScreen key={`${customer} ${from}`} customer={customer} from={from} />;
}

function ReturnScreen({ customer, from }: { customer: string | undefined; from: string | undefined }) {
  const { t } = useTranslation();
  const close = useClose('/field');
  const { data: approval = true } = useFresh(fetchDepositReturnMode, { focus: false });
  const record = useForm(customer ? () => load(customer) : null, (there) => startOf(there, from), EMPTY, {
    proposes: true,
  });
  const { data, form, set, refuse } = record;
  useAskBack(() => record.touched && Object.values(form.qty).some((text) => text !== ''));
  useEffect(() => {
    if (customer) requestDepositReturn.prepare(customer);
  }, [customer]);
  if (!customer) return <PageState error={t('mobile.mgmt.load_failed')} />;
  if (!data) return <PageState error={record.error} onRetry={() => record.reload()} />;

  const goods = goodsOf(data, form.store);
  const stores = new Map(data.goods.map((row) => [row.store_id, row.store_name]));
  const placements = placementsOf(data, form.store);
  const direct = approval === false;

  const tellFault = (fault: ReturnFault) => {
    if (typeof fault === 'object') {
      if ('unreadable' in fault)
        return refuse(`${fault.unreadable.product_name || '—'}: ${t('mobile.crm2.bad_number')}`);
      return refuse(`${t('custpage.ret.over')} (${fault.over.product_name ?? ''}: ${qty(fault.over.free)})`);
    }
    return refuse(
      {
        nothing: t('mobile.field.nothing_entered'),
        no_warehouse: t('mobile.field.rr_pick_warehouse'),
        no_reason: t('mobile.field.rr_need_reason'),
      }[fault],
    );
  };
  /** More was taken or asked for meanwhile. */
  const tellExcess = (e: unknown) => {
    const { code, product_id, on_deposit, pending } = detailOf(e);
    if (code !== 'exceeds_deposit') throw e;
    const name = goods.find((row) => row.product_id === product_id)?.product_name ?? String(product_id);
    const free = qty(Math.max(0, numberOf(on_deposit as string) - numberOf(pending as string)));
    throw new ToldError(t('mobile.field.rr_exceeds', { name, free, pending: serverQty(pending as string) }));
  };
  const submit = () => {
    const { store, warehouse, placement, reason } = form;
    const lines = checkReturn(goods, form);
    if (!Array.isArray(lines)) return tellFault(lines);
    if (!store) return;
    const body = {
      store_id: store,
      warehouse_id: warehouse as string,
      placement_id: placement,
      reason: reason.trim(),
      lines,
      ...(from && { resubmit_of: from }),
    };
    return record.act(
      'send',
      () => requestDepositReturn({ customerId: customer, body }).catch(tellExcess),
      ({ status, doc_no }) => {
        if (status === 'approved')
          tell(t('mobile.field.rr_done'), t('mobile.field.rr_done_body', { doc: doc_no ?? '' }));
        else tell(t('mobile.field.rr_sent'), t('mobile.field.rr_sent_body'));
        close();
      },
    );
  };
  return (
    <FormScreen
      saveLabel={direct ? t('mobile.field.rr_submit_direct') : t('custpage.ret.submit')}
      onSave={submit}
      record={record}
    >
      <Notice
        tone="blue"
        icon="information-outline"
        text={direct ? t('mobile.field.rr_hint_direct') : t('custpage.ret.hint')}
      />
      {[...stores.keys()].some((id) => id !== form.store) && (
        <FormSection icon="storefront-outline" title={t('custpage.ret.store')}>
          <ChipSet
            options={[...stores.keys()]}
            value={form.store ?? undefined}
            labelOf={(id) => stores.get(id) ?? '—'}
            onChange={(store) => set({ store, placement: null, qty: {} })}
          />
        </FormSection>
      )}
      <FormSection icon="package-variant" title={t('mobile.field.rr_goods')}>
        {goods.length === 0 && <Text style={kit.muted}>{t('mobile.field.no_deposit')}</Text>}
        {goods.map((row, i) => (
          <QtyLine
            key={row.product_id}
            first={i === 0}
            name={row.product_name || '—'}
            sub={joined(
              t('mobile.field.rr_on_deposit', { n: `${serverQty(row.on_hand)} ${uom(row.unit)}`.trim() }),
              row.pending > 0 && t('mobile.field.rr_in_pending', { n: qty(row.pending) }),
              t('mobile.field.max', { n: qty(row.free) }),
            )}
            value={form.qty[row.product_id] ?? ''}
            onChange={(text) => set((now) => ({ qty: { ...now.qty, [row.product_id]: text } }))}
            placeholder="0"
            wrong={numberOf(form.qty[row.product_id]) > row.free}
            disabled={row.free <= 0 && !form.qty[row.product_id]}
          />
        ))}
      </FormSection>
      <FormSection icon="warehouse" title={t('custpage.ret.warehouse')}>
        {placements.length > 0 && (
          <SelectField
            captioned
            title={t('custpage.ret.placement')}
            icon="file-document-outline"
            placeholder={t('custpage.ret.any_placement')}
            options={[
              { id: null, label: t('custpage.ret.any_placement') },
              ...placements.map((line) => ({
                id: line.placement_id,
                label: joined(line.placement_doc_no, line.placement_date && fmtDate(line.placement_date)),
              })),
            ]}
            selectedId={form.placement}
            onSelect={(placement) => set({ placement })}
          />
        )}
        <SelectField
          captioned
          required
          title={t('custpage.ret.warehouse')}
          icon="warehouse"
          placeholder={t('mobile.field.rr_pick_warehouse')}
          options={data.warehouses.map(({ id, name }) => ({ id, label: name }))}
          selectedId={form.warehouse ?? undefined}
          onSelect={(warehouse) => set({ warehouse })}
        />
        <Field
          required
          multiline
          maxLength={500}
          label={t('custpage.ret.reason')}
          placeholder={t('mobile.field.rr_reason_ph')}
          value={form.reason}
          onChangeText={(reason) => set({ reason })}
        />
      </FormSection>
    </FormScreen>
  );
}
