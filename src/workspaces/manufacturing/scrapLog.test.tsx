import { screen } from '@testing-library/react-native';
import { appOf, startAs, type } from 'demo/user';
import ManufacturingLayout from '@/app/(app)/manufacturing/_layout';
import ScrapLog from '@/app/(app)/manufacturing/scrap';
import { initI18n } from '@/i18n/i18n';

beforeAll(() => initI18n());

const open = appOf({ 'manufacturing/_layout': ManufacturingLayout, 'manufacturing/scrap': ScrapLog }, '/manufacturing');

test('the total counts every entry, whatever is searched for, and a reason of the company has its name', async () => {
  const { tables } = await startAs('production-reader');
  tables.disassemblies.splice(1);
  const [waste] = tables.disassemblies[0].outputs.filter((line: { is_waste: boolean }) => line.is_waste);
  waste.allocated_cost = '7.35';
  const [order, ...others] = tables.productionOrders.filter(({ receipts }) => receipts.length > 0);
  for (const other of others) other.receipts = [];
  const reason = tables.downtimeReasons.find(({ code }) => code === 'burnt')?.id;
  Object.assign(order.receipts[0], { scrap_qty: '2.000', rejected_qty: '0', unit_cost: '5', scrap_reason: reason });
  open('/scrap');
  expect(await screen.findByText('17,35 ₼')).toBeTruthy();
  expect(screen.getByText(/Yanıb.*Brak.2$/)).toBeTruthy();
  expect(screen.getByText('Maya dəyərinə daxildir')).toBeTruthy();
  expect(screen.queryByText('10,00 ₼')).toBeNull();
  await type('Axtar', 'yoxdur belə');
  expect(await screen.findByText('Brak yoxdur')).toBeTruthy();
  expect(screen.getByText('17,35 ₼')).toBeTruthy();
});

test('a failed first load shows no total', async () => {
  const { faults } = await startAs('production-reader');
  faults.next({ kind: 'drop', match: 'GET /manufacturing/scrap' });
  open('/scrap');
  expect(await screen.findByRole('button', { name: 'Yenidən cəhd et' })).toBeTruthy();
  expect(screen.queryByText('Brakın ümumi dəyəri')).toBeNull();
});
