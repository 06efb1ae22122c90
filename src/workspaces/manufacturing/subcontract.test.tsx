import { act, screen, waitFor } from '@testing-library/react-native';
import { type Row, uuid } from 'demo/kit';
import { madeId } from 'demo/manufacturing/goods';
import { colleagueBooks } from 'demo/testing';
import { appOf, press, pressButton, startAs, told, type } from 'demo/user';
import ManufacturingLayout from '@/app/(app)/manufacturing/_layout';
import SubcontractScreen from '@/app/(app)/manufacturing/subcontracting/[id]';
import NewSubcontract from '@/app/(app)/manufacturing/subcontracting/new';
import { post } from '@/core/api';
import { initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { productLine } from './productField';
import { bodyOf, faultOf, START } from './subcontract/form';
import { currentStep } from './subcontract/rules';
import { createSubcontract, receiveSubcontract } from './subcontracts';

beforeAll(() => initI18n());

const open = appOf(
  {
    'manufacturing/_layout': ManufacturingLayout,
    'manufacturing/subcontracting/[id]': SubcontractScreen,
    'manufacturing/subcontracting/new': NewSubcontract,
  },
  '/manufacturing',
);

test.each([
  ['draft', 0, 0],
  ['sent', 0, 1],
  ['sent', 2.5, 2],
  ['received', 5, 3],
  ['invoiced', 5, 4],
  ['cancelled', 0, -1],
] as const)('%s with %s received is at step %s', (status, received_qty, step) =>
  expect(currentStep({ status, received_qty })).toBe(step),
);

test('only whole lines of materials are sent, and nothing that is no number', () => {
  const form = { ...START, supplier: 's', product: 'p', qty: '2,5' };
  const lines = [productLine('a', '1,5'), productLine(null, '3'), productLine('b', '0'), productLine('c', '')];
  expect(bodyOf({ ...form, lines })).toMatchObject({
    ...{ qty: '2.5', service_unit_price: '0', due_date: null, notes: null },
    lines: [{ product_id: 'a', qty: '1.5' }],
  });
  expect(faultOf(form)).toBeNull();
  expect(faultOf({ ...form, qty: '4760001234564' })).toBe('mobile.crm2.bad_number');
  for (const qty of ['0', '1,2,3']) expect(faultOf({ ...form, qty })).toBe('mobile.mfg2.ctl.sc.err_required');
  expect(faultOf({ ...form, due: null })).toBe('mobile.mfg2.bad_date');
  expect(faultOf({ ...form, lines: [productLine('a', '1..')] })).toBe('mobile.crm2.bad_number');
});

test('half an order is received once though the answer is lost, then the rest; its service is owed', async () => {
  const { tables, books, faults } = await startAs('production-head');
  const order = tables.subcontracts.find(({ id }) => id === uuid('subcontract 3')) as Row;
  const there = () => books.stock.qty(order.product_id, order.fg_location_id);
  const before = there();
  open(`/subcontracting/${order.id}`);
  await type('Miqdar', '12,5');
  faults.next({ kind: 'drop', match: 'POST /manufacturing/subcontracts' });
  await pressButton('Hazırı qəbul et');
  expect(await screen.findByText(/^Qalan miqdar: 17.5/)).toBeTruthy();
  expect(there()).toBe(before + 12.5);
  await waitFor(() => expect(screen.getByLabelText('Miqdar').props.value).toBe(''));
  expect(screen.getByText('Qəbul edilib: 12.5')).toBeTruthy();
  await pressButton('Hazırı qəbul et');
  await told('Qalığın hamısı qəbul edilsin: 17.5?');
  expect(there()).toBe(before + 12.5);
  await act(async () => pressAlert('Hazırı qəbul et'));
  await type('Faktura №', 'X-7');
  expect(there()).toBe(before + 30);
  await pressButton('Fakturanı qeyd et');
  expect(await screen.findByText('Fason sifarişi tamamlanıb. Kreditor borcu yaradılıb.')).toBeTruthy();
  expect(tables.payables.find(({ id }) => id === order.payable_id)).toMatchObject({ amount: '72.00' });
});

test("goods whose receipt never arrived are not mistaken for a colleague's equal ones", async () => {
  const { tables, faults } = await startAs('production-head');
  const order = tables.subcontracts.find(({ id }) => id === uuid('subcontract 3')) as Row;
  const before = Number(order.received_qty);
  const body = { qty: '5', lot_no: null, expiry_date: null };
  faults.next({ kind: 'dead', match: 'POST /manufacturing/subcontracts' });
  await expect(receiveSubcontract(order.id, body)).rejects.toThrow();
  await post(`/manufacturing/subcontracts/${order.id}/receive`, body); // a colleague's
  const again = receiveSubcontract(order.id, body);
  await waitFor(() => expect(phone.alerts.at(-1)?.message).toContain('5,00'));
  pressAlert('Xeyr');
  await again;
  phone.alerts = [];
  expect(Number(order.received_qty)).toBe(before + 10);
});

test('a new order takes its materials from the recipe, and can be sent only from a warehouse', async () => {
  const { tables } = await startAs('production-head');
  open('/subcontracting/new');
  await pressButton(/^Podratçı( |$)/);
  await press(tables.suppliers[0].name);
  await pressButton(/^Məhsul/);
  await type('Axtar', 'Paxlava');
  await press('Paxlava «Xəzər» 1 kq');
  await type('Miqdar', '4');
  await type('Xidmət qiyməti (1 ədəd)', '2,5');
  expect(await screen.findByText('Xidmət cəmi: 10,00 ₼')).toBeTruthy();
  await pressButton('Sifarişi yarat');
  await pressButton('Materialı göndər');
  expect(await screen.findByText('Material anbarını seçin.')).toBeTruthy();
  expect(tables.subcontracts[0]).toMatchObject({ status: 'draft', product_id: madeId('paxlava'), qty: '4.000' });
});

test("a colleague's order of another product is not taken for one's own that never arrived", async () => {
  const company = await startAs('production-head');
  const form = { ...START, supplier: company.tables.suppliers[0].id, product: madeId('paxlava'), qty: '4' };
  colleagueBooks(company, { product_id: madeId('gift') });
  const made = createSubcontract(bodyOf(form)).catch((e) => e);
  await waitFor(() => expect(phone.alerts).toHaveLength(1));
  phone.alerts[0].buttons?.find(({ text }) => text === 'Xeyr')?.onPress?.();
  expect(await made).toBeInstanceOf(Error);
  expect(await createSubcontract(bodyOf(form))).toMatchObject({ product_id: madeId('paxlava') });
});

test('whoever may only look sees no step', async () => {
  await startAs('production-reader');
  open(`/subcontracting/${uuid('subcontract 2')}`);
  expect(await screen.findByText('Məlumat')).toBeTruthy();
  expect(screen.queryByRole('button', { name: /Hazırı qəbul et|Qalığı geri qaytar/ })).toBeNull();
});
