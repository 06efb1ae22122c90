import { act, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { appOf, press, pressButton, scrollToEnd, startAs, type } from 'demo/user';
import AdSpendScreen from '@/app/(app)/crm/ad-spend';
import EditCampaign from '@/app/(app)/crm/campaigns/[id]/edit';
import CampaignScreen from '@/app/(app)/crm/campaigns/[id]/index';
import Campaigns from '@/app/(app)/crm/campaigns/index';
import NewCampaign from '@/app/(app)/crm/campaigns/new';
import CampaignsReport from '@/app/(app)/crm/campaigns/report';
import { i18n, initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { bodyOf, canSave, isBadBudget, NEW_CAMPAIGN } from './form';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = await startAs('sales-head');
});
const open = appOf(
  {
    'crm/campaigns/index': Campaigns,
    'crm/campaigns/new': NewCampaign,
    'crm/campaigns/report': CampaignsReport,
    'crm/campaigns/[id]/index': CampaignScreen,
    'crm/campaigns/[id]/edit': EditCampaign,
    'crm/ad-spend': AdSpendScreen,
  },
  '/crm',
);
const camp = (key: string) => i18n.t(`mobile.crm2.camp.${key}` as never) as string;

test.each([
  ['', false],
  [' 1500,50 ', false],
  ['1500.5', false],
  ['1.500', true],
  ['1 500', true],
  ['1500.', true],
  ['.5', true],
  ['-5', true],
])('a budget typed as "%s" is wrong: %s', (budget, isBad) => expect(isBadBudget(budget)).toBe(isBad));

test('a campaign may last a day, and what is left empty is sent as nothing', () => {
  const typed = { ...NEW_CAMPAIGN, name: ' Yaz ', start: '2026-03-02', end: '2026-03-02', budget: '1500,5' };
  expect(canSave(typed)).toBe(true);
  expect(canSave({ ...typed, end: '2026-03-01' })).toBe(false);
  expect(bodyOf(typed)).toMatchObject({ name: 'Yaz', budget: '1500.5', description: null, end_date: '2026-03-02' });
});

test('a new campaign is there once after a lost answer; unused, it is started and deleted again', async () => {
  open('/campaigns');
  await press(camp('new'));
  await type(camp('name'), 'Qış endirimi');
  company.faults.next({ kind: 'drop', match: 'POST /crm/campaigns' });
  await press('Yadda saxla');
  await press(camp('do_activate'));
  await screen.findByText(camp('do_complete'));
  const made = () => company.tables.campaigns.filter((one) => one.name === 'Qış endirimi');
  expect(made()).toMatchObject([{ status: 'active' }]);
  await scrollToEnd();
  await press('Sil');
  await act(async () => pressAlert('Sil'));
  await screen.findByPlaceholderText(camp('search')); // and not its form
  expect(made()).toEqual([]);
});

test('a campaign that a colleague has cancelled meanwhile stays so', async () => {
  const running = company.tables.campaigns.find(({ status }) => status === 'active')!;
  open(`/campaigns/${running.id}`);
  await screen.findByText(camp('do_complete'));
  running.status = 'cancelled';
  await press(camp('do_complete'));
  await waitFor(() => expect(phone.alerts.at(-1)?.message).toBe(i18n.t('mobile.common.changed')));
  expect(screen.queryByText(camp('do_complete'))).toBeNull();
  expect(running.status).toBe('cancelled');
});

test('costs are for those who may see them, and a used campaign can only be cancelled', async () => {
  const [used] = company.tables.campaigns;
  const view = open(`/campaigns/${used.id}`);
  await screen.findByText(camp('no_delete_hint'));
  expect(screen.getAllByText(camp('actual_cost')).length).toBeGreaterThan(0);
  expect(screen.queryByText('Sil')).toBeNull();
  view.unmount();

  company = await startAs('seller');
  open(`/campaigns/${used.id}`);
  await screen.findAllByText(camp('revenue'));
  expect(screen.queryByText(new RegExp(`${camp('actual_cost')}|ROAS`))).toBeNull();
  expect(screen.queryByText(camp('do_cancel'))).toBeNull();
});

test('sums of a year that did not load never stand under another one', async () => {
  open('/ad-spend');
  await screen.findByText(/^Hamısı: /);
  company.faults.next({ kind: 'dead', match: 'GET /mgmt/ad-spend' });
  const before = String(new Date().getFullYear() - 1);
  await pressButton(before);
  await waitFor(() => expect(screen.queryByText(/^Hamısı: /)).toBeNull());
  await press('Yenidən cəhd et');
  await screen.findByText(/^Hamısı: /);
});
