import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { appOf, press, pressButton, startAs, type } from 'demo/user';
import { Text } from 'react-native';
import ServiceReception from '@/app/(app)/avto/service/reception';
import { initI18n } from '@/i18n/i18n';
import { newPhone } from '@/platform/twins/phone';
import { DamageDiagram } from '../service/damageDiagram';
import { useReception } from './draft';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  newPhone();
  useReception.setState({ draft: null });
  company = await startAs('car-adviser');
});
const open = appOf(
  { 'avto/service/reception': ServiceReception, 'avto/service/order/[id]': () => <Text>the order</Text> },
  '/avto/service',
);
const sentBy = ({ method, headers }: Request) => ({ method, headers });
/** The same car and booking, without what was left in the car. */
const colleagues = (body: string) => JSON.stringify({ ...JSON.parse(body), items_left: null });
const search = async (text: string) => {
  await type('Qeydiyyat nişanı və ya VIN', text);
  await act(async () => jest.advanceTimersByTime(400));
};

test('what was entered is still there after a look at the plan, until the order is made', async () => {
  const count = company.tables.workOrders.length;
  const view = open('/reception');
  await search('10-AB-417');
  await pressButton(/^Tufan T7 Cross 2021/);
  const frame = screen.UNSAFE_getByType(DamageDiagram).findAll(({ props }) => props.onLayout)[0];
  await act(async () => frame.props.onLayout({ nativeEvent: { layout: { width: 300 } } }));
  const drawing = (await screen.findAllByLabelText('Kuzovun vəziyyəti'))[0];
  const at = { nativeEvent: { pageX: 9, pageY: 9, locationX: 130, locationY: 100 } };
  await act(async () => {
    fireEvent(drawing, 'responderGrant', at);
    fireEvent(drawing, 'responderRelease', at);
  });
  await type('Zədə 1', 'Cızıq');
  view.unmount();

  open('/reception?booking=b1&plate=99-BB-303'); // from the plan
  await screen.findByText(/^Tamamlanmamış qəbul var: Tufan/);
  await press('Davam et');
  expect(await screen.findByDisplayValue('Cızıq')).toBeTruthy();
  company.faults.next({ kind: 'drop', match: 'POST /avto/service' });
  await pressButton('Naryad yarat');
  await screen.findByText('the order');
  expect(company.tables.workOrders).toHaveLength(count + 1);
  expect(company.tables.workOrders[0].reception.damages).toEqual([{ n: 1, x: 50, y: 21.2, note: 'Cızıq' }]);
  expect(useReception.getState().draft).toBeNull();
});

test("a colleague's reception of the same booking is not taken for one's own", async () => {
  const { tables } = company;
  const booking = { ...tables.avtoBookings[2], plate: '10-AB-417' };
  open(`/reception?booking=${booking.id}&plate=10-AB-417&note=Yağ`);
  await act(async () => jest.advanceTimersByTime(400));
  await pressButton(/^Tufan T7 Cross 2021/);
  await type('Avtoda qalan əşyalar', 'Noutbuk');
  const { fetch } = company;
  company.fetch = async (request) => {
    const isMine = request.method === 'POST' && request.url.endsWith('/avto/service/orders');
    if (isMine) {
      company.fetch = fetch;
      await fetch(new Request(request.url, { ...sentBy(request), body: colleagues(await request.clone().text()) }));
    }
    return fetch(request);
  };
  await pressButton('Naryad yarat');
  await screen.findByText('Bu yazılış üzrə avtomobil artıq qəbul edilib.');
  expect(screen.getByDisplayValue('Noutbuk')).toBeTruthy();
  expect(tables.workOrders[0].reception.items_left).toBeNull();
});

test('a search that failed is no unknown car', async () => {
  open('/reception');
  company.faults.next({ kind: 'status', match: 'GET /avto/service/lookup' });
  await search('ZZ-000');
  await pressButton('Yenidən cəhd et');
  await act(async () => jest.advanceTimersByTime(400));
  await screen.findByText(/^Bu avtomobil hələ qeydə alınmayıb/);
  await waitFor(() => expect(screen.getByLabelText('VIN').props.value).toBe('ZZ-000'));
});
