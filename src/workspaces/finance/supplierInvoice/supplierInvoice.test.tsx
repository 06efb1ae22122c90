import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { uuid } from 'demo/kit';
import { losesAnswer } from 'demo/testing';
import { appOf, press, pressButton, startAs, told, type } from 'demo/user';
import SupplierInvoiceScreen from '@/app/(app)/manage/finance/supplier-invoices/[id]';
import { useFeaturesStore } from '@/core/features';
import { initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  phone.alerts = [];
  company = await startAs('owner');
  useFeaturesStore.setState({ tenantModules: ['crm'] });
});

const open = appOf(
  { 'manage/finance/supplier-invoices/[id]': SupplierInvoiceScreen },
  '/manage/finance/supplier-invoices/',
);
const loses = (match: string) => company.faults.next({ kind: 'drop', match });
const invoices = () => company.tables.supplierInvoices;

test('an order is invoiced once though the answer is lost, and the invoice is reversed once', async () => {
  const [before, debts] = [invoices().length, company.tables.payables.length];
  const app = open(`new?po=${uuid('order to invoice')}`);
  await screen.findByText(/^Bəzi xidmətlər hələ təsdiqlənməyib/);
  await press('Keçir');
  await screen.findByText('Əvvəlcə xidməti sifarişdə təsdiqləyin');
  const bins = screen.getAllByLabelText('Mövqeni sil');
  await act(async () => void fireEvent.press(bins[2]));
  loses('POST /finance/supplier-invoices');
  await press('Keçir');
  await told('Faktura keçirildi');
  expect(invoices()).toHaveLength(before + 1);
  const [made] = invoices();
  expect(made).toMatchObject({ status: 'posted', total: '212.40', po_doc_no: 'AS-1090' });
  expect(company.tables.payables).toHaveLength(debts + 1);
  await waitFor(() => expect(app.getPathname()).toBe(`/manage/finance/supplier-invoices/${made.id}`));

  await type('Səbəb', ' ab ');
  await screen.findByText('Səbəbi ən azı 3 hərflə yazın');
  await type('Səbəb', 'iki dəfə yazılıb');
  loses(`POST /finance/supplier-invoices/${made.id}/reverse`);
  await press('Storno et');
  await act(async () => pressAlert('Storno et'));
  await told('Faktura storno edildi');
  await screen.findByText('Storno səbəbi: iki dəfə yazılıb');
  expect(made.status).toBe('reversed');
});

test('a draft that a colleague has posted meanwhile is shown as it is', async () => {
  const id = uuid('supplier invoice 0');
  open(id);
  await type('Mövqe 2: Miqdar', '');
  await screen.findByText('1 275,00 ₼');
  const { status } = await company.fetch(
    new Request(`http://company.test/api/finance/supplier-invoices/${id}/post`, {
      method: 'POST',
      headers: { authorization: `Bearer ${company.sessions.open(company.people[0]).access_token}` },
    }),
  );
  expect(status).toBe(200);
  await type('Mövqe 2: Miqdar', '3');
  await press('Keçir');
  await screen.findByText('Keçirilib');
  await screen.findByText('Yalnız qaralamanı dəyişmək olar');
});

test('what a colleague has saved in a draft shows before it is overwritten', async () => {
  const draft = invoices().find((one) => one.id === uuid('supplier invoice 0'))!;
  open(draft.id);
  await type('Qeyd', 'mənim');
  await type('Mövqe 2: Qiymət, ƏDV-siz', '11');
  draft.memo = 'onun';
  draft.lines = [draft.lines[0], { ...draft.lines[1], unit_price: '22.00' }];
  await press('Qaralama');
  await screen.findByDisplayValue('onun');
  expect(screen.getByDisplayValue('22')).toBeTruthy();
  await press('Mənim yazdığımı göstər');
  await press('Qaralama');
  await waitFor(() => expect(draft).toMatchObject({ memo: 'mənim', lines: [{}, { unit_price: '11.00' }] }));
});

test('a campaign that was not saved goes back to what it was', async () => {
  const posted = invoices().find((one) => one.status === 'posted')!;
  open(posted.id);
  company.faults.next({ kind: 'dead', match: 'PATCH /finance/supplier-invoices' });
  await press('Kampaniyasız');
  await press('KP-1001 · Bahar endirimləri');
  await screen.findByText('Yadda saxlanmadı');
  await screen.findByText('Kampaniyasız');
  await press('Kampaniyasız');
  await press('KP-1001 · Bahar endirimləri');
  await told('Kampaniya dəyişdirildi');
  expect(posted.lines[0].campaign_id).toBe(uuid('campaign 0'));
});

test('who corrects an invoice after a lost answer is led to the one that is booked', async () => {
  const before = invoices().length;
  const app = open('new');
  const [supplier] = company.tables.suppliers;
  await act(() => jest.advanceTimersByTimeAsync(600)); // the vendors come
  await pressButton('Təchizatçı');
  await press(new RegExp(`^${supplier.name}`));
  await type('Fakturanın nömrəsi', 'İF-900');
  await type('Mövqe 1: Xidmət və ya təsvir', 'Reklam');
  await type('Mövqe 1: Qiymət, ƏDV-siz', '1000.50');
  losesAnswer(company, '/finance/supplier-invoices', 'GET /finance/supplier-invoices');
  await press('Keçir');
  await screen.findByText(/yazılıb-yazılmadığı hələ bilinmir/);
  company.faults.clear();
  await type('Mövqe 1: Qiymət, ƏDV-siz', '1100');
  await press('Keçir');
  await told('Artıq yazılıb');
  await act(async () => pressAlert('Aç'));
  const [booked] = invoices();
  await waitFor(() => expect(app.getPathname()).toBe(`/manage/finance/supplier-invoices/${booked.id}`));
  expect(phone.alerts.at(-1)?.message).toBe(`İlk dəfə göndərdiyiniz kimi yazılıb: ${booked.doc_no}.`);
  expect(invoices()).toHaveLength(before + 1);
});
