import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { appOf, press, pressButton, startAs, type } from 'demo/user';
import ActivityResult from '@/app/(app)/crm/activity/[id]/result';
import CallResult from '@/app/(app)/crm/call-result';
import Day from '@/app/(app)/crm/day';
import EditDeal from '@/app/(app)/crm/deal/[id]/edit';
import DealCard from '@/app/(app)/crm/deal/[id]/index';
import NewDeal from '@/app/(app)/crm/deal/new';
import Home from '@/app/(app)/crm/index';
import { initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { aboutCall, NO_CALL } from './activity/loggedCall';
import type { CrmActivity } from './records';

beforeAll(() => initI18n());

let company: Company;
const open = appOf(
  {
    'crm/index': Home,
    'crm/day': Day,
    'crm/deal/new': NewDeal,
    'crm/call-result': CallResult,
    'crm/activity/[id]/result': ActivityResult,
    'crm/deal/[id]/index': DealCard,
    'crm/deal/[id]/edit': EditDeal,
  },
  '/crm',
);
const saveButton = (name = 'Yadda saxla') => screen.getByRole('button', { name });
const activitiesOf = (lead: Row) => company.tables.crmActivities.filter((one) => one.lead_id === lead.id);
const planned = (subject: string) =>
  company.tables.crmActivities.find((one) => one.subject === subject && one.status === 'open') as Row;
const leadOf = ({ lead_id }: Row) => company.tables.crmLeads.find((one) => one.id === lead_id) as Row;
const dealCalled = (title: string) => company.tables.crmDeals.find((one) => one.title === title) as Row;

test.each<[string, kinds: string, chosen: string | null, choice: string | null, asks: boolean, mustPlan: boolean]>([
  ['the only one planned', 'call', null, 'call0', false, true],
  ['the only call planned, with a task beside it', 'call task', null, 'call0', false, false],
  ['one of two', 'call call', null, null, true, false],
  ['the one that was called', 'call call', 'call1', 'call1', true, false],
  ['none of those planned', 'call call', NO_CALL, NO_CALL, true, false],
  ['one that a colleague has closed meanwhile', 'call', 'gone', NO_CALL, false, false],
  ['one of which two others are left', 'call call', 'gone', null, true, false],
  ['none planned at all', '', null, null, false, true],
])('a call was %s', (_, kinds, chosen, choice, asks, mustPlan) => {
  const activities = kinds
    .split(' ')
    .filter(Boolean)
    .map((kind, i) => ({ id: `${kind}${i}`, kind, status: 'open' }) as CrmActivity);
  expect(aboutCall({ activities, is_open: true }, chosen)).toMatchObject({ choice, asks, mustPlan });
  expect(aboutCall({ activities, is_open: false }, chosen).mustPlan).toBe(false);
});

test('the day counted at home leads to a call, and its result ends the planned one', async () => {
  phone.opensLinks = false; // its result is asked for at once
  company = await startAs('seller');
  open('');
  await press(/^Gecikmiş fəaliyyət: /); // two of them in the last half hour of the day
  const call = planned('Təklifi izah etmək');
  await pressButton('Zəng', 0);
  await press('Danışıldı');
  await press('Bir həftə sonra 10:00'); // the next step: nothing else is planned for the lead
  await pressButton('Yadda saxla');
  expect(await screen.findByText(/bu gün görülüb: Zəng 2/)).toBeTruthy();
  expect(call).toMatchObject({ status: 'done', call_result: 'talked' });
  expect(activitiesOf(leadOf(call)).filter(({ status }) => status === 'open')).toHaveLength(1);
});

test('a deal made from a lead sells what was chosen from the price plans', async () => {
  company = await startAs('seller');
  const lead = leadOf(planned('Qiymətləri danışmaq'));
  open(`/deal/new?lead=${lead.id}`);
  await press('Tariflərdən əlavə et…');
  await press(/^Soyuducu icarəsi/);
  await type('Miqdar', '2');
  await pressButton('Yadda saxla');
  expect(await screen.findByText('Əlavə · 2 × ədəd · rüb')).toBeTruthy();
  expect(screen.getByText('60,00 ₼')).toBeTruthy(); // in a month
  expect(screen.getByText(`${lead.doc_no} · ${lead.company} ›`)).toBeTruthy();
});

test('a call that was none of two planned ones is written down beside them', async () => {
  company = await startAs('seller');
  const lead = leadOf(planned('Soyuducunu soruşmaq'));
  const before = activitiesOf(lead).length;
  open(`/call-result?lead=${lead.id}&minutes=4`);
  await press('Danışıldı');
  expect(saveButton()).toBeDisabled();
  await press('Heç biri');
  await type('Müddət, dəqiqə', '2,6');
  await pressButton('Yadda saxla');
  await screen.findByText('Lidlər');
  const all = activitiesOf(lead);
  expect(all).toHaveLength(before + 1);
  expect(all.at(-1)).toMatchObject({ kind: 'call', status: 'done', call_result: 'talked', duration_min: 3 });
  expect(all.filter(({ status }) => status === 'open')).toHaveLength(2);
});

test('who says that nothing comes next, where something must, is asked for it and loses nothing', async () => {
  company = await startAs('seller');
  const call = planned('Təklifi izah etmək');
  open(`/activity/${call.id}/result`);
  await press('Cavab vermədi');
  await type('Nəticə', 'Axşam yenə zəng edəcəyəm');
  fireEvent(await screen.findByLabelText('Növbəti addım lazım deyil'), 'valueChange', true);
  await waitFor(() => expect(screen.queryByText('Başqa vaxt')).toBeNull());
  await pressButton('Tamamla');
  expect(await screen.findByText('Növbəti addımı yazın')).toBeTruthy();
  expect(await screen.findByText('Başqa vaxt')).toBeTruthy();
  await pressButton('Tamamla');
  await screen.findByText('Lidlər');
  expect(call).toMatchObject({ call_result: 'no_answer', outcome: 'Axşam yenə zəng edəcəyəm' });
});

test('a planned call that a colleague has closed with the same result takes nothing of what was typed', async () => {
  company = await startAs('seller');
  const call = planned('Təklifi izah etmək');
  const closed = 'Bu fəaliyyət artıq bağlanıb';
  const result = open(`/activity/${call.id}/result`);
  await press('Danışıldı');
  await type('Müddət, dəqiqə', '4');
  Object.assign(call, { status: 'done', call_result: 'talked' });
  await pressButton('Tamamla');
  await screen.findByText(closed);
  expect(screen.getByLabelText('Müddət, dəqiqə')).toHaveDisplayValue('4');
  result.unmount();

  call.status = 'open';
  open(`/call-result?lead=${call.lead_id}&minutes=4`);
  await press('Danışıldı');
  await type('Mövzu', 'Nümunə aparmaq');
  call.status = 'done';
  const next = { ...call, id: 'next', status: 'open' }; // the colleague's, for later
  company.tables.crmActivities.push(next);
  await pressButton('Yadda saxla');
  await screen.findByText(closed);
  await pressButton('Yadda saxla'); // by now a call of its own
  await screen.findByText('Lidlər');
  expect(activitiesOf(leadOf(call))).toContainEqual(expect.objectContaining({ kind: 'call', duration_min: 4 }));
  expect(next.status).toBe('open');
  expect(planned('Nümunə aparmaq')).toBeTruthy();
});

test('a new owner of a deal changes nothing that a colleague has written meanwhile', async () => {
  company = await startAs('sales-head');
  const deal = dealCalled('Kafenin təchizatı');
  open(`/deal/${deal.id}/edit`);
  await press('Fidan Axundova');
  await press('Məsul şəxs yoxdur');
  deal.note = 'Həmkarın qeydi';
  await pressButton('Yadda saxla');
  expect(await screen.findByText(/dəyişib/)).toBeTruthy();
  await pressButton('Yadda saxla');
  await waitFor(() => expect(deal.owner_id).toBeNull());
  expect(deal.note).toBe('Həmkarın qeydi');
  expect(company.tables.crmEvents.some((one) => one.of === deal.id && one.kind === 'edit')).toBe(false);
});

test('an offer that a colleague has answered meanwhile is not answered again', async () => {
  company = await startAs('seller');
  const deal = dealCalled('Üç mağazaya çatdırılma');
  const offer = company.tables.crmOffers.find((one) => one.deal_id === deal.id && one.status === 'issued') as Row;
  open(`/deal/${deal.id}`);
  await screen.findByText(offer.doc_no);
  offer.status = 'rejected';
  await pressButton('Qəbul et');
  await act(async () => pressAlert('Qəbul et'));
  expect(await screen.findByText('Rədd edilib')).toBeTruthy();
  expect(offer.status).toBe('rejected');
});
