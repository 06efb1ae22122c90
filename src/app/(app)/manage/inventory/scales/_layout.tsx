import { ManageStack } from '@/ui/header';

const TITLES = {
  index: 'mobile.inv2.sc.hub_title',
  list: 'mobile.inv2.sc.scales',
  new: 'mobile.inv2.sc.new_title',
  '[id]': 'mobile.inv2.sc.scale',
  'groups/index': 'mobile.inv2.sc.groups',
  'groups/new': 'mobile.inv2.sc.group_new_title',
  'groups/[id]': 'mobile.inv2.sc.group_edit_title',
  'sync-history': 'mobile.inv2.sc.history',
  plu: 'mobile.inv2.sc.plu',
  'plu-edit': 'mobile.inv2.sc.plu_edit_title',
} as const;

export default function ScalesLayout() {
  return <ManageStack titles={TITLES} />;
}
