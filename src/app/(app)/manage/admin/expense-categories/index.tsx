import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { type ExpenseCategory, fetchAllExpenseCategories } from '@/core/company/expenseCategories';
import { DataList } from '@/ui/dataList';
import { ListRow } from '@/ui/rows';

export default function ExpenseCategoryList() {
  const { t } = useTranslation();
  return (
    <DataList
      load={() => fetchAllExpenseCategories()}
      keyExtractor={({ id }) => id}
      renderItem={(row) => <Row row={row} />}
      searchText={({ name }) => name}
      emptyText={t('mobile.expense_cat.empty')}
      add={{ label: t('mobile.expense_cat.new_title'), to: '/manage/admin/expense-categories/new' }}
    />
  );
}

function Row({ row }: { row: ExpenseCategory }) {
  const { t } = useTranslation();
  const router = useRouter();
  return (
    <ListRow
      icon="shape-outline"
      tint="pink"
      title={row.name}
      badge={row.active ? null : { label: t('mobile.mgmt.status_inactive'), tone: 'grey' }}
      onPress={() => router.navigate({ pathname: '/manage/admin/expense-categories/[id]', params: { id: row.id } })}
    />
  );
}
