import { ManageStack } from '@/ui/header';

const TITLES = {
  index: 'nav.locations',
  new: 'mobile.locations_form.new_title',
  '[id]': 'mobile.locations_form.edit_title',
} as const;

export default function LocationsLayout() {
  return <ManageStack titles={TITLES} />;
}
