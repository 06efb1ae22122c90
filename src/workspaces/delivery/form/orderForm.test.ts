import type { OfficeOrder } from '../orders';
import {
  bodyOf,
  changesOf,
  type FormLine,
  faultOf,
  formOf,
  NEW_ORDER,
  type OrderForm,
  withCustomer,
  withDefaults,
} from './orderForm';

const line = (unit_price: string, qty = '1'): FormLine => ({
  key: '1',
  qty,
  unit_price,
  serial_no: '',
  product: { id: 'p', name: 'Çay', barcode: null, sale_price: '5', availability: 'anbar', anbar_qty: '9', topdan: [] },
});
const one = (id: string) => ({ id, no: null, name: id, phone: '050' });
const home = (address: string | null, lat: string | null) => ({
  name: 'A',
  phone: '050',
  customer_no: 'M-1',
  address,
  flat: '4',
  floor: null,
  entrance: null,
  lat,
  lng: lat && '49.867100',
});
const full: OrderForm = {
  ...NEW_ORDER,
  customer: one('a'),
  address: 'Nizami 1',
  lines: [line('5')],
  pin: { latitude: 40.4, longitude: 49.8 },
};

test.each<[string, OrderForm, string | null]>([
  ['neither customer nor address', { ...full, customer: null, address: ' ' }, 'pick_customer'],
  ['no goods', { ...full, lines: [] }, 'form_required'],
  ['a price that is no number', { ...full, lines: [line('12,,5')] }, 'bad_number'],
  ['a quantity of nothing', { ...full, lines: [line('5', '')] }, 'bad_number'],
  ['goods for nothing', { ...full, lines: [line('')], pin: null }, 'zero_price_warning'],
  ['no place', { ...full, pin: null }, 'no_geo_warning'],
  ['all there', full, null],
])('%s', (_, form, fault) => expect(faultOf(form, true, [])).toBe(fault));

test('a warning that was seen stops nothing', () => {
  const form = { ...full, lines: [line('0')], pin: null };
  expect(faultOf(form, true, ['zero_price_warning'])).toBe('no_geo_warning');
  expect(faultOf(form, true, ['zero_price_warning', 'no_geo_warning'])).toBeNull();
});

test("another customer's goods never go to the first one's door", () => {
  const first = withDefaults(withCustomer(NEW_ORDER, one('a')), 'a', home('Nizami 1', '40.409300'));
  expect(first).toMatchObject({ address: 'Nizami 1', flat: '4', pin: { latitude: 40.4093 } });
  const second = withCustomer(first, one('b'));
  expect(second).toMatchObject({ address: '', flat: '', pin: null });
  expect(withDefaults(second, 'a', home('Nizami 1', '40.409300'))).toBe(second); // the late answer for the first
  const typed = withCustomer({ ...first, address: 'Sülh 7' }, one('b'));
  expect(typed.address).toBe('Sülh 7');
  const asked = withCustomer(NEW_ORDER, one('a'));
  const meanwhile = withDefaults({ ...asked, address: 'Sülh 7' }, 'a', home('Nizami 1', '40.409300'), asked);
  expect(meanwhile).toMatchObject({ address: 'Sülh 7', flat: '4' });
});

test('an order whose customer is changed does not go to the old door', () => {
  const order = {
    customer_id: 'a',
    customer_name: 'A',
    customer_phone: '050',
    address: 'Nizami 1',
    flat: '4',
    lat: '40.409300',
    lng: '49.867100',
    lines: [],
  } as unknown as OfficeOrder;
  expect(withCustomer(formOf(order), one('b'))).toMatchObject({ address: '', flat: '', pin: null });
  expect(withCustomer({ ...formOf(order), address: 'Sülh 7' }, one('b')).address).toBe('Sülh 7');
});

test('what is sent', () => {
  const body = bodyOf({ ...full, delivery_fee: '5,5', lines: [line('2,50', '1,25')] });
  expect(body).toMatchObject({ delivery_fee: '5.5', lat: '40.400000', lines: [{ qty: '1.25', unit_price: '2.50' }] });
  expect(Object.keys(changesOf(full, false))).not.toEqual(
    expect.arrayContaining(['lines', 'payment_type', 'delivery_fee', 'courier_id']),
  );
});
