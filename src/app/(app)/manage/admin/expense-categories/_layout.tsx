import { ManageStack } from '@/ui/header';

const TITLES = {
  index: 'mobile.expense_cat.title',
  new: 'mobile.expense_cat.new_title',
  '[id]': 'mobile.expense_cat.edit_title',
} as const;

export default function ExpenseCategoriesLayout() {
  return <ManageStack titles={TITLES} />;
}
