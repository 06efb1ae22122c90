import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { fetchExpenseCategories } from '@/core/company/expenseCategories';
import { fetchMoneyNodes, type LedgerNode } from '@/core/company/moneyPlaces';
import { fetchPlaces } from '@/core/company/places';
import { pressedIn } from '@/core/sendOnce';
import { businessToday } from '@/ui/days';
import { tell } from '@/ui/dialog';
import { DocDateField } from '@/ui/docDate';
import { ChoiceChips, Field, FieldLabel, FormSection } from '@/ui/form';
import { joined } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { ListField, orNone } from '@/ui/listField';
import { MoneyField } from '@/ui/numberField';
import { isBadMoney, num, roundMoney } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { useStay } from '@/ui/useStay';
import { CASH_IN_OPS, CASH_OUT_OPS, type CashOp, createCashOrder } from '@/workspaces/finance/cash';
import { finErr } from '@/workspaces/finance/kit';
import { signed } from '@/workspaces/finance/places';

export default function CashOrder() {
  const { t } = useTranslation();
  const { node: id } = useParams<{ node?: string }>();
  const { data, error, reload } = useFresh(
    async () => ({ node: (await fetchMoneyNodes()).find((one) => one.id === id) }),
    {
      focus: false,
      question: id,
      errorText: finErr,
    },
  );
  if (!data) return <PageState error={error} onRetry={reload} />;
  if (!data.node) return <PageState error={t('mobile.fin2.co.no_desk')} />;
  return <OrderForm key={data.node.id} node={data.node} />;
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
function OrderForm({ node }: { node: LedgerNode }) {
  const { t } = useTranslation();
  const close = useClose('/manage/finance/cash-book');
  const [form, setForm] = useState(START);
  const [self] = useState({});
  const set = (change: Partial<Form>) => setForm((now) => ({ ...now, ...change }));
  const categories = useFresh(fetchCategories, { focus: false });
  const { busy, error, setError, run } = useAction(finErr);
  useStay(busy !== null);
  const { direction, op, category, basis } = form;
  const amount = isBadMoney(form.amount) ? 0 : roundMoney(num(form.amount) || 0);
  const isExpense = direction === 'out' && op === 'expense';
  const locked = busy !== null;

  const post = () =>
    run('post', async () => {
      const location = node.shop_location_id ?? (await fetchPlaces())[0]?.id;
      if (!location) return setError(t('mobile.fin2.co.no_location'));
      const order = {
        direction,
        reason: op,
        amount,
        reason_note: basis.trim() || null,
        location_id: location,
        expense_category_id: isExpense ? category : null,
        entry_date: form.date || businessToday(),
        node: node.id,
      };
      await pressedIn(self, () => createCashOrder(order)); // after the wait above nobody knows the form any more
      tell(t('mobile.fin2.co.saved'), joined(node.name, signed(amount, direction === 'in')));
      close();
    });
  return (
    <FormScreen saveLabel={t('mobile.fin2.co.post')} onSave={post} saving={locked} disabled={amount <= 0} error={error}>
      <FormSection icon="cash-register" title={node.name} subtitle={`${node.account_code} ${node.account_name}`}>
        <ChoiceChips
          options={DIRECTIONS}
          selected={direction}
          onSelect={(one) => set({ direction: one, op: one === 'in' ? 'owner_topup' : 'expense' })}
          labelOf={(one) => t(one === 'in' ? 'mobile.fin2.co.receipt' : 'mobile.fin2.co.payment')}
          disabled={locked}
        />
        <FieldLabel>{t('mobile.fin2.co.operation')}</FieldLabel>
        <ChoiceChips<CashOp>
          options={OPS[direction]}
          selected={op}
          onSelect={(one) => set({ op: one })}
          labelOf={(one) => t(`mobile.fin2.op.${one}`)}
          disabled={locked}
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
            disabled={locked}
          />
        )}
        <DocDateField doc="cash_entry" value={form.date} onChange={(date) => set({ date })} disabled={locked} />
        <MoneyField
          required
          label={t('mobile.fin2.co.amount')}
          placeholder="0.00"
          value={form.amount}
          onChange={(text) => set({ amount: text })}
          editable={!locked}
        />
        <Field
          label={t('mobile.fin2.co.basis')}
          value={basis}
          onChangeText={(text) => set({ basis: text })}
          editable={!locked}
        />
      </FormSection>
      <Text style={kit.muted}>{t('mobile.fin2.co.negative_hint')}</Text>
    </FormScreen>
  );
}
