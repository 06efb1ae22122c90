import { ManageStack } from '@/ui/header';

const TITLES = {
  index: 'mobile.inv2.wo.title',
  new: 'mobile.inv2.wo.new',
  report: 'mobile.inv2.wor.title',
  '[id]': 'mobile.inv2.wo.doc_title',
} as const;

export default function WriteoffsLayout() {
  return <ManageStack titles={TITLES} />;
}
