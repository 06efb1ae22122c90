import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { losesAnswer } from 'demo/testing';
import { appOf, press, startAs, type } from 'demo/user';
import CurrencyScreen from '@/app/(app)/manage/admin/currencies/[id]';
import RegionScreen from '@/app/(app)/manage/admin/regions/[name]';
import RegisterScreen from '@/app/(app)/manage/admin/registers/[id]';
import NewRegisterScreen from '@/app/(app)/manage/admin/registers/new';
import SettingsScreen from '@/app/(app)/manage/admin/settings';
import { initI18n } from '@/i18n/i18n';
import { newPhone, pressAlert } from '@/platform/twins/phone';

beforeAll(() => initI18n());
beforeEach(() => newPhone());

const open = appOf(
  {
    'manage/admin/currencies/index': () => null,
    'manage/admin/currencies/[id]': CurrencyScreen,
    'manage/admin/regions/index': () => null,
    'manage/admin/regions/[name]': RegionScreen,
    'manage/admin/registers/index': () => null,
    'manage/admin/registers/new': NewRegisterScreen,
    'manage/admin/registers/[id]': RegisterScreen,
    'manage/admin/settings': SettingsScreen,
  },
  '/manage/admin/',
);
const closed = () => waitFor(() => expect(screen.queryByText('Yadda saxla')).toBeNull());

test('a region with a slash in its name is renamed, once though the answer is lost', async () => {
  const company = await startAs('owner');
  const { regions, customers } = company.tables;
  const region = regions[0];
  const customer = customers.find(({ district }) => district === region.name)!;
  region.name = customer.district = 'Şəki / Qax';
  open(`regions/${encodeURIComponent(region.name)}`);
  await screen.findByDisplayValue('Şəki / Qax');
  await type('Ad', ' Şəki ');
  losesAnswer(company, encodeURIComponent('Şəki / Qax'), 'GET /admin/regions', 'PATCH /admin/regions');
  await press('Yadda saxla');
  await waitFor(() => expect(region.name).toBe('Şəki'));
  await screen.findByText(/hələ bilinmir/);
  company.faults.clear();
  await press('Yadda saxla');
  await closed();
  expect(region).toMatchObject({ name: 'Şəki', area_description: null, active: true });
  expect(customer.district).toBe('Şəki');
});

test('a region renamed without an answer can be renamed again', async () => {
  const company = await startAs('owner');
  const [region] = company.tables.regions;
  const was = encodeURIComponent(region.name);
  open(`regions/${was}`);
  await type('Ad', 'Şəki');
  losesAnswer(company, was, 'GET /admin/regions', 'PATCH /admin/regions');
  await press('Yadda saxla');
  await screen.findByText(/hələ bilinmir/);
  company.faults.clear();
  await type('Ad', 'Qax');
  await press('Yadda saxla');
  await closed();
  expect(region.name).toBe('Qax');
});

test('a register needs a name, and no store', async () => {
  const { tables } = await startAs('owner');
  open('registers/new');
  await type('Ad', '  ');
  await press('Yadda saxla');
  await screen.findByText('Adı yazın.');
  await type('Ad', 'Kassa 9');
  await press('Yadda saxla');
  await closed();
  expect(tables.registers[0]).toMatchObject({ name: 'Kassa 9', location_id: null, pos_locked: false, active: true });
});

test('a register keeps a store that has closed', async () => {
  const { tables } = await startAs('owner');
  const [register] = tables.registers;
  register.location_id = 'closed-store';
  open(`registers/${register.id}`);
  await type('Ad', 'Kassa 10');
  await press('Yadda saxla');
  await closed();
  expect(register).toMatchObject({ name: 'Kassa 10', location_id: 'closed-store' });
});

test('a register is deleted after a question', async () => {
  const { tables } = await startAs('owner');
  const [register] = tables.registers;
  open(`registers/${register.id}`);
  await press('Sil');
  await act(async () => void pressAlert('Sil'));
  await waitFor(() => expect(tables.registers).not.toContain(register));
});

test('a currency that is gone opens no form, a register does', async () => {
  await startAs('owner');
  const { unmount } = open('currencies/gone');
  await screen.findByText(/tapılmadı/);
  expect(screen.queryByText('Yadda saxla')).toBeNull();
  unmount();
  open('registers/gone');
  await screen.findByText('Yadda saxla');
});

test.each([
  ['', 2],
  ['0', 0],
  ['9', 6],
])('decimals typed as "%s" are saved as %i', async (typed, saved) => {
  const { tables } = await startAs('owner');
  const dollar = tables.currencies.find(({ code }) => code === 'USD')!;
  open(`currencies/${dollar.id}`);
  await type('Onluq rəqəmlərin sayı', typed);
  await press('Yadda saxla');
  await closed();
  expect(dollar.decimals).toBe(saved);
});

test('company settings: a comma is a decimal mark, a wrong number is not sent, and the return code stays unless removed', async () => {
  const { tables } = await startAs('owner');
  const [settings] = tables.settings;
  Object.assign(settings, { pos_return_passcode_set: true, so_approval_portal: null });
  const limit = settings.pos_discount_max_pct_cashier;
  open('settings');
  await type('VÖEN', 'AZ 1234 567 890 12');
  await type('Kassirin endirim limiti, %', '1.200,50');
  await press('Yadda saxla');
  expect(settings.pos_discount_max_pct_cashier).toBe(limit);
  await type('Kassirin endirim limiti, %', '12,5');
  await press('Yadda saxla');
  await screen.findByText('Yadda saxlanıldı');
  expect(settings).toMatchObject({
    pos_discount_max_pct_cashier: '12.5',
    voen: '1234567890',
    so_approval_portal: true,
    pos_return_passcode_set: true,
  });
  expect(settings).not.toHaveProperty('pos_return_passcode');
  await act(async () => void fireEvent(screen.getByLabelText('Qaytarma kodunu sil'), 'valueChange', true));
  expect(screen.queryByText('Yadda saxlanıldı')).toBeNull();
  await press('Yadda saxla');
  await screen.findByText('Yadda saxlanıldı');
  expect(settings.pos_return_passcode_set).toBe(false);
});

test('company settings that a colleague has changed meanwhile stay', async () => {
  const { tables } = await startAs('owner');
  const [settings] = tables.settings;
  open('settings');
  await type('Ad günü endirimi, %', '7');
  settings.pos_discount_max_pct_cashier = '3.00';
  await press('Yadda saxla');
  await screen.findByText(/^Bu arada dəyişib/);
  await press('Yadda saxla');
  await screen.findByText('Yadda saxlanıldı');
  expect(settings).toMatchObject({ pos_discount_max_pct_cashier: '3.00', birthday_discount_pct: '7' });
});
