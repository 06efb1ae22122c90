import { act, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { losesAnswer, signInAs, startCompany } from 'demo/testing';
import { press, type } from 'demo/user';
import { renderRouter } from 'expo-router/testing-library';
import DeliverHanded from '@/app/(app)/field/handed/deliver';
import HandedOrders from '@/app/(app)/field/handed/index';
import { settleScope } from '@/core/scope';
import { initI18n } from '@/i18n/i18n';
import { phone } from '@/platform/twins/phone';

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
});

const open = async () => {
  renderRouter({ 'field/handed/deliver': DeliverHanded }, { initialUrl: `/field/handed/deliver?id=${order.id}` });
  await screen.findByText('Davam: imza');
};

const unsigned = async () => {
  await press('Davam: imza');
  await press('Müştəri imzalamır');
  await type('Niyə imza yoxdur?', 'tələsir');
};

test('goods and money change hands once though the answer is lost, and nobody can say so at first', async () => {
  await open();
  await type('Məbləğ', '1.250,00');
  await press('Təhvil verildi, bağla'); // no amount: nothing goes on credit unseen
  await type('Məbləğ', '250,01');
  await press('Davam: imza');
  await screen.findByText('Məbləğ sifarişdən çox ola bilməz.');
  expect(order.status).toBe('expeditor_received');
  await type('Məbləğ', '100,5');
  await unsigned();
  losesAnswer(company, `/field/orders/${order.id}/deliver`, 'GET /field/orders');
  await press('İmzasız yadda saxla');
  await screen.findByText(/^Cavab gəlmədi/);
  company.faults.clear();
  await press('İmzasız yadda saxla');
  await screen.findByText('Qəbzi göndər');
  expect(taken()).toMatchObject([{ amount: '100.50', unsigned_reason: 'tələsir' }]);
  screen.getByText('149,50 ₼');
});

test('money for an order that a colleague has closed without it is not forgotten', async () => {
  await open();
  await unsigned();
  order.status = 'completed';
  await press('İmzasız yadda saxla');
  await screen.findByText(/250,00 ₼.*(yazılmayıb|yazın|qeyd)/);
  expect(taken()).toEqual([]);
});

test('an order that has become dearer meanwhile is not paid for by what was signed', async () => {
  await open();
  await unsigned();
  order.total = '300.00';
  await press('İmzasız yadda saxla');
  await screen.findByText(/dəyişib/);
  screen.getByDisplayValue('300.00');
  expect(order.status).toBe('expeditor_received');
});

test('goods that the office has changed since the list was loaded are not taken from the warehouse unseen', async () => {
  for (const one of company.tables.salesOrders) if (one.status === 'handed_to_expeditor') one.status = 'draft';
  order.status = 'handed_to_expeditor';
  renderRouter({ 'field/handed/index': HandedOrders }, { initialUrl: '/field/handed' });
  const take = async () => {
    await press('Anbardan götürdüm');
    await act(async () => void phone.alerts.at(-1)?.buttons?.[1].onPress?.());
  };
  await screen.findByText('Anbardan götürdüm');
  order.lines[0].qty = '40';
  await take();
  await waitFor(() => expect(phone.alerts.at(-1)?.message).toMatch(/^Bu arada dəyişib/));
  expect(order.status).toBe('handed_to_expeditor');
  await take();
  await waitFor(() => expect(order.status).toBe('expeditor_received'));
});

test('whether the customer has to sign is known before he is asked', async () => {
  const { fetch } = company;
  company.fetch = async (request) => {
    const answer = await fetch(request);
    if (!request.url.endsWith('/field-payments/settings')) return answer;
    await new Promise((resolve) => setTimeout(resolve, 100));
    return Response.json({ ...(await answer.json()), signature_required: true });
  };
  await open();
  await press('Davam: imza');
  await screen.findByText('Burada imzalayın');
  expect(screen.queryByText('Müştəri imzalamır')).toBeNull();
});
