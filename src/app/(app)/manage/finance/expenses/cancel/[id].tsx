import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { CancelForm } from '@/ui/cancelForm';
import { dmy } from '@/ui/days';
import { errorIn } from '@/ui/errors';
import { joined, money } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useClose, useLeave } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { methodText } from '@/workspaces/finance/expense/facts';
import { cancelPostedExpense, fetchExpense } from '@/workspaces/finance/expenses';

const cancelErr = errorIn('apc.err', 'mobile.fin2.err', 'mobile.pur2.err');

/** Takes a posted expense back; for a correction a draft that is its copy comes in its place. */
export default function ExpenseCancelScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const { id, correct } = useParams<{ id: string; correct?: string }>();
  const corrects = correct === '1';
  const card = (of: string) => ({ pathname: '/manage/finance/expenses/[id]' as const, params: { id: of } });
  const close = useClose(card(id));
  const leave = useLeave();
  const may = useAuthStore(({ claims }) => hasPerm(claims, 'expense.cancel'));
  const record = useRecord(() => fetchExpense(id), {
    question: id,
    errorText: cancelErr,
    terms: ({ total, cash_location_id }) => [total, cash_location_id],
  });
  const x = record.data;
  const title = t(corrects ? 'apc.expense_edit_short' : 'apc.expense_cancel_short');
  useHeader({ title: `${title} ${x?.doc_no ?? ''}`.trim() });
  if (!x) return <PageState error={record.error} onRetry={record.reload} />;

  const blocked = !may ? (
    <Text style={kit.muted}>{t('apc.err.forbidden')}</Text>
  ) : x.status === 'draft' ? (
    <Notice tone="grey" text={t('apc.draft_expense')} />
  ) : x.status === 'cancelled' ? (
    <Notice tone="red" text={t('apc.already_cancelled', { reason: x.cancel_reason ?? '' }).trim()} />
  ) : null;
  return (
    <CancelForm
      key={id}
      record={record}
      label={t(corrects ? 'apc.edit_submit' : 'mobile.fin2.exp.cancel')}
      hint={t(corrects ? 'apc.edit_expense_hint' : 'apc.cancel_expense_hint')}
      danger={!corrects}
      blocked={blocked}
      onSubmit={async (reason) => {
        const next = await cancelPostedExpense(id, reason, corrects);
        if (next === id) close();
        else leave(() => router.replace(card(next)));
      }}
    >
      <Panel gap={2}>
        <Pair label={t('apc.date')} value={dmy(x.doc_date)} />
        <Pair bold="value" label={t('apc.amount')} value={money(x.total)} />
        <Pair
          label={t(x.supplier_name ? 'apc.supplier' : 'mobile.expense.category')}
          value={x.supplier_name || x.category_name}
          none="—"
        />
        <Pair
          label={t('mobile.expense.how_paid')}
          value={joined(methodText(x.payment_method), x.cash_location_name || x.employee_name)}
          none="—"
        />
      </Panel>
    </CancelForm>
  );
}
