import { ManageStack } from '@/ui/header';

const TITLES = {
  index: 'mobile.inventory.transfers',
  new: 'mobile.inv2.tr.new',
  edit: 'mobile.inv2.tr.edit',
  '[id]': 'mobile.inventory.transfers',
} as const;

export default function TransfersLayout() {
  return <ManageStack titles={TITLES} />;
}
