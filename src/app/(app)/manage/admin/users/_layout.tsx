import { ManageStack } from '@/ui/header';

const TITLES = {
  index: 'nav.users',
  new: 'mobile.users_form.new_title',
  '[id]': 'mobile.users_form.edit_title',
  'overrides/[id]': 'mobile.admin_extra.ov_title',
} as const;

export default function UsersLayout() {
  return <ManageStack titles={TITLES} />;
}
