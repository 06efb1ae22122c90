/*
 * Wraps the role screens in a stack; TITLES keys are the route names.
 */
import { ManageStack } from '@/ui/header';

const TITLES = {
  index: 'nav.roles',
  new: 'mobile.roles_form.new_title',
  '[id]': 'mobile.roles_form.edit_title',
} as const;

export default function RolesLayout() {
  return <ManageStack titles={TITLES} />;
}
