import { ManageStack } from '@/ui/header';

const TITLES = {
  index: 'nav.uoms',
  new: 'mobile.units_form.new_title',
  '[id]': 'mobile.units_form.edit_title',
} as const;

export default function UnitsLayout() {
  return <ManageStack titles={TITLES} />;
}
