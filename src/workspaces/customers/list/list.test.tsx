import { act, fireEvent, screen, within } from '@testing-library/react-native';
import { signInAs, startCompany } from 'demo/testing';
import { press } from 'demo/user';
import { renderRouter } from 'expo-router/testing-library';
import CustomersList from '@/app/(app)/manage/customers/list';
import { initI18n } from '@/i18n/i18n';
import { newPhone, phone } from '@/platform/twins/phone';
import type { CustomerRow } from '../records';
import { filterOf, isFiltered, type ListFilter, noFilter, sentFilter } from './filter';
import { amountsOf } from './row';

beforeAll(() => initI18n());

const all: ListFilter = {
  status: 'all',
  debt: 'overdue',
  last_purchase: 'never',
  terms: 'cash',
  tier: 'gold',
  view: 'branches',
  expeditor: 'a',
  region: 'Xəzər',
  business: 'b',
  branch_type: 't',
  price_list: 'none',
};
const on = { branches: true, agents: true, hidden: () => false };

test.each([
  ['everything in view', on, all, { ...all, q: 'x' }],
  [
    'no branches, no agents',
    { ...on, branches: false, agents: false },
    all,
    { view: 'all', business: null, branch_type: null, expeditor: null },
  ],
  ['businesses', on, { ...all, view: 'businesses' as const }, { business: null, branch_type: null }],
  [
    'all filters hidden',
    { ...on, hidden: () => true },
    all,
    { debt: 'all', last_purchase: 'all', terms: 'all', region: null, price_list: null, expeditor: null, tier: 'gold' },
  ],
])('a filter that nobody sees narrows nothing: %s', (_, switches, filter, sent) =>
  expect(sentFilter(filter, 'x', switches)).toMatchObject(sent),
);

test('a link presets what it may and nothing else', () => {
  expect(filterOf({ view: 'branches', business: 'b', status: 'all' })).toEqual({
    ...noFilter,
    view: 'branches',
    business: 'b',
    status: 'all',
  });
  expect(isFiltered(filterOf({ view: 'odd', status: 'x' }))).toBe(false);
});

test('without branches the balance alone tells debt and advance', () => {
  const row = { id: '1', current_balance: '-12.50', debt_amount: '7.00', old_debt_amount: '3.00' } as CustomerRow;
  expect(amountsOf(row, false)).toEqual({ debt: 0, advance: 12.5, old: 0, late: false });
  expect(amountsOf(row, true)).toEqual({ debt: 7, advance: 0, old: 3, late: false });
});

describe('the list', () => {
  let company: ReturnType<typeof startCompany>;
  beforeEach(async () => {
    newPhone();
    company = startCompany();
    await signInAs(company, 'owner');
    for (const row of company.tables.customers) row.status = row.name?.includes('Ağ Şəhər') ? 'active' : 'archived';
    renderRouter({ index: CustomersList });
    await screen.findByText(/^\d+ müştəri$/);
  });
  const answer = (text: string) =>
    act(async () =>
      phone.alerts
        .pop()
        ?.buttons?.find((button) => button.text === text)
        ?.onPress?.(),
    );

  test('an agent goes to all who were picked, also to those a search has hidden; a failure keeps the choice', async () => {
    const [one, other] = company.tables.customers.filter((row) => row.status === 'active');
    await press('Seç');
    await press(one.name);
    fireEvent.changeText(screen.getByPlaceholderText('Ad, telefon və ya nömrə'), other.name);
    await screen.findByText('1 müştəri');
    await press(other.name);

    const give = async () => {
      fireEvent.press(within(screen.getByText('2 müştəri seçilib').parent!.parent!).getByText('Ekspeditor'));
      await press('Elşən Vəliyev');
      await answer('Təyin et');
    };
    company.faults.next({ kind: 'status', match: 'POST /customers/bulk-expeditor' });
    await give();
    expect(phone.alerts).toHaveLength(1);
    phone.alerts.pop();
    company.faults.next({ kind: 'drop', match: 'POST /customers/bulk-expeditor' });
    await give();
    expect(phone.alerts.pop()?.message).toMatch(/bu yazılmış ola bilər/);
    await give();
    expect([one.expeditor_name, other.expeditor_name]).toEqual(['Elşən Vəliyev', 'Elşən Vəliyev']);
    expect(screen.queryByText('2 müştəri seçilib')).toBeNull();
  });
});
