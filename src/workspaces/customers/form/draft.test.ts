import type { CustomerProfile } from '../records';
import { bodyOf, type CustomerDraft, draftOf, emptyCustomer, faultOf } from './draft';

const draft = (change: Partial<CustomerDraft> = {}) => ({ ...emptyCustomer, name: ' Bahar ', ...change });

test.each([
  ['', null],
  ['0', 0],
  ['1,5', 1.5],
  ['1.2.3', 0],
])('the credit limit "%s" is sent as %s', (credit_limit, sent) =>
  expect(bodyOf(draft({ credit_limit }), emptyCustomer, true).credit_limit).toBe(sent),
);

test.each([
  [draft({ name: '  ' }), 'mobile.customers_form.required_name'],
  [draft({ phone: ' ' }), 'mobile.customers_form.required_phone'],
  [draft({ birthday: '31.02.1990' }), 'mobile.cust2.err_birthday'],
  [draft({ birthday: '1.2.1990' }), null],
  [draft(), null],
])('what keeps a form from being saved: %#', (form, fault) => expect(faultOf(form)).toBe(fault));

test('a birthday is sent as a day, and blank texts as nothing', () => {
  expect(bodyOf(draft({ birthday: '1.2.1990', email: ' ', notes: ' x ' }), emptyCustomer, true)).toMatchObject({
    name: 'Bahar',
    phone: '+994',
    birthday_date: '1990-02-01',
    email: null,
    notes: 'x',
  });
});

test('price list and agent are sent only when they were changed, the agent only by those who may assign', () => {
  const loaded = draft({ price_list_id: 'p1', expeditor_id: 'a1' });
  const keys = (change: Partial<CustomerDraft>, mayAssign = true) =>
    Object.keys(bodyOf({ ...loaded, ...change }, loaded, mayAssign)).filter((key) =>
      ['price_list_id', 'expeditor_id'].includes(key),
    );
  expect(keys({})).toEqual([]);
  expect(keys({ price_list_id: null, expeditor_id: null })).toEqual(['price_list_id', 'expeditor_id']);
  expect(keys({ expeditor_id: 'a2' }, false)).toEqual([]);
});

test('what the form does not show goes back as it came', () => {
  const profile = { status: 'archived', currency_code: 'USD', works_with_deposit: true, credit_limit: '500.00' };
  const loaded = draftOf({ name: 'Bahar', phone: '+994501234567', ...profile } as CustomerProfile);
  expect(bodyOf(loaded, loaded, true)).toMatchObject({ ...profile, credit_limit: 500 });
});
