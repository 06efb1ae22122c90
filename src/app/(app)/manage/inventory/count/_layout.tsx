import { ManageStack } from '@/ui/header';

const TITLES = {
  index: 'mobile.inventory.count',
  new: 'mobile.inventory.count_new',
  '[id]': 'mobile.inventory.counting',
} as const;

export default function CountLayout() {
  return <ManageStack titles={TITLES} />;
}
