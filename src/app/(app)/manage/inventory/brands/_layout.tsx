import { ManageStack } from '@/ui/header';

const TITLES = {
  index: 'mobile.inv2.brands.title',
  new: 'mobile.inv2.brands.new_title',
  '[id]': 'mobile.inv2.brands.edit_title',
} as const;

export default function BrandsLayout() {
  return <ManageStack titles={TITLES} />;
}
