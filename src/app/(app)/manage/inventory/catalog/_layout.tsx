import { ManageStack } from '@/ui/header';

const TITLES = {
  index: 'nav.catalog',
  new: 'mobile.products.new_title',
  scan: 'mobile.inventory.scan',
  'quick-entry': 'mobile.inv2.qe.title',
  '[id]': 'mobile.products.edit_title',
  'cost/[id]': 'landed.tab_cost',
  'movements/[id]': 'mobile.arch3.tl.title',
  'archive/[id]': 'mobile.arch3.product_title',
} as const;

export default function CatalogLayout() {
  return <ManageStack titles={TITLES} />;
}
