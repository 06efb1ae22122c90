import { ManageStack } from '@/ui/header';

const TITLES = {
  index: 'nav.vendors',
  new: 'mobile.vendors_form.new_title',
  '[id]/index': 'mobile.pur2.vendor.title',
  '[id]/edit': 'mobile.vendors_form.edit_title',
} as const;

export default function VendorsLayout() {
  return <ManageStack titles={TITLES} />;
}
