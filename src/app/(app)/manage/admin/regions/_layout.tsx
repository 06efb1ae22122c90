/*
 * Wraps the region screens in a stack; TITLES keys are the route names.
 */
import { ManageStack } from '@/ui/header';

const TITLES = {
  index: 'mobile.admin_lists.regions',
  new: 'mobile.admin_lists.new_region',
  '[name]': 'mobile.admin_lists.regions',
} as const;

export default function RegionsLayout() {
  return <ManageStack titles={TITLES} />;
}
