import { initI18n } from '@/i18n/i18n';
import { phone } from '@/platform/twins/phone';
import { isBadChance, isBadSort, NEW_ROW, rowBody } from './lists';
import type { PricePlan, SalesSteps } from './meta';
import { pickLogo } from './offer/logo';
import { isBadDays, isBadPercent } from './offer/settingsForm';
import { planPrice, planRule } from './plans';
import { funnelBars, shareOf } from './report/figures';
import { mappingOf, numbersOf, statusesToMap, stepsFor } from './salesSteps';

beforeAll(() => initI18n());

test.each<[Partial<PricePlan>, rule: string, short: string]>([
  [{ price: '850', cycle: 'once' }, '850,00 ₼', '850,00 ₼'],
  [{ price: 0 }, '0,00 ₼ / ay', '0,00 ₼'],
  [
    ...([{ price: 30, per_user_price: 8, included_users: 3 }] as const),
    ...(['30,00 ₼ / ay, istifadəçi daxildir: 3; hər əlavə istifadəçi 8,00 ₼'] as const),
    '30,00 ₼ + 8,00 ₼ / istifadəçi (daxildir: 3)',
  ],
  [
    ...([{ price: 40, per_user_price: 10 }, '40,00 ₼ + hər istifadəçi 10,00 ₼ / ay'] as const),
    '40,00 ₼ + 10,00 ₼ / istifadəçi',
  ],
  [{ price: '0', per_user_price: '0' }, 'hər istifadəçi 0,00 ₼ / ay', '+ 0,00 ₼ / istifadəçi'],
])('a plan of %j costs "%s"', (plan, rule, short) => {
  const whole = { cycle: 'month', per_user_price: null, included_users: null, ...plan } as PricePlan;
  expect([planRule(whole), planPrice(whole)]).toEqual([rule, short]);
});

test.each<[isBad: (text: string) => boolean, good: string[], bad: string[]]>([
  [isBadDays, ['1', '9999'], ['', '0', '10000', '1.5']],
  [isBadPercent, ['18,5', '100', '0'], ['', '100.5', '1.234', '-1']],
  [isBadSort, ['', '-5', ' 10 '], ['1.5', '+5', '1 0']],
  [isBadChance, ['0', '100', '007'], ['', '101', '5.5']],
])('%p takes %j and not %j', (isBad, good, bad) => {
  expect([...good, ...bad].filter(isBad)).toEqual(bad);
});

test('a row is sent with what its list knows; only an open status asks for something', () => {
  const typed = { ...NEW_ROW, name: ' Yeni ', action: 'offer', color: '#2563eb', probability: '007' } as const;
  const row = { name: 'Yeni', sort: null, is_active: true };
  expect(rowBody('statuses', typed)).toEqual({ ...row, kind: 'open', color: '#2563eb', action: 'offer' });
  expect(rowBody('statuses', { ...typed, kind: 'won' })).toMatchObject({ action: 'none' });
  expect(rowBody('deal-stages', typed)).toEqual({ ...row, kind: 'open', color: '#2563eb', probability: 7 });
  expect(rowBody('sources', { ...typed, sort: '0' })).toEqual({ ...row, sort: 0 });
});

test('each status that matters goes to a step, by choice or as proposed', () => {
  const step = (code: string, kind: string) => ({ code, kind, name: code, color: null, action: 'none' });
  const status = (id: string, more: object) => ({ id, name: id, kind: 'open', is_active: true, leads: 0, ...more });
  const there = {
    steps: [step('a', 'open'), step('b', 'open'), step('won', 'won'), step('c', 'open')],
    current: [
      status('kept', { kept: true, leads: 4 }),
      status('unused', { is_active: false }),
      status('old', { is_active: false, leads: 2, suggest: 'b' }),
      status('won', { kind: 'won', suggest: null }),
    ],
  } as SalesSteps;
  expect(numbersOf(there)).toEqual(['1', '2', '', '3']);
  expect(mappingOf(there, {})).toEqual({ old: 'b', won: null });
  expect(mappingOf(there, { old: 'c' })).toEqual({ old: 'c', won: null });
  expect(statusesToMap(there).map((one) => stepsFor(one, there).length)).toEqual([4, 1]);
});

test('shares are rounded once, and halves go up', () => {
  expect([shareOf(57, 200), shareOf(1, 3), shareOf(5, 0)]).toEqual([29, 33, 0]);
  const row = { status_id: 's', name: null, kind: 'won', color: '#dc2626', count: 0 } as const;
  expect(funnelBars([row])).toMatchObject([{ share: 0, color: '#1F9D55' }]);
});

const MOST = 400_000;
test.each<[name: string, mimeType: string, size: number, begins: string]>([
  ['logo.PNG', '', 10, 'data:image/png;base64,'],
  ['logo', 'image/webp', MOST, 'data:image/webp;base64,'],
  ['logo.svg', 'application/octet-stream', MOST + 1, 'Şəkil çox böyükdür'],
  ['logo.pdf', '', 10, 'Şəkil oxunmadı'],
  ['logo.jpg', 'image/jpeg', 0, 'Şəkil oxunmadı'],
])(
  'a logo "%s" (%s) of %i bytes, whose size the phone does not tell, gives %s',
  async (name, mimeType, size, begins) => {
    phone.files['file:///logo'] = new Uint8Array(size);
    phone.picked = { uri: 'file:///logo', name, mimeType };
    const result = await pickLogo().catch((e) => e.message);
    expect(result.slice(0, begins.length)).toBe(begins);
  },
);
