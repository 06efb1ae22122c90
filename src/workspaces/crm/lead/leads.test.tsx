import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { losesAnswer } from 'demo/testing';
import { appOf, press, pressButton, startAs, type } from 'demo/user';
import Convert from '@/app/(app)/crm/lead/[id]/convert';
import EditLead from '@/app/(app)/crm/lead/[id]/edit';
import LeadCard from '@/app/(app)/crm/lead/[id]/index';
import Offer from '@/app/(app)/crm/lead/[id]/offer';
import Status from '@/app/(app)/crm/lead/[id]/status';
import NewLead from '@/app/(app)/crm/lead/new';
import Leads from '@/app/(app)/crm/leads';
import { readStored } from '@/core/stored';
import { initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import type { LeadStatus } from '../meta';
import type { CrmEvent } from '../records';
import { eventText } from './event';
import { canSave, leadBody, leadForm, phoneOf } from './form';
import { isComplete, type StatusForm, statusBody, statusForm } from './statusForm';

beforeAll(() => initI18n());

let company: Company;
const open = appOf(
  {
    'crm/leads': Leads,
    'crm/lead/new': NewLead,
    'crm/lead/[id]/index': LeadCard,
    'crm/lead/[id]/edit': EditLead,
    'crm/lead/[id]/status': Status,
    'crm/lead/[id]/convert': Convert,
    'crm/lead/[id]/offer': Offer,
  },
  '/crm',
);
const loses = (match: string) => company.faults.next({ kind: 'drop', match });
const leads = () => company.tables.crmLeads;
const leadWith = (subject: string): Row => {
  const one = company.tables.crmActivities.find((activity) => activity.subject === subject) as Row;
  return leads().find((lead) => lead.id === one.lead_id) as Row;
};
const button = (name: string) => screen.getByRole('button', { name });
const openOf = (lead: Row) =>
  company.tables.crmActivities.filter((one) => one.lead_id === lead.id && one.status === 'open');

// ---------------------------------------------------------------- rules

const entered = {
  ...{ ...statusForm({}), due: '2026-03-02T06:00:00.000Z', material: ' Siyahı ', sent: true, dev: 'Rəf', note: ' ' },
  ...{ until: '2026-04-01', reason: 'r1' },
};
const NOTHING = { lost_reason_id: null, due_at: null, material: null, dev_ref: null, trial_until: null };
test.each<[kind: string, action: string, needs: Partial<StatusForm> | null, sent: object]>([
  ['open', 'none', null, {}],
  ['open', 'retry', null, { due_at: entered.due }],
  ['open', 'material', { material: ' ' }, { material: 'Siyahı', material_sent: true }],
  ['open', 'dev', { dev: '' }, { dev_ref: 'Rəf' }],
  ['open', 'trial', { until: '' }, { trial_until: entered.until }],
  ['lost', 'callback', { reason: null }, { lost_reason_id: 'r1' }],
  ['won', 'trial', null, {}],
])('a lead that becomes %s (%s) sends what that asks for, and nothing else', (kind, action, needs, sent) => {
  const status = { id: 's', kind, action } as LeadStatus;
  expect(statusBody(entered, status)).toEqual({
    status_id: 's',
    note: null,
    material_sent: false,
    ...NOTHING,
    ...sent,
  });
  expect(isComplete(entered, status)).toBe(true);
  if (needs) expect(isComplete({ ...entered, ...needs }, status)).toBe(false);
});

test('a lead is sent without what was left empty, and a number that can be read two ways is not', () => {
  const typed = { ...leadForm({ name: 'Aynur', users_count: 0 }), budget: '1500,5', tags: 'a, b,,c ' };
  expect(leadBody(typed)).toMatchObject({ users_count: 0, branches_count: null, budget: '1500.5', company: null });
  expect(leadBody(typed).tags).toEqual(['a', 'b', 'c']);
  expect(canSave(typed)).toBe(true);
  for (const wrong of [{ budget: '1.500' }, { users_count: '1.5' }, { name: ' ' }])
    expect(canSave({ ...typed, ...wrong })).toBe(false);
  expect([phoneOf('+994 '), phoneOf('+994 50')]).toEqual([null, '+994 50']);
});

test.each<[Partial<CrmEvent>, string]>([
  [{ kind: 'status', meta: { to: 'Yeni' }, message: 'zəng etdi' }, 'Status: - → Yeni: zəng etdi'],
  [{ kind: 'edit', message: 'phone, budget, xyz' }, 'Dəyişib: Telefon, Büdcə, xyz'],
  [{ kind: 'owner', meta: null }, 'Məsul şəxs: Məsul şəxs yoxdur'],
  [{ kind: 'something new' }, 'Lid yaradılıb'],
])('%j reads "%s"', (event, text) => expect(eventText(event as CrmEvent)).toBe(text));

// ---------------------------------------------------------------- the list

test('the list opens as it was left, with its search, and a link has a filter of its own', async () => {
  company = await startAs('sales-head');
  const { unmount } = open('/leads');
  await screen.findByText('Lid: 69');
  await type('Ad, şirkət və ya telefon', 'Ulduz');
  await press('Gecikənlər'); // before the search has waited long enough
  await screen.findByText('Lid tapılmadı');
  const { id } = company.people.find(({ key }) => key === 'sales-head')!;
  expect(await readStored(`crm.leads.last|${id}`)).toEqual({ q: 'Ulduz', next: 'overdue' });
  unmount();

  const again = open('/leads');
  expect(await screen.findByDisplayValue('Ulduz')).toBeTruthy();
  again.unmount();
  open('/leads?next=none');
  await screen.findByText(/^Lid: [1-9]/);
  expect(screen.getByLabelText('Ad, şirkət və ya telefon').props.value).toBe('');
});

test('a filter is saved under a name, without its search, and deleted again', async () => {
  company = await startAs('sales-head');
  open('/leads');
  await type('Ad, şirkət və ya telefon', 'a');
  await press('Filtrlər');
  await press('Bu həftə');
  await press('Görünüşü saxla');
  await type('Görünüşün adı', 'Həftə');
  await press('14 gün'); // one more filter
  loses('POST /crm/views');
  await pressButton('Yadda saxla');
  await press('Görünüşü sil');
  await waitFor(() => expect(screen.queryByText('Həftə')).toBeNull());
  expect(company.tables.crmViews.some((view) => view.name === 'Həftə')).toBe(false);
  expect(screen.getByText('Görünüşü saxla')).toBeTruthy();
});

test('picked leads get one owner', async () => {
  company = await startAs('sales-head');
  open('/leads');
  await press('Seç');
  const boxes = await screen.findAllByRole('checkbox');
  for (const box of [boxes[2], boxes[0], boxes[1], boxes[1]]) await act(async () => void fireEvent.press(box));
  await screen.findByText('Seçilib: 2');
  await press('Məsul şəxsi təyin et');
  await press('Məsul şəxs yoxdur');
  expect(phone.alerts.at(-1)?.message).toBe('Seçilib: 2 → Məsul şəxs yoxdur');
  const before = leads().filter((lead) => !lead.owner_id).length;
  company.faults.next({ kind: 'dead', match: 'POST /crm/leads/bulk-owner' });
  await act(async () => pressAlert('Təyin et'));
  await screen.findByText(/^Cavab gəlmədi, bu yazılmış/); // the leads may be given
  await press('Məsul şəxsi təyin et');
  await press('Məsul şəxs yoxdur');
  await act(async () => pressAlert('Təyin et'));
  await waitFor(() => expect(phone.alerts.at(-1)?.message).toBe('Məsul şəxsi dəyişən lid: 2'));
  expect(leads().filter((lead) => !lead.owner_id)).toHaveLength(before + 2);
  expect(screen.queryByRole('checkbox')).toBeNull();
});

// ---------------------------------------------------------------- one lead

test('somebody who is there already is named before a second lead of his is made, and that one only once', async () => {
  company = await startAs('seller');
  const [known] = company.tables.customers.filter((one) => one.phone);
  const count = leads().length;
  open('/lead/new');
  await type('Ad', 'Yeni adam');
  await type('Telefon', known.phone);
  await pressButton('Yadda saxla');
  await screen.findByText(new RegExp(`^Müştəri · ${known.name}`));
  expect(leads()).toHaveLength(count);
  await type('E-poçt', 'yeni@adam.example'); // another address may belong to somebody else
  await pressButton('Yadda saxla');
  loses('POST /crm/leads');
  await pressButton('Yenə də yadda saxla');
  await screen.findByText('Yeni adam');
  expect(leads()).toHaveLength(count + 1);
  expect(leads()[0]).toMatchObject({ name: 'Yeni adam', phone: known.phone, email: 'yeni@adam.example' });
});

test('a new lead that is corrected before anybody knows whether it is there stays one lead', async () => {
  company = await startAs('seller');
  const count = leads().length;
  open('/lead/new');
  await type('Ad', 'Yeni adam');
  await type('Telefon', '+994 50 777 00 11');
  loses('POST /crm/leads');
  company.faults.next({ kind: 'delay', ms: 0, match: 'GET /crm/leads' }); // what was there before
  company.faults.next({ kind: 'dead', match: 'GET /crm/leads' });
  await pressButton('Yadda saxla');
  await screen.findByText(/hələ bilinmir/);
  await type('Telefon', '+994 50 777 00 22');
  await type('Qeyd', 'Axşam');
  await pressButton('Yadda saxla');
  await screen.findByText('+994 50 777 00 22');
  expect(leads()).toHaveLength(count + 1);
  expect(leads()[0]).toMatchObject({ phone: '+994 50 777 00 22', note: 'Axşam' });
});

test('a saved note takes back nothing that a colleague has corrected', async () => {
  company = await startAs('seller');
  const lead = leadWith('Qiymətləri danışmaq');
  open(`/lead/${lead.id}/edit`);
  await type('Qeyd', 'Axşam zəng edin');
  lead.phone = '+994 50 999 88 77';
  await pressButton('Yadda saxla');
  expect(await screen.findByText(/dəyişib/)).toBeTruthy();
  await pressButton('Yadda saxla');
  await waitFor(() => expect(lead.note).toBe('Axşam zəng edin'));
  expect(lead.phone).toBe('+994 50 999 88 77');
});

test('a lost answer neither counts a second attempt nor plans a second call', async () => {
  company = await startAs('seller');
  const lead = leadWith('Qiymətləri danışmaq');
  const calls = openOf(lead).length;
  open(`/lead/${lead.id}/status`);
  await press('Cavab vermir');
  await type('Qeyd', 'Məşğul');
  loses('POST /crm/leads');
  await pressButton('Keçir: Cavab vermir');
  expect(await screen.findByText('Cəhd: 2')).toBeTruthy(); // one call was not answered before
  expect(openOf(lead)).toHaveLength(calls + 1);
  expect(screen.getByText(/→ Cavab vermir: Məşğul/)).toBeTruthy();
});

test('a lead that was merged into another can only be read', async () => {
  company = await startAs('sales-head');
  const merged = leads().find((one) => one.merged_into_id) as Row;
  open(`/lead/${merged.id}`);
  await screen.findByText(/lidinə birləşdirilib$/);
  for (const name of ['Dəyiş', 'Statusu dəyiş', 'Yeni fəaliyyət', 'Yeni sövdələşmə', 'Müştəri et'])
    expect(screen.queryByRole('button', { name })).toBeNull();
  expect(button('Zəngi qeyd et')).toBeTruthy();
});

test('two leads of one person become one', async () => {
  company = await startAs('sales-head');
  const [one, other] = leads().filter((row) => row.email === 'sifaris@nurmarket.example');
  open(`/lead/${one.id}`);
  await press('Birləşdir');
  await act(async () => pressAlert('Birləşdir'));
  await screen.findByText(`Birləşdirilən lid: ${other.doc_no}`);
  expect(other.merged_into_id).toBe(one.id);
  expect(openOf(one)).toHaveLength(2);
});

test("a merge that never arrived is not told to be done, also when the other lead is a colleague's", async () => {
  company = await startAs('seller');
  const [one, other] = leads().filter((row) => row.email === 'sifaris@nurmarket.example');
  one.owner_id = leadWith('Qiymətləri danışmaq').owner_id;
  other.owner_id = null;
  open(`/lead/${one.id}`);
  await press('Birləşdir');
  company.faults.next({ kind: 'dead', match: 'POST /crm/leads' });
  await act(async () => pressAlert('Birləşdir'));
  await waitFor(() => expect(screen.getByRole('alert')).toBeTruthy());
  expect(other.merged_into_id).toBeNull();

  loses('POST /crm/leads');
  await press('Birləşdir');
  await act(async () => pressAlert('Birləşdir'));
  await screen.findByText(`Birləşdirilən lid: ${other.doc_no}`);
  expect(screen.queryByRole('alert')).toBeNull();
});

test('before a lead becomes a new customer, those who are there already are named, also one just made', async () => {
  company = await startAs('owner');
  const lead = leadWith('Qiymətləri danışmaq');
  const count = company.tables.customers.length;
  open(`/lead/${lead.id}/convert`);
  await screen.findByText('Yeni müştəri');
  const customer = company.tables.customers[4];
  customer.phone = lead.phone;
  await pressButton('Müştəri et');
  await screen.findByText(new RegExp(`^Müştəri · ${customer.name}`));
  expect(company.tables.customers).toHaveLength(count);
  lead.merged_into_id = leads()[0].id;
  await pressButton('Müştəri et');
  await screen.findByText('Bu lid başqa lidə birləşdirilib');
  expect(button('Müştəri et')).toBeDisabled();
});

test('without the right to make customers a lead is linked with one that is there', async () => {
  company = await startAs('seller');
  const lead = leadWith('Qiymətləri danışmaq');
  const customer = company.tables.customers[4];
  open(`/lead/${lead.id}/convert`);
  await screen.findByText('Mövcud müştəri');
  expect(screen.queryByText('Yeni müştəri')).toBeNull();
  expect(button('Müştəri et')).toBeDisabled();
  await type('Müştəri seçin', customer.name);
  await press(new RegExp(customer.name));
  loses('POST /crm/leads');
  await pressButton('Müştəri et');
  await screen.findByRole('button', { name: 'Zəngi qeyd et' });
  expect(screen.queryByRole('button', { name: 'Müştəri et' })).toBeNull();
  expect(lead.customer_id).toBe(customer.id);
});

// ---------------------------------------------------------------- an offer

const offers = () => company.tables.crmOffers;
const plan = (name: string) => company.tables.pricePlans.find((one) => one.name === name) as Row;
/** The offer for a lead, with the plan that is paid by users. */
async function openOffer() {
  const lead = leadWith('Qiymətləri danışmaq');
  open(`/lead/${lead.id}/offer`);
  await press('Sifariş proqramı');
  await type('İstifadəçi sayı', '10');
  await screen.findAllByText('86,00 ₼'); // 30 and seven more users
  return lead;
}

test('no offer leaves at a price that is not of what is chosen now', async () => {
  company = await startAs('seller');
  await openOffer();
  company.faults.next({ kind: 'status', match: 'POST /crm/leads' });
  await type('İstifadəçi sayı', '100');
  expect(button('Təklifi hazırla')).toBeDisabled();
  await screen.findByText('Yenidən cəhd et');
  expect(button('Təklifi hazırla')).toBeDisabled();
  expect(screen.getByText('Ayda (istifadəçi: 10)')).toBeTruthy(); // the old price says for whom it is
  await press('Yenidən cəhd et');
  await screen.findByText('Ayda (istifadəçi: 100)');
  expect(button('Təklifi hazırla')).toBeEnabled();
});

test('while a discount is half typed the last price stays, and nothing is offered', async () => {
  company = await startAs('sales-head');
  await openOffer();
  await type('Endirim, %', '5,');
  expect(button('Təklifi hazırla')).toBeDisabled();
  expect(screen.getAllByText('86,00 ₼').length).toBeGreaterThan(0);
  await type('Endirim, %', '5,5');
  await screen.findAllByText('81,27 ₼');
  expect(button('Təklifi hazırla')).toBeEnabled();
});

test('an offer whose price was changed meanwhile is looked at again', async () => {
  company = await startAs('seller');
  const lead = await openOffer();
  const count = offers().length;
  plan('Sifariş proqramı').price = '50.00';
  await pressButton('Təklifi hazırla');
  await screen.findAllByText('106,00 ₼');
  expect(offers()).toHaveLength(count);
  await pressButton('Təklifi hazırla');
  await pressButton('PDF-i göndər');
  await waitFor(() => expect(phone.shared.at(-1)?.uri).toMatch(/TK-\d+\.pdf$/));
  expect(offers()[0]).toMatchObject({ lead_id: lead.id, terms: { users: 10, discount_pct: '0' } });
});

test('a plan that goes out of use while it is chosen leaves the offer', async () => {
  company = await startAs('seller');
  await openOffer();
  plan('Sifariş proqramı').is_active = false;
  await type('İstifadəçi sayı', '11');
  await screen.findByText('Seçilmiş tarif artıq satılmır');
  await press('Yenidən cəhd et');
  await waitFor(() => expect(screen.queryByText('Sifariş proqramı')).toBeNull());
  expect(button('Təklifi hazırla')).toBeDisabled();
  await press('Hər gün çatdırılma');
  await screen.findAllByText('120,00 ₼');
  await pressButton('Təklifi hazırla');
  await screen.findByText(/ təklifi hazırdır$/);
  expect(offers()[0].terms).toMatchObject({ plan_ids: [plan('Hər gün çatdırılma').id], users: 11 });
});

test('an offer whose answer was lost is made once, and named without its paper', async () => {
  company = await startAs('seller');
  await openOffer();
  const count = offers().length;
  company.faults.next({ kind: 'delay', ms: 0, match: 'POST /crm/leads' }); // the price is asked for once more
  loses('POST /crm/leads');
  await pressButton('Təklifi hazırla');
  await screen.findByText(/ təklifi hazırdır$/);
  expect(offers()).toHaveLength(count + 1);
  expect(screen.getByText(`${offers()[0].doc_no} təklifi hazırdır`)).toBeTruthy();
  expect(screen.queryByRole('button', { name: 'PDF-i göndər' })).toBeNull();
  await pressButton('Təklif hazırla');
  await act(async () => pressAlert('Təklif hazırla')); // there will be two
  expect(await screen.findByDisplayValue('10')).toBeTruthy(); // the form is as it was
});

test('an offer whose answer was lost keeps its price, though another one counts by now', async () => {
  company = await startAs('seller');
  const lead = await openOffer();
  const count = offers().length;
  losesAnswer(company, '/offer', `GET /crm/leads/${lead.id}`, `POST /crm/leads/${lead.id}/offer`);
  await pressButton('Təklifi hazırla');
  await screen.findByText(/^Cavab gəlmədi/);
  company.faults.clear();
  await waitFor(() => expect(button('Təklifi hazırla')).toBeEnabled()); // the old price still counts
  plan('Sifariş proqramı').price = '50.00';
  await pressButton('Təklifi hazırla');
  await screen.findByText(`${offers()[0].doc_no} təklifi hazırdır`);
  expect(screen.getByText(/86,00 ₼/)).toBeTruthy();
  expect(offers()).toHaveLength(count + 1);
});
