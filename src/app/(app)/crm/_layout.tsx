import type { ParseKeys } from 'i18next';
import { ManageStack } from '@/ui/header';
import { useCallReturn } from '@/workspaces/crm/callTracker';

/** What each screen is called until it knows better. */
const TITLES: Record<string, ParseKeys> = {
  index: 'modules.crm.name',
  day: 'crm.my_day',
  'call-result': 'mobile.crm.call_result',
  'activity/new': 'crm.log_title',
  leads: 'crm.leads',
  'lead/new': 'crm.new_lead',
  'lead/[id]/edit': 'mobile.crm2.edit_lead',
  'lead/[id]/status': 'crm.change_status',
  'lead/[id]/convert': 'crm.convert_title',
  'lead/[id]/offer': 'crm.offer2.page_title',
  deals: 'crm.deal.title',
  'deal/new': 'crm.deal.new',
  'deal/[id]/edit': 'mobile.crm2.edit_deal',
  'deal/[id]/lines': 'crm.deal.lines',
  'deal/[id]/offer': 'crm.deal.make_offer',
  'deal/[id]/stage': 'mobile.crm.move_stage',
  'campaigns/index': 'mobile.crm2.camp.title',
  'campaigns/new': 'mobile.crm2.camp.new',
  'campaigns/report': 'mobile.crm2.camp.report',
  'campaigns/[id]/edit': 'mobile.crm2.camp.edit',
  'intake/index': 'crm.intake.title',
  'intake/form': 'crm.intake.new',
  import: 'crm.import',
  'ad-spend': 'mgmt.spend.title',
  numbers: 'mobile.crm.numbers',
  reports: 'mgmt.crm.title',
  'plans/index': 'crm.deal.plans.title',
  'settings/index': 'crm.settings',
  'settings/steps': 'crm.steps.title',
  'settings/offer': 'crm.deal.offer_set.title',
  'settings/digest': 'mgmt.digest.settings',
};

export default function CrmLayout() {
  useCallReturn();
  return <ManageStack titles={TITLES} />;
}
