import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { dmy } from '@/ui/days';
import { joined, money } from '@/ui/format';
import { ListRow } from '@/ui/rows';
import { DocList } from '@/workspaces/finance/docList';
import { methodText, statusBadge, statusText, useWritesExpenses } from '@/workspaces/finance/expense/facts';
import { EXPENSE_STATUSES, fetchExpenses } from '@/workspaces/finance/expenses';

export default function ExpensesScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const writes = useWritesExpenses();
  return (
    <DocList
      load={fetchExpenses}
      statuses={EXPENSE_STATUSES}
      labelOf={statusText}
      placeholder={t('mobile.fin2.exp.search')}
      empty={t('mobile.fin2.exp.empty')}
      add={writes ? { label: t('mobile.expense.title'), to: '/manage/finance/expense' } : null}
      row={(x) => (
        <ListRow
          icon="receipt-text-outline"
          tint="pink"
          title={joined(x.doc_no || '—', dmy(x.doc_date))}
          subtitle={joined(x.supplier_name || x.category_name, methodText(x.payment_method))}
          badge={statusBadge(x.status)}
          value={money(x.total)}
          valueStruck={x.status === 'cancelled'}
          onPress={() => router.navigate({ pathname: '/manage/finance/expenses/[id]', params: { id: x.id } })}
        />
      )}
    />
  );
}
