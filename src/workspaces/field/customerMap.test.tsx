import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { signInAs, startCompany } from 'demo/testing';
import { pressButton } from 'demo/user';
import { renderRouter } from 'expo-router/testing-library';
import FieldMap from '@/app/(app)/field/map';
import { initI18n } from '@/i18n/i18n';
import { newPhone, phone } from '@/platform/twins/phone';
import { apiFilters } from '@/ui/periodFilter';
import { fetchDrill } from '@/workspaces/manager/dashboard';
import { fetchCustomerMap, type MapPin, pinsToDraw } from './customerMap';

beforeAll(() => initI18n());

let company: Company;
let asked: string[];
beforeEach(async () => {
  newPhone();
  company = startCompany();
  await signInAs(company, 'agent');
  const answer = globalThis.fetch;
  asked = [];
  globalThis.fetch = (input, init) => {
    asked.push(decodeURIComponent(String(input)).replace('http://company.test/api', ''));
    return answer(input, init);
  };
});

test('what is asked for stands in the address in its order, and nothing else', async () => {
  const filter = apiFilters({ from: '2026-05-01', to: '2026-05-31', expeditor_id: 'e' });
  await fetchCustomerMap({ districts: [] });
  await fetchCustomerMap({ districts: ['Xətai', 'Nizami', 'Səbail'], store_id: 's' });
  await fetchDrill('profit', filter, { offset: 0, groupBy: 'month' }).catch(() => {});
  await fetchDrill('sales', filter, { offset: 50 }).catch(() => {});
  expect(asked).toEqual([
    '/customers/map?',
    '/customers/map?district=Xətai&district=Nizami&district=Səbail&store_id=s',
    '/dashboard/manager/profit?from=2026-05-01&to=2026-05-31&expeditor_id=e&offset=0&limit=50&group_by=month',
    '/dashboard/manager/sales?from=2026-05-01&to=2026-05-31&expeditor_id=e&offset=50&limit=50',
  ]);
});

describe('of many pins', () => {
  const pin = (customer_id: string, lat: number, lng: number, matches = true) =>
    ({ customer_id, lat, lng, matches }) as MapPin;
  const region = (latitudeDelta: number) => ({
    latitude: 40.4,
    longitude: 49.8,
    latitudeDelta,
    longitudeDelta: latitudeDelta,
  });
  const drawn = (pins: MapPin[], span: number) => pinsToDraw(pins, region(span)).map((one) => one.customer_id);
  const few = [pin('grey', 40.4001, 49.8001, false), pin('blue', 40.4002, 49.8002), pin('edge', 40.54, 49.8)];

  test('those far from the view are not drawn', () => {
    expect(drawn([...few, pin('far', 40.9, 49.8)], 0.25)).toEqual(['grey', 'blue', 'edge']);
  });

  test('a whole city of them stays few enough to draw, and a matching one hides the others', () => {
    const many = Array.from({ length: 20_000 }, (_, i) => pin(`${i}`, 40.3 + (i % 141) / 700, 49.7 + i / 1e5, false));
    const all = drawn([...many, ...few], 0.25);
    expect(all.length).toBeLessThan(800);
    expect(all).toContain('blue');
    expect(all).not.toContain('grey');
  });
});

describe('the map of an agent', () => {
  let own: Row[];
  const choose = async (customer: Row) => {
    await pressButton(/^Müştərinin adı/);
    fireEvent.changeText(await screen.findByPlaceholderText('Hamısı'), customer.doc_no);
    const found = await screen.findByText(customer.doc_no); // the number stands only in the list
    await act(async () => void fireEvent.press(found));
  };
  beforeEach(async () => {
    const { id } = company.people.find((person) => person.key === 'agent')!;
    own = company.tables.customers.filter((row) => row.expeditor_id === id && row.status !== 'archived');
    renderRouter({ 'field/map': FieldMap }, { initialUrl: '/field/map' });
    await screen.findByText(/uyğundur/);
  });

  test('goes to a chosen customer and tells of him; one without a place is offered one', async () => {
    const placed = own.find((row) => row.latitude)!;
    await choose(placed);
    await waitFor(() => expect(phone.mapShows).toMatchObject([{ latitude: Number(placed.latitude) }]));
    await screen.findByText('Son ziyarət');

    await choose(own.find((row) => !row.latitude)!);
    await screen.findByText('Seçilmiş müştərinin yeri qeyd olunmayıb');
    expect(screen.queryByText('Son ziyarət')).toBeNull();
    await pressButton('Seçimi sil');
    expect(screen.queryByText('Seçilmiş müştərinin yeri qeyd olunmayıb')).toBeNull();
  });

  test('drops a chosen customer who lies outside the districts', async () => {
    const placed = own.find((row) => row.latitude)!;
    await choose(placed);
    await pressButton('Filtrlər');
    await pressButton(own.find((row) => row.district !== placed.district)!.district);
    await pressButton('Göstər');
    await waitFor(() => expect(asked.at(-1)).toMatch(/^\/customers\/map\?district=[^&]+$/));
  });
});
