import { ManageStack } from '@/ui/header';

const TITLES = {
  index: 'mobile.inv2.cost.title',
  settings: 'mobile.inv2.cost.settings.title',
  'changes/index': 'mobile.inv2.cost.md.list_title',
  'changes/new': 'mobile.inv2.cost.md.new_title',
  'changes/[id]': 'mobile.inv2.cost.md.title',
  'standard/index': 'mobile.inv2.cost.sq.list_title',
  'standard/new': 'mobile.inv2.cost.sq.new_title',
  'standard/[id]': 'mobile.inv2.cost.sq.title',
  valuation: 'mobile.inv2.cost.rep.valuation',
} as const;

export default function CostingLayout() {
  return <ManageStack titles={TITLES} />;
}
