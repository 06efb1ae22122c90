import { ManageStack } from '@/ui/header';

const TITLES = {
  index: 'nav.categories',
  new: 'mobile.categories_form.new_title',
  '[id]': 'mobile.categories_form.edit_title',
} as const;

export default function CategoriesLayout() {
  return <ManageStack titles={TITLES} />;
}
