/*
 * Wraps the register screens in a stack; TITLES keys are the route names.
 */
import { ManageStack } from '@/ui/header';

const TITLES = {
  index: 'mobile.admin_lists.registers',
  new: 'mobile.admin_lists.new_register',
  '[id]': 'mobile.admin_lists.registers',
} as const;

export default function RegistersLayout() {
  return <ManageStack titles={TITLES} />;
}
