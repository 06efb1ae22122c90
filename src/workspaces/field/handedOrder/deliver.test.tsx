import { screen } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { signInAs, startCompany } from 'demo/testing';
import { press, type } from 'demo/user';
import { renderRouter } from 'expo-router/testing-library';
import DeliverHanded from '@/app/(app)/field/handed/deliver';
import { settleScope } from '@/core/scope';
import { initI18n } from '@/i18n/i18n';

beforeAll(() => initI18n());

let company: Company;
let order: Row;
let before: Set<string>;
const taken = () => company.tables.payments.filter((row) => !before.has(row.id));

beforeEach(async () => {
  company = startCompany();
  const agent = await signInAs(company, 'agent');
  await settleScope();
  order = company.tables.salesOrders.find(
    (one) => one.handover_expeditor_id === agent.id && one.status === 'expeditor_received',
  ) as Row;
  order.total = '250.00';
  before = new Set(company.tables.payments.map(({ id }) => id));
  renderRouter({ 'field/handed/deliver': DeliverHanded }, { initialUrl: `/field/handed/deliver?id=${order.id}` });
});

const unsigned = async () => {
  await press('Davam: imza');
  await press('Müştəri imzalamır');
  await type('Niyə imza yoxdur?', 'tələsir');
};

test('goods and money change hands once though the answer is lost, and nobody can say so at first', async () => {
  await type('Məbləğ', '1.250,00');
  await press('Təhvil verildi, bağla'); // no amount: nothing goes on credit unseen
  await type('Məbləğ', '250,01');
  await press('Davam: imza');
  await screen.findByText('Məbləğ sifarişdən çox ola bilməz.');
  expect(order.status).toBe('expeditor_received');
  await type('Məbləğ', '100,5');
  await unsigned();
  company.faults.next({ kind: 'drop', match: `POST /field/orders/${order.id}/deliver` });
  company.faults.next({ kind: 'dead', match: 'GET /field/orders' });
  await press('İmzasız yadda saxla');
  await screen.findByText(/^Cavab gəlmədi/);
  await press('İmzasız yadda saxla');
  await screen.findByText('Qəbzi göndər');
  expect(taken()).toMatchObject([{ amount: '100.50', unsigned_reason: 'tələsir' }]);
  screen.getByText('149,50 ₼');
});

test('money for an order that a colleague has closed without it is not forgotten', async () => {
  await unsigned();
  order.status = 'completed';
  await press('İmzasız yadda saxla');
  await screen.findByText(/250,00 ₼.*(yazılmayıb|yazın|qeyd)/);
  expect(taken()).toEqual([]);
});
