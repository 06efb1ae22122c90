/*
 * Checks the customer and store picker from its pure helpers up to the rendered fields and sheet.
 * The helper tests work on literal rows, while those under `describe` start a new demo company and
 * sign in before each test, because their lookups are answered from its tables. Names to look for
 * are mostly read from those tables rather than written out. Labels are matched in Azerbaijani, so
 * the texts are loaded before anything else.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { signInAs, startCompany } from 'demo/testing';
import { type ReactElement, useState } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { initI18n } from '@/i18n/i18n';
import { CustomerStorePicker, EMPTY_SELECTION, ofStore, withCustomer } from './customerStorePicker';
import { type LookupScope, lookupCustomers } from './lookup';
import { LookupSheet, splitAtMatch } from './lookupSheet';

beforeAll(() => initI18n());

// The parts are the text before, in and after the first match. Case and accents do not count
// ('seki' finds 'Şəki', 'I' finds 'ı'), the query is trimmed, and the parts keep the spelling of
// the text. No match or a blank query leaves the whole text in the first part.
test.each([
  ['Şəki bazarı', 'seki', ['', 'Şəki', ' bazarı']],
  ['Qızılgül', 'I', ['Q', 'ı', 'zılgül']],
  ['«GÜNƏŞ» Market', ' gunes ', ['«', 'GÜNƏŞ', '» Market']],
  ['İçərişəhər', 'işəhər', ['İçər', 'işəhər', '']],
  ['Bərəkət', 'x', ['Bərəkət', '', '']],
  ['Bərəkət', ' ', ['Bərəkət', '', '']],
])('of "%s" the query "%s" marks its match', (text, q, parts) => expect(splitAtMatch(text, q)).toEqual(parts));

test('a customer keeps the chosen store only when it is his, and a store brings its customer along', () => {
  // The store is chosen before any customer, so it is the list of stores in the row that decides
  // whether it stays.
  const before = { customer: null, store: { id: 's1', name: 'Mərkəz' } };
  const row = { customer_id: 'c1', customer_no: null, name: 'Ulduz', shop_names: [], stores: [{ store_id: 's1' }] };
  const customer = { id: 'c1', no: null, name: 'Ulduz' };
  expect(withCustomer(before, row)).toEqual({ customer, store: before.store });
  // The same customer, but s2 is his only store, so the chosen s1 is dropped.
  expect(withCustomer(before, { ...row, stores: [{ store_id: 's2' }] })).toEqual({ customer, store: null });
  const store = { store_id: 's1', store_name: 'Mərkəz', customer_id: 'c1', customer_name: null };
  // With no customer name the number stands in for it, and with neither a dash does.
  expect(ofStore({ ...store, customer_no: 'M-7' }).customer).toEqual({ id: 'c1', no: 'M-7', name: 'M-7' });
  expect(ofStore({ ...store, customer_no: null }).customer?.name).toBe('—');
});

describe('with the company', () => {
  let company: ReturnType<typeof startCompany>;
  beforeEach(async () => {
    company = startCompany();
    await signInAs(company, 'owner');
  });

  const none = { top: 0, right: 0, bottom: 0, left: 0 };
  // The provider draws its children only once it knows the insets, and no native side measures
  // them in a test.
  const metrics = { frame: { x: 0, y: 0, width: 360, height: 740 }, insets: none };
  const show = (content: ReactElement) =>
    render(<SafeAreaProvider initialMetrics={metrics}>{content}</SafeAreaProvider>);
  // The picker keeps no selection of its own, so this holder feeds each change back; otherwise a
  // pick would never show in the fields.
  function Fields() {
    const [value, setValue] = useState(EMPTY_SELECTION);
    return <CustomerStorePicker value={value} onChange={setValue} />;
  }
  const press = async (name: string) => fireEvent.press(await screen.findByText(name));
  // Matched by pattern because the label grows from 'Mağaza' to 'Mağaza: ' plus the name once
  // something is chosen.
  const field = (name: RegExp) => screen.getByLabelText(name);

  test('a customer without a name goes by the phone number', async () => {
    const nameless = company.tables.customers.find((row) => row.name === null)!;
    const [found] = await lookupCustomers(nameless.doc_no, 'number');
    expect(found).toMatchObject({ customer_id: nameless.id, name: nameless.phone });
  });

  test('a store is found by typing; then only the stores of its customer are offered', async () => {
    const [first, second] = company.tables.stores; // both of one customer
    show(<Fields />);
    fireEvent.press(field(/^Mağaza/));
    // The third store belongs to another customer, so seeing it proves that the list is not
    // narrowed yet.
    await screen.findByText(company.tables.stores[2].name);
    fireEvent.changeText(screen.getByPlaceholderText('Hamısı'), 'anbar');
    await press(second.name);
    expect(field(/^Mağaza/)).toHaveProp('accessibilityLabel', `Mağaza: ${second.name}`);
    expect(field(/^Müştəri adı/)).toHaveProp('accessibilityLabel', `Müştəri adı: ${first.name}`);

    fireEvent.press(field(/^Mağaza/));
    // The sheet opens again without the 'anbar' typed before.
    expect(screen.getByPlaceholderText('Hamısı')).toHaveDisplayValue('');
    // Waits for the row to go instead of looking once, as the narrowed answer arrives later; the
    // limit is above the library's usual second.
    await waitFor(() => expect(screen.queryByText(company.tables.stores[2].name)).toBeNull(), { timeout: 4000 });
    expect(screen.getAllByText(second.name)).toHaveLength(2); // in its field and in the list
    // The row for all stores clears the store and leaves the customer, as the two labels below
    // confirm.
    await press('Hamısı');
    expect(field(/^Mağaza/)).toHaveProp('accessibilityLabel', 'Mağaza');
    expect(field(/^Müştəri adı/)).toHaveProp('accessibilityLabel', `Müştəri adı: ${first.name}`);
  });

  test('another scope asks again, and a failure reads as no match', async () => {
    // Takes the state setter out of the component, so that the test can change the scope of a
    // sheet that is already open.
    let narrow: (scope: LookupScope) => void = () => {};
    function Sheet() {
      const [scope, setScope] = useState<LookupScope>({ districts: ['Xəzər'] });
      narrow = setScope;
      return <LookupSheet kind="name" scope={scope} onClose={() => {}} onCustomer={() => {}} />;
    }
    const inDistrict = (name: string) =>
      company.tables.customers.find((row) => row.district === name && row.status !== 'archived')?.name;
    show(<Sheet />);
    await screen.findByText(inDistrict('Xəzər'));
    act(() => narrow({ districts: ['Yasamal'] }));
    await screen.findByText(inDistrict('Yasamal'));
    // Set before the scope changes, so that it is the lookup for the third district that fails.
    company.faults.next({ kind: 'status', match: '/customers/lookup', status: 500 });
    act(() => narrow({ districts: ['Nəsimi'] }));
    await screen.findByText('Uyğun nəticə yoxdur');
  });
});
