/*
 * Tests the customer code from plain functions up to a rendered field. The first tests need only
 * the loaded texts; the last group signs in to a new demo company before each test, because the
 * lookup and `CustomerSearch` get their rows from it.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { signInAs, startCompany } from 'demo/testing';
import { ApiError } from '@/core/api';
import { initI18n } from '@/i18n/i18n';
import { keepNumber } from '@/ui/numbers';
import { CustomerSearch } from './customerSearch';
import { customerListQs } from './customers';
import { custErr } from './errors';
import { lookupCustomers } from './lookup';

beforeAll(() => initI18n());

// The blank text and the two 'all' values drop out, an empty debt turns into 'all', and 'none' for
// the expeditor is a real filter that must survive.
test('a list asks only for what its filters say', () => {
  expect(customerListQs({ q: '  ', status: 'active', debt: '', tier: 'all', view: 'all', expeditor: 'none' })).toBe(
    'status=active&debt=all&last_purchase=all&terms=all&sort=name&expeditor=none',
  );
});

/**
 * 'Konflikt' is the message of the error itself, the last thing to fall back on when neither a
 * code nor the detail has a text.
 */
const refused = (detail: object) => new ApiError(409, 'Konflikt', JSON.stringify({ detail }), detail as never);

test('a refusal speaks with the texts of its codes', () => {
  const texts = ['mobile.customers.none', 'mobile.cust3.oa.err'];
  // The first has a text under one of the prefixes; the second has not and speaks with its own
  // message.
  const errors = [{ code: 'too_many' }, { code: 'odd', message: 'Sətir 3' }];
  const tooMany = custErr(refused({ code: 'too_many' }), ...texts);
  expect(tooMany).toContain('2000');
  expect(custErr(refused({ message: 'Yüklənmədi', errors }), ...texts)).toBe(`Yüklənmədi: ${tooMany}; Sətir 3`);
  expect(custErr(refused({ code: 'odd' }), ...texts)).toBe('Konflikt');
  expect(custErr(new TypeError('Şəbəkə yoxdur'))).toBe('Şəbəkə yoxdur');
});

// The first comma becomes the point and later ones vanish, as do spaces, the currency sign and the
// minus.
test.each([
  ['12,5', '12.5'],
  ['1 250,00 ₼', '1250.00'],
  ['1,2,3', '1.23'],
  ['-7', '7'],
])('the amount %s is kept as %s', (typed, kept) => expect(keepNumber(typed)).toBe(kept));

describe('with the company', () => {
  beforeEach(async () => {
    await signInAs(startCompany(), 'owner');
  });

  test('a search text is one value, whatever it holds, and the districts narrow it', async () => {
    // Unescaped, the ampersand would end the text and make `limit=1` a parameter of its own.
    expect(await lookupCustomers('bərəkət & limit=1')).toEqual([]);
    const [one] = await lookupCustomers(' Bərəkət ', 'any', { districts: ['Binəqədi', 'Xəzər'] });
    expect(one.name).toContain('Bərəkət');
  });

  test('the field finds a customer once the text stands still, and forgets the rows when it is emptied', async () => {
    const onPick = jest.fn();
    render(<CustomerSearch label="Müştəri" value={null} onPick={onPick} />);
    const box = screen.getByPlaceholderText('Müştəri seçin');
    fireEvent.changeText(box, 'Ulduz');
    expect((await screen.findAllByText(/Ulduz/)).length).toBeGreaterThan(2);
    // One letter is below the two that the field needs to ask, so the earlier rows must disappear.
    fireEvent.changeText(box, 'U');
    await waitFor(() => expect(screen.queryByText(/Ulduz/)).toBeNull());
    fireEvent.changeText(box, 'Ulduz');
    const rows = await screen.findAllByText(/Ulduz/);
    await act(async () => fireEvent.press(rows[0]));
    expect(onPick).toHaveBeenCalledWith({ id: expect.any(String), name: expect.stringContaining('Ulduz') });
  });
});
