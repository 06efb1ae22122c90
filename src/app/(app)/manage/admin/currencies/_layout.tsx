import { ManageStack } from '@/ui/header';

const TITLES = {
  index: 'nav.currencies',
  new: 'mobile.currencies_form.new_title',
  '[id]': 'mobile.currencies_form.edit_title',
} as const;

export default function CurrenciesLayout() {
  return <ManageStack titles={TITLES} />;
}
