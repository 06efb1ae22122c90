import type { ParseKeys } from 'i18next';
import { ManageStack } from '@/ui/header';

/** What each screen is called until it knows better. */
const TITLES: Record<string, ParseKeys> = {
  index: 'mobile.subs4.title',
  'contracts/index': 'mobile.subs4.contracts',
  'contracts/new': 'mobile.subs4.new',
  'contracts/[id]/edit': 'mobile.subs4.edit_terms',
  'contracts/[id]/lines': 'mobile.subs4.lines',
  'contracts/[id]/status': 'mobile.subs4.actions',
  billing: 'mobile.subs4.billing',
  reports: 'mobile.subs4.reports',
  settings: 'mobile.subs4.settings',
};

export default function SubsLayout() {
  return <ManageStack titles={TITLES} />;
}
