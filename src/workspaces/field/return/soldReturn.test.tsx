import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { losesAnswer } from 'demo/testing';
import { press, startAs } from 'demo/user';
import { renderRouter } from 'expo-router/testing-library';
import FieldReturn from '@/app/(app)/field/return';
import { post } from '@/core/api';
import { initI18n } from '@/i18n/i18n';
import { phone } from '@/platform/twins/phone';

beforeAll(() => initI18n());

let company: Company;
let path: string;
let credited: () => Row[];
const type = async (text: string) => {
  const field = await screen.findByLabelText(/: say$/i);
  await act(async () => void fireEvent.changeText(field, text));
};

beforeEach(async () => {
  company = await startAs('agent');
  phone.alerts = [];
  const { customers, sales, payments } = company.tables;
  const [sale] = sales;
  const line = { ...sale.lines[0], qty: '3', line_total: '4.50' };
  Object.assign(sale, { customer_id: customers[0].id, status: 'completed', lines: [line] });
  credited = () => payments.filter((row) => row.method === 'return');
  path = `/customer-card/${customers[0].id}/sales/${sale.id}`;
  renderRouter(
    { 'field/index': () => null, 'field/return': FieldReturn },
    { initialUrl: `/field/return?customer=${customers[0].id}&sale=${sale.id}` },
  );
});

test('goods are credited once though the answer is lost, and what was added since comes back by itself', async () => {
  const before = credited().length;
  await type('1,2,3');
  await press(/^Hesaba qaytar/);
  await type('4');
  await press(/^Hesaba qaytar/);
  expect(phone.alerts).toHaveLength(1);
  expect(credited()).toHaveLength(before);
  await type('2');
  losesAnswer(company, `${path}/return`, `GET ${path}`);
  await press(/^Hesaba qaytar/);
  await screen.findByText(/^Cavab gəlmədi/);
  company.faults.clear();
  await type('3'); // one more has been found
  await press(/^Hesaba qaytar/);
  await screen.findByText(/^Əvvəl göndərdiyiniz/);
  expect(screen.getByDisplayValue('1')).toBeTruthy();
  expect(credited()).toHaveLength(before + 1);
  await press(/^Hesaba qaytar/);
  await waitFor(() => expect(phone.alerts).toHaveLength(2));
  expect(phone.alerts[1].title).toContain('1,50');
  expect(credited()).toHaveLength(before + 2);
});

test('goods that have come back to a colleague meanwhile are refused, and what is left shows', async () => {
  await type('2');
  const lines = [{ sale_line_id: company.tables.sales[0].lines[0].id, qty: '2', condition: 'sellable' }];
  await post(`${path}/return`, { lines, reason: null });
  const before = credited().length;
  await press(/^Hesaba qaytar/);
  await screen.findByText('Seçilən say qaytarıla biləndən çoxdur.');
  expect(credited()).toHaveLength(before);
  await type('1');
  await press(/^Hesaba qaytar/);
  await waitFor(() => expect(credited()).toHaveLength(before + 1));
});

test('what was credited for goods bought by instalments is not guessed after a lost answer', async () => {
  const [sale] = company.tables.sales;
  sale.tenders = [{ type: 'internal_credit', amount: 4.5 }];
  await type('3');
  company.faults.next({ kind: 'drop', match: `POST ${path}` });
  await press(/^Hesaba qaytar/);
  await waitFor(() => expect(phone.alerts).toHaveLength(1));
  expect(phone.alerts[0].title).toBe('Müştərinin hesabına yazıldı');
});
