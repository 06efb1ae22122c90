import { ManageStack } from '@/ui/header';

const TITLES = {
  index: 'mobile.pur2.ret.title',
  new: 'mobile.pur2.ret.new_title',
  '[id]': 'mobile.pur2.ret.detail_title',
} as const;

export default function ReturnsLayout() {
  return <ManageStack titles={TITLES} />;
}
