import { ManageStack } from '@/ui/header';

const TITLES = {
  index: 'mobile.purchasing.payables_title',
  '[id]': 'mobile.pur2.payable.title',
} as const;

export default function PayablesLayout() {
  return <ManageStack titles={TITLES} />;
}
