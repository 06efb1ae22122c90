import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { losesAnswer } from 'demo/testing';
import { appOf, pressButton, startAs, told, type } from 'demo/user';
import { FlatList } from 'react-native';
import Card from '@/app/(app)/subs/contracts/[id]/index';
import Lines from '@/app/(app)/subs/contracts/[id]/lines';
import Contracts from '@/app/(app)/subs/contracts/index';
import { initI18n } from '@/i18n/i18n';
import { pressAlert } from '@/platform/twins/phone';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = await startAs('subs-head');
});
const open = appOf(
  { 'subs/contracts/index': Contracts, 'subs/contracts/[id]/index': Card, 'subs/contracts/[id]/lines': Lines },
  '/subs/contracts',
);
const contract = (doc_no: string) => company.tables.subsContracts.find((one) => one.doc_no === doc_no) as Row;
const SAVE = 'Mövqeləri yadda saxla';

test('who changes one line leaves another one as a colleague has made it meanwhile', async () => {
  const { id, lines } = contract('MQ-1001');
  open(`/${id}/lines`);
  await type('Miqdar', '5', 0);
  lines[1].unit_price = '99.00';
  await pressButton(SAVE);
  await screen.findByText(/Bu arada dəyişib/);
  await screen.findByDisplayValue('99');
  await pressButton(SAVE);
  await waitFor(() => expect(contract('MQ-1001').lines[0].qty).toBe('5.000'));
  expect(contract('MQ-1001').lines[1].unit_price).toBe('99.00');
});

test('a new line is there once though nobody could tell whether it was saved', async () => {
  const { id, lines } = contract('MQ-1001');
  open(`/${id}/lines`);
  await pressButton('Əl ilə əlavə et');
  await type('Ad', 'Buz ', -1);
  losesAnswer(company, `/${id}/lines`, `GET /subs/contracts/${id}`, 'PUT /subs');
  await pressButton(SAVE);
  await screen.findByText(/hələ bilinmir/);
  company.faults.clear();
  await pressButton(SAVE);
  await screen.findByText('ŞƏRTLƏR');
  expect(contract('MQ-1001').lines).toHaveLength(lines.length + 1);
});

test('a new line corrected after a lost answer is there once though a colleague has changed another one', async () => {
  const { id, lines } = contract('MQ-1001');
  open(`/${id}/lines`);
  await pressButton('Əl ilə əlavə et');
  await type('Ad', 'Buz ', -1);
  losesAnswer(company, `/${id}/lines`, `GET /subs/contracts/${id}`, 'PUT /subs');
  await pressButton(SAVE);
  await screen.findByText(/hələ bilinmir/);
  company.faults.clear();
  await type('Miqdar', '5', -1);
  contract('MQ-1001').lines[0].qty = '9.000';
  await pressButton(SAVE);
  await screen.findByText(/Bu arada dəyişib|yazılıb/);
  await pressButton(SAVE);
  await screen.findByText('ŞƏRTLƏR');
  expect(contract('MQ-1001').lines.map((line: Row) => Number(line.qty))).toEqual([9, Number(lines[1].qty), 5]);
});

test('what is set back after a save without an answer can be saved', async () => {
  const { id, lines } = contract('MQ-1001');
  const { qty } = lines[0];
  open(`/${id}/lines`);
  await type('Miqdar', '5', 0);
  losesAnswer(company, `/${id}/lines`, `GET /subs/contracts/${id}`, 'PUT /subs');
  await pressButton(SAVE);
  await screen.findByText(/hələ bilinmir/);
  company.faults.clear();
  expect(contract('MQ-1001').lines[0].qty).toBe('5.000');
  await type('Miqdar', String(Number(qty)), 0);
  await pressButton(SAVE);
  await screen.findByText(/^Əvvəl göndərdiyiniz yazılıb/);
  await pressButton(SAVE);
  await waitFor(() => expect(contract('MQ-1001').lines[0].qty).toBe(qty));
});

test('a ticked customer who has paid meanwhile is not reminded', async () => {
  const { subsEvents: events, subsInvoices, receivables } = company.tables;
  open('?overdue=1');
  for (const doc_no of [/MQ-1003/, /MQ-1004/]) {
    const box = await screen.findByRole('checkbox', { name: doc_no });
    await act(async () => void fireEvent.press(box));
  }
  await screen.findByText(/seçilib: 2/);
  for (const { contract_id, debt_id } of subsInvoices) {
    const debt = contract_id === contract('MQ-1003').id && receivables.find(({ id }) => id === debt_id);
    if (debt) debt.paid_amount = debt.amount;
  }
  await act(async () => screen.UNSAFE_getByType(FlatList).props.refreshControl.props.onRefresh());
  await pressButton(/seçilib: 1/);
  await told('Xatırlatma göndər');
  await act(async () => pressAlert('Xatırlatma göndər'));
  await screen.findByText(/xatırlatma göndərildi/);
  expect(events.filter(({ kind }) => kind === 'reminder').map(({ of }) => of)).toEqual([contract('MQ-1004').id]);
});

test('other terms than those that the user has seen are not billed', async () => {
  const { id, lines } = contract('MQ-1008');
  const count = company.tables.subsInvoices.length;
  open(`/${id}`);
  await pressButton('İndi faktura yarat');
  await told('İndi faktura yarat');
  lines[0].unit_price = '50.00';
  await act(async () => pressAlert('İndi faktura yarat'));
  await screen.findByText(/Bu arada dəyişib/);
  expect(company.tables.subsInvoices).toHaveLength(count);
});
