import type { ParseKeys } from 'i18next';
import { ManageStack } from '@/ui/header';

/** What each screen is called until it knows better. */
const TITLES: Record<string, ParseKeys> = {
  index: 'mobile.svc2.title',
  'requests/index': 'mobile.svc2.req.title',
  'requests/new': 'mobile.svc2.req.new',
  'requests/[id]': 'mobile.svc2.req.one',
  'quotations/index': 'mobile.svc2.quote.title',
  'quotations/new': 'mobile.svc2.quote.new',
  'quotations/[id]': 'mobile.svc2.quote.one',
  'work-orders/index': 'mobile.svc2.wo.title',
  'work-orders/new': 'mobile.svc2.wo.new',
  'work-orders/[id]': 'mobile.svc2.wo.one',
  'work-orders/schedule': 'mobile.svc2.sched.title',
  calendar: 'mobile.svc2.cal.title',
  reports: 'mobile.svc2.rep.title',
  settings: 'mobile.svc2.settings.title',
  'templates/index': 'mobile.svc2.tpl.title',
  'templates/new': 'mobile.svc2.tpl.new',
  'templates/[id]': 'mobile.svc2.tpl.edit',
};

export default function ServiceLayout() {
  return <ManageStack titles={TITLES} />;
}
