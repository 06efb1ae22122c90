import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { fetchExpenseCategories } from '@/core/company/expenseCategories';
import { fetchMoneyNodes } from '@/core/company/moneyPlaces';
import { fetchPlaces } from '@/core/company/places';
import { ToldError } from '@/core/sendOnce';
import { i18n } from '@/i18n/i18n';
import { businessToday } from '@/ui/days';
import { tell } from '@/ui/dialog';
import { DocDateField } from '@/ui/docDate';
import { ChoiceChips, Field, FormSection } from '@/ui/form';
import { joined } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { ListField, orNone } from '@/ui/listField';
import { MoneyField } from '@/ui/numberField';
import { amountOf } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { CASH_IN_OPS, CASH_OUT_OPS, type CashOp, createCashOrder } from '@/workspaces/finance/cash';
import { finErr } from '@/workspaces/finance/errors';
import { signed } from '@/workspaces/finance/places';

export default function CashOrder() {
  const { node } = useParams<{ node?: string }>();
  return <OrderForm key={node} id={node} />;
}

/** The place, and the shop that the order is booked in where the place belongs to none. */
async function load(id: string | undefined) {
  const node = (await fetchMoneyNodes()).find((one) => one.id === id);
  if (!node) throw new ToldError(i18n.t('mobile.fin2.co.no_desk'));
  return { node, location: node.shop_location_id ?? (await fetchPlaces())[0]?.id };
}

const fetchCategories = orNone(fetchExpenseCategories);
const OPS = { in: CASH_IN_OPS, out: CASH_OUT_OPS } as const;
const DIRECTIONS = ['in', 'out'] as const;
type Form = {
  direction: 'in' | 'out';
  op: CashOp;
  category: string | null;
  amount: string;
  basis: string;
  date: string;
};
const START: Form = { direction: 'out', op: 'expense', category: null, amount: '', basis: '', date: '' };

/** Puts money into a place, or takes some out of it. */
function OrderForm({ id }: { id: string | undefined }) {
  const { t } = useTranslation();
  const close = useClose({ pathname: '/manage/finance/cash-book', params: { node: id } });
  const record = useForm(
    () => load(id),
    () => START,
    START,
    { errorText: finErr, terms: () => undefined },
  );
  const { form, set } = record;
  const categories = useFresh(fetchCategories, { focus: false });
  const { direction, op, category, basis } = form;
  const amount = amountOf(form.amount);
  const isExpense = direction === 'out' && op === 'expense';

  const post = () =>
    record.act(
      'post',
      ({ node, location }) => {
        if (!location) throw new ToldError(t('mobile.fin2.co.no_location'));
        return createCashOrder({
          direction,
          reason: op,
          amount,
          reason_note: basis.trim() || null,
          location_id: location,
          expense_category_id: isExpense ? category : null,
          entry_date: form.date || businessToday(),
          node: node.id,
        });
      },
      () => {
        tell(t('mobile.fin2.co.saved'), joined(node?.name, signed(amount, direction === 'in')));
        close();
      },
    );
  const node = record.data?.node;
  return (
    <FormScreen saveLabel={t('mobile.fin2.co.post')} onSave={post} record={record} disabled={amount <= 0}>
      <FormSection icon="cash-register" title={node?.name} subtitle={`${node?.account_code} ${node?.account_name}`}>
        <ChoiceChips
          options={DIRECTIONS}
          selected={direction}
          onSelect={(one) => set({ direction: one, op: one === 'in' ? 'owner_topup' : 'expense' })}
          labelOf={(one) => t(one === 'in' ? 'mobile.fin2.co.receipt' : 'mobile.fin2.co.payment')}
        />
        <ChoiceChips<CashOp>
          label={t('mobile.fin2.co.operation')}
          options={OPS[direction]}
          selected={op}
          onSelect={(one) => set({ op: one })}
          labelOf={(one) => t(`mobile.fin2.op.${one}`)}
        />
        {isExpense && (
          <ListField
            list={categories}
            captioned
            title={t('mobile.expense.category')}
            icon="shape-outline"
            placeholder="—"
            options={[
              { id: null, label: '—' },
              ...(categories.data ?? []).map(({ id, name }) => ({ id, label: name })),
            ]}
            selectedId={category}
            onSelect={(chosen) => set({ category: chosen })}
          />
        )}
        <DocDateField doc="cash_entry" value={form.date} onChange={(date) => set({ date })} />
        <MoneyField
          required
          label={t('mobile.fin2.co.amount')}
          placeholder="0.00"
          value={form.amount}
          onChange={(text) => set({ amount: text })}
        />
        <Field label={t('mobile.fin2.co.basis')} value={basis} onChangeText={(text) => set({ basis: text })} />
      </FormSection>
      <Text style={kit.muted}>{t('mobile.fin2.co.negative_hint')}</Text>
    </FormScreen>
  );
}
