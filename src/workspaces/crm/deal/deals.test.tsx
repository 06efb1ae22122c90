import { screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { losesAnswer } from 'demo/testing';
import { appOf, press, pressButton, startAs, type } from 'demo/user';
import Edit from '@/app/(app)/crm/deal/[id]/edit';
import Stage from '@/app/(app)/crm/deal/[id]/stage';
import Deals from '@/app/(app)/crm/deals';
import { i18n, initI18n } from '@/i18n/i18n';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = await startAs('seller');
});
const open = appOf({ 'crm/deals': Deals, 'crm/deal/[id]/stage': Stage, 'crm/deal/[id]/edit': Edit }, '/crm');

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

test('a discount that is set back after a save without an answer can be saved', async () => {
  const deal = company.tables.crmDeals.find((one) => one.title === 'Üç mağazaya çatdırılma') as Row;
  const was = Number(deal.discount_pct);
  open(`/deal/${deal.id}/edit`);
  await type(i18n.t('crm.deal.discount'), '50');
  losesAnswer(company, `/crm/deals/${deal.id}`, `GET /crm/deals/${deal.id}`, 'PATCH /crm/deals');
  await pressButton(i18n.t('crm.save'));
  await screen.findByRole('alert');
  company.faults.clear();
  expect(Number(deal.discount_pct)).toBe(50);
  await type(i18n.t('crm.deal.discount'), String(was));
  await pressButton(i18n.t('crm.save'));
  await screen.findByText(/^Bu arada dəyişib|^Əvvəl göndərdiyiniz/);
  await pressButton(i18n.t('crm.save'));
  await waitFor(() => expect(Number(deal.discount_pct)).toBe(was));
});
