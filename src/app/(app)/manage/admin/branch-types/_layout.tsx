import { ManageStack } from '@/ui/header';

const TITLES = {
  index: 'mobile.admin_lists.branch_types',
  new: 'mobile.admin_lists.new_branch_type',
  '[id]': 'mobile.admin_lists.branch_types',
} as const;

export default function BranchTypesLayout() {
  return <ManageStack titles={TITLES} />;
}
