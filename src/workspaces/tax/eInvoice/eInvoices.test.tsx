import { act, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { day } from 'demo/kit';
import { portalFile } from 'demo/tax/purchases';
import { appOf, press, pressButton, startAs, told, type } from 'demo/user';
import EDocuments from '@/app/(app)/manage/finance/edocs';
import Reconciliation from '@/app/(app)/manage/finance/tax/eqaime';
import Purchase from '@/app/(app)/manage/finance/tax/purchase/[id]';
import { initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { shiftMonth } from '@/ui/days';
import { fetchEqaimeRecon } from '../eInvoices';
import { backOf } from '../purchases';

beforeAll(() => initI18n());
let company: Company;
beforeEach(async () => {
  phone.alerts = [];
  company = await startAs('accountant');
});
const open = appOf(
  {
    'manage/finance/edocs': EDocuments,
    'manage/finance/tax/eqaime': Reconciliation,
    'manage/finance/tax/purchase/[id]': Purchase,
    'manage/finance/expenses/[id]': () => null,
  },
  '/manage/finance',
);
const last = shiftMonth(day().slice(0, 7), -1);

test('an e-invoice moves on with the portal’s serial; what was typed survives a refusal', async () => {
  const { eDocuments } = company.tables;
  for (const one of eDocuments) if (one.status === 'exported') one.status = 'cancelled';
  const sent = eDocuments.find((one) => one.status === 'submitted');
  open(`/edocs?period=${last}`);
  await pressButton('Qəbul edildi');
  await type('Portalın seriyası', '  EQ-77 ');
  company.faults.next({ kind: 'status', match: 'POST /finance/edocuments', status: 409, code: 'tax_period_locked' });
  await pressButton('Qəbul edildi');
  await told('Alınmadı');
  expect(phone.alerts.at(-1)?.message).toBe('ƏDV dövrü kilidlidir.');
  expect(screen.getByLabelText('Portalın seriyası').props.value).toBe('  EQ-77 ');

  await waitFor(() => expect(screen.getAllByRole('button', { name: 'Qəbul edildi' }).at(-1)).toBeEnabled());
  await pressButton('Qəbul edildi');
  await told('Qəbul edilib');
  expect(sent).toMatchObject({ status: 'accepted', portal_serial: 'EQ-77' });
  await waitFor(() => expect(screen.queryByText('Göndərilib ×3')).toBeNull());
});

test('an e-invoice of which an expense was made takes no purchase as well', async () => {
  const stranger = company.tables.portalInvoices.find((row) => row.supplier_name === 'Neftçi Servis MMC')!;
  company.tables.portalInvoices = [stranger];
  open(`/edocs?period=${last}&tab=in`);
  await press('Xərc yarat');
  await told('Təchizatçı VÖEN və ya ad üzrə tapılmadı');
  expect(stranger.expense_id).toBe(company.tables.expenses[0].id);
  screen.unmount();

  open(`/tax/eqaime?period=${last}`);
  await screen.findByText('Xərci aç');
  expect(screen.getAllByText('Düzəlt')).toHaveLength(screen.getAllByText('Portalda yoxdur').length);
});

test.each([
  ['/tax/eqaime', 'Düzəlt', 'purchaseOrders'],
  ['/edocs', 'Xərc yarat', 'expenses'],
] as const)('%s: a purchase that only lacks its e-invoice number is not made twice', async (path, button, made) => {
  const [bought] = (await fetchEqaimeRecon(last)).rows.filter((row) => row.result === 'only_tarquen');
  const { voen, supplier_name, tarquen_net: net_amount } = bought;
  const invoice = {
    id: 'e1',
    period: last,
    eqaime_no: 'EQ-1',
    issue_date: `${last}-05`,
    voen,
    supplier_name,
    net_amount,
  };
  company.tables.portalInvoices = [{ ...invoice, vat_amount: '0', expense_id: null, po_id: null }];
  const before = company.tables[made].length;
  open(`${path}?period=${last}&tab=in`);
  await press(button, 0);
  await told('Bu alış artıq uçotda ola bilər');
  expect(phone.alerts.at(-1)?.message).toContain(bought.po_no);
  expect(company.tables[made]).toHaveLength(before);

  await act(async () => pressAlert('Yenisini yarat'));
  await waitFor(() => expect(company.tables[made]).toHaveLength(before + 1));
});

test.each([
  ['/tax/eqaime', 'Düzəlt', 'purchaseOrders', 'expense_id'],
  ['/edocs', 'Xərc yarat', 'expenses', 'po_id'],
] as const)('%s: an e-invoice that a colleague has just booked is not booked in another way', async (...row) => {
  const [path, button, made, other] = row;
  const invoice = company.tables.portalInvoices.find((one) => one.net_amount === '420.00')!;
  company.tables.portalInvoices = [invoice];
  const before = company.tables[made].length;
  open(`${path}?period=${last}&tab=in`);
  await screen.findAllByText(button);
  invoice[other] = company.tables[made === 'expenses' ? 'purchaseOrders' : 'expenses'][0].id;
  await press(button, 0);
  await told('Alınmadı');
  expect(phone.alerts.at(-1)?.message).toMatch(/^Bu arada dəyişib/);
  expect(company.tables[made]).toHaveLength(before);
});

test('the portal’s file brings the month’s e-invoices', async () => {
  const rows = [['EQ-NEW', `${last}-03`, '1700654321', 'Neftçi Servis MMC', 100, 18]];
  phone.files['file:///portal.xlsx'] = new Uint8Array(portalFile(rows));
  phone.picked = { uri: 'file:///portal.xlsx', name: 'portal.xlsx', mimeType: 'application/vnd.ms-excel' };
  open(`/tax/eqaime?period=${last}`);
  await press('Portalın faylını yüklə');
  await told('Yadda saxlandı');
  expect(screen.getByText('Faylda: 1')).toBeTruthy();
  expect(screen.getByText(/EQ-NEW/)).toBeTruthy();

  company.faults.next({ kind: 'status', match: 'POST /tax/eqaime/upload', status: 422, code: 'bad_file' });
  await press('Portalın faylını yüklə');
  expect(await screen.findByText('Faylda lazım olan sütunlar yoxdur.')).toBeTruthy();
  await pressButton('Əvvəlki ay');
  expect(screen.queryByText('Faylda lazım olan sütunlar yoxdur.')).toBeNull(); // it was about the other month
});

test('a purchase without an e-invoice date takes the portal’s; without a number it goes back without one', async () => {
  const order = company.tables.purchaseOrders.find((one) => one.received_at && one.eqaime_no)!;
  Object.assign(order, { received_at: `${last}-05T08:00:00.000Z`, eqaime_date: null });
  open(`/tax/purchase/${order.id}?date=${last}-07`);
  await type('E-qaimə nömrəsi', ' ');
  await press('Yadda saxla');
  await waitFor(() => expect(order).toMatchObject({ eqaime_no: null, eqaime_date: `${last}-07` }));
});

test.each([
  ['/manage/finance/tax/vat?period=2026-03', true],
  ['/manage/finance/tax/../../admin/users', false],
  ['/manage/finance/tax/%2E%2E/%2E%2E/admin/users', false],
  ['/manage/admin/users', false],
  ['https://example.com/manage/finance/tax/vat', false],
  [undefined, false],
])('a purchase leads back to %s: %s', (back, leads) =>
  expect(backOf(back)).toBe(leads ? back : '/manage/finance/tax/eqaime'),
);
