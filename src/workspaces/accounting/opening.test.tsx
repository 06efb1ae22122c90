import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { appOf, press, startAs, told } from 'demo/user';
import OpeningScreen from '@/app/(app)/manage/finance/opening';
import { initI18n } from '@/i18n/i18n';
import { changedRows, filterNodes, type OpeningMoneyRow } from './opening';

beforeAll(() => initI18n());

const open = appOf({ 'manage/finance/opening': OpeningScreen }, '/manage/finance/');
const node = (id: string, more: Partial<OpeningMoneyRow> = {}): OpeningMoneyRow => ({
  id,
  name: id,
  kind: 'drawer',
  currency_code: 'AZN',
  account_code: '1010',
  account_name: null,
  opening: '0.00',
  opening_date: null,
  active: true,
  ...more,
});

test('only another balance than the present one is a change', () => {
  const nodes = [
    node('a'),
    node('b', { opening: '1234.50' }),
    node('c'),
    node('d', { opening: '5.00' }),
    node('e', { opening: '7' }),
  ];
  expect(changedRows(nodes, { a: '1 234,50', b: '1234,5', c: '0', d: '0', e: '12,,5' })).toEqual([
    { cash_location_id: 'a', amount: '1234.50' },
    { cash_location_id: 'd', amount: '0.00' },
  ]);
});

test('an unused place shows while it has a balance, and the search knows the Azerbaijani i', () => {
  const nodes = [node('İdarə', { active: false }), node('Işıq', { active: false, opening: '1' }), node('Bank')];
  const names = (more: object, typed = {}) =>
    filterNodes(nodes, { text: '', kind: 'all', state: 'all', inactive: false, ...more }, typed).map(
      ({ name }) => name,
    );
  expect(names({})).toEqual(['Işıq', 'Bank']);
  expect(names({ inactive: true, text: 'idarə' })).toEqual(['İdarə']);
  expect(names({ text: 'idarə' }, { Bank: '1,2,3' })).toEqual(['Bank']); // what can't be read has to be found
});

test('a balance whose answer got lost is told as saved once, and an unreadable one is not sent as 0', async () => {
  const company = await startAs('owner');
  const [first] = company.tables.moneyNodes;
  open('opening');
  const field = await screen.findByLabelText(`Yeni qalıq: ${first.name}`);
  const type = (text: string) => act(async () => void fireEvent.changeText(field, text));
  const opening = () => company.books.money.opening(first.id);
  const before = opening();
  await type('12,,5');
  await press(/^Yadda saxla/);
  expect(opening()).toBe(before);
  await type('1234,50');
  company.faults.next({ kind: 'drop', match: 'PUT /finance/opening-balances/money' });
  await press(/^Yadda saxla/);
  await told('1 qalıq yazıldı');
  expect(opening()).toBe(1234.5);
  await waitFor(() => expect(field.props.value).toBe(''));
});
