import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { appOf, pressButton, scrollToEnd, startAs, told, type } from 'demo/user';
import { RefreshControl } from 'react-native';
import Billing from '@/app/(app)/projects/project/[id]/billing';
import Milestone from '@/app/(app)/projects/project/[id]/milestone';
import { initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { money } from '@/ui/format';
import { sumMoney } from '@/ui/numbers';
import { fetchBilling } from '../billing';
import { invoiceOf, makePicks, pickedRows, togglePick, totalOf } from './picks';

beforeAll(() => initI18n());

const open = appOf(
  { 'projects/project/[id]/billing': Billing, 'projects/project/[id]/milestone': Milestone },
  '/projects/project',
);
const agree = async (label: string) => {
  await told(label);
  await act(async () => pressAlert(label));
};
const pull = () => act(async () => screen.UNSAFE_getAllByType(RefreshControl)[0].props.onRefresh());
const hoursTicked = () =>
  screen
    .getAllByRole('checkbox')
    .filter(({ props }) => /×/.test(props.accessibilityLabel))
    .map(({ props }) => props.accessibilityState.checked);

test('hours are ticked until somebody unticks them, the rest when somebody ticks it', () => {
  const row = (id: string, net = '0.10') => ({ id, net, user_id: 'a', work_date: '', hours: '1', rate: net });
  const part = (id: string, due: boolean) => ({ id, name: id, net: '100', due });
  const before = { milestones: [part('m', true), part('early', false)], changes: [], hours: [row('1'), row('2')] };
  const picks = makePicks();
  const chosen = (billable: Parameters<typeof pickedRows>[0]) => pickedRows(billable, picks.getState().ticks);
  expect(totalOf(chosen(before))).toBe(0.2);
  for (const id of ['m', 'early']) togglePick(picks, 'milestones', id);
  togglePick(picks, 'hours', '1');
  const after = { ...before, hours: [row('1'), row('2'), row('3')] };
  expect(invoiceOf(chosen(after))).toEqual({ milestone_ids: ['m'], change_ids: [], entry_ids: ['2', '3'] });
  togglePick(picks, 'hours', '1');
  expect(invoiceOf(chosen({ ...after, milestones: [] }))).toEqual({
    ...{ milestone_ids: [], change_ids: [], entry_ids: ['2', '3', '1'] },
  });
  expect(totalOf(chosen(undefined))).toBe(0);
});

test('an invoice has the rows and the sum that the user agreed to, also when its answer is lost', async () => {
  const { tables, faults } = await startAs('owner');
  const [project] = tables.projects;
  const before = tables.projectInvoices.length;
  const { hours } = (await fetchBilling(project.id)).billable!;
  open(`/${project.id}/billing`);
  await scrollToEnd();
  await act(async () => void fireEvent.press(screen.getAllByRole('checkbox', { name: /×/ })[0]));
  await pull();
  expect(hoursTicked()).toEqual(hours.map((_, i) => i > 0));

  project.hourly_rate = '50'; // by a colleague
  await pressButton('Faktura yarat');
  expect(phone.alerts.at(-1)?.message).toContain(money(sumMoney(hours.slice(1).map(({ net }) => net))));
  await agree('Faktura yarat');
  expect(await screen.findByText(/dəyişib/)).toBeTruthy();
  expect(tables.projectInvoices).toHaveLength(before);

  faults.next({ kind: 'drop', match: `POST /projects/${project.id}/invoice` });
  await waitFor(() => expect(screen.getByRole('button', { name: 'Faktura yarat' })).toBeEnabled());
  await pressButton('Faktura yarat');
  await agree('Faktura yarat');
  expect(await screen.findByText(/LF-1002 fakturası yaradıldı/)).toBeTruthy();
  expect(tables.projectInvoices).toHaveLength(before + 1);
  expect(hoursTicked()).toEqual([true]); // the next invoice has it, unless it is unticked again
});

test('hours that a colleague bills a moment earlier are not reported as billed by oneself', async () => {
  const company = await startAs('biller');
  const [project] = company.tables.projects;
  const { length } = company.tables.projectInvoices;
  open(`/${project.id}/billing`);
  await scrollToEnd();
  const { fetch } = company;
  company.fetch = async (request) => {
    if (request.method === 'POST') await fetch(request.clone()); // the colleague's
    return fetch(request);
  };
  await pressButton('Faktura yarat');
  await agree('Faktura yarat');
  expect(await screen.findByText(/artıq faktura yazılıb/)).toBeTruthy();
  expect(screen.queryByText(/fakturası yaradıldı/)).toBeNull();
  expect(company.tables.projectInvoices).toHaveLength(length + 1);
});

test('what is billed leaves the list at once, also when it cannot be loaded again', async () => {
  const { tables, faults } = await startAs('biller');
  const [{ id }] = tables.projects;
  open(`/${id}/billing`);
  await scrollToEnd();
  const { length } = hoursTicked();
  await act(async () => void fireEvent.press(screen.getAllByRole('checkbox', { name: /×/ })[0]));
  const invoices = tables.projectInvoices;
  invoices.unshift = (...rows) => {
    faults.next({ kind: 'dead', match: `GET /projects/${id}`, times: 9 });
    return Array.prototype.unshift.apply(invoices, rows);
  };
  await pressButton('Faktura yarat');
  await agree('Faktura yarat');
  expect(await screen.findByText(/fakturası yaradıldı/)).toBeTruthy();
  expect(length).toBeGreaterThan(1);
  expect(hoursTicked()).toEqual([true]);
});

test('rates are typed numbers; a cleared one is none, and those of others stay', async () => {
  const { tables } = await startAs('project-head');
  const [project] = tables.projects;
  const [rated] = project.member_rates;
  open(`/${project.id}/billing`);
  await type('Layihənin saat qiyməti', '12.5.1');
  expect(await screen.findByText('Ədəd düzgün yazılmayıb')).toBeTruthy();
  expect(screen.getByRole('button', { name: 'Yadda saxla' })).toBeDisabled();
  await type('Layihənin saat qiyməti', '12,5');
  project.hourly_rate = '45'; // by a colleague
  await pull();
  expect(screen.getByDisplayValue('45')).toBeTruthy();
  await pressButton('Mənim yazdığımı göstər');
  expect(screen.getByDisplayValue('12,5')).toBeTruthy();
  await type(/Kənan.* öz saat qiyməti/, '30');
  await pressButton('Yadda saxla');
  await waitFor(() => expect(project.hourly_rate).toBe('12.5'));
  expect(project.member_rates).toContainEqual(expect.objectContaining({ sale_rate: '30' }));
  expect(project.member_rates).toContainEqual(rated);
  expect(await screen.findByDisplayValue('12.5')).toBeTruthy();
  await type(/Kənan.* öz saat qiyməti/, '');
  await pressButton('Yadda saxla');
  await waitFor(() => expect(project.member_rates).toEqual([rated]));
  expect(screen.queryByText('Faktura yarat')).toBeNull(); // that needs another right
});

test('a milestone is a share or a sum, and a change sends nothing that a colleague has changed', async () => {
  const { tables } = await startAs('biller');
  const [project] = tables.projects;
  const one = project.milestones.find((row: { amount: unknown }) => row.amount);
  const view = open(`/${project.id}/milestone?ms=${encodeURIComponent(JSON.stringify({ id: one.id }))}`);
  await type('Büdcənin faizi, %', '101');
  expect(await screen.findByText('0-dan 100-ə qədər ədəd yazın')).toBeTruthy();
  expect(screen.getByLabelText('Məbləğ, ₼').props.value).toBe('');
  await type('Büdcənin faizi, %', '50,5');
  one.name = 'Kassalar'; // by a colleague
  await pressButton('Yadda saxla');
  expect(await screen.findByText(/dəyişib/)).toBeTruthy();
  await waitFor(() => expect(screen.getByRole('button', { name: 'Yadda saxla' })).toBeEnabled());
  await pressButton('Yadda saxla');
  await waitFor(() => expect(one).toMatchObject({ name: 'Kassalar', percent: '50.5', amount: null }));
  view.unmount();

  const added = open(`/${project.id}/milestone`);
  await type('Ad', 'Yekun');
  await type('Məbləğ, ₼', '100');
  expect(screen.getByRole('button', { name: 'Əlavə et' })).toBeDisabled(); // on which day?
  await act(async () => void fireEvent.press(screen.getByRole('radio', { name: 'İşə düşəndə' })));
  await pressButton('Əlavə et');
  await waitFor(() => expect(project.milestones.at(-1)).toMatchObject({ name: 'Yekun', due_date: null }));
  added.unmount();

  open(`/${project.id}/milestone?ms=[7`);
  expect(await screen.findByText('Tapılmadı')).toBeTruthy();
});
