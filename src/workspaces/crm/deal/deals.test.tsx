import { screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { appOf, press, pressButton, startAs } from 'demo/user';
import Stage from '@/app/(app)/crm/deal/[id]/stage';
import Deals from '@/app/(app)/crm/deals';
import { initI18n } from '@/i18n/i18n';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = await startAs('seller');
});
const open = appOf({ 'crm/deals': Deals, 'crm/deal/[id]/stage': Stage }, '/crm');

test('open deals never stand among those won, also when these did not load', async () => {
  open('/deals');
  await screen.findByText('Üç mağazaya çatdırılma');
  company.faults.next({ kind: 'dead', match: 'GET /crm/deals' });
  await press('Qazanılıb');
  await screen.findByText('Yenidən cəhd et');
  expect(screen.queryByText('Üç mağazaya çatdırılma')).toBeNull();
});

test('who moves a deal that a colleague has moved meanwhile sees where it is now, and chooses again', async () => {
  const deal = company.tables.crmDeals.find((one) => one.title === 'Üç mağazaya çatdırılma') as Row;
  const idOf = (kind: string) => company.tables.dealStages.find((one) => one.kind === kind)?.id;
  open(`/deal/${deal.id}/stage`);
  await press('Qazanılıb');
  deal.stage_id = idOf('lost');
  await pressButton('Keçir: Qazanılıb');
  expect(await screen.findByText(/Bu arada dəyişib/)).toBeTruthy();
  expect(await screen.findByText('Hazırkı')).toBeTruthy();
  expect(deal.stage_id).toBe(idOf('lost'));
  await press('Qazanılıb');
  await pressButton('Keçir: Qazanılıb');
  await waitFor(() => expect(deal.stage_id).toBe(idOf('won')));
});
