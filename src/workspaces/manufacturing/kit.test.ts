import { ApiError } from '@/core/api';
import { useServerStore } from '@/core/server';
import { useAuthStore } from '@/core/session';
import { initI18n } from '@/i18n/i18n';
import { deleteItem, getItem } from '@/platform/secureStore';
import { colors, TINT } from '@/ui/theme';
import { mfgErr } from './errors';
import { useFloorStore } from './floorStore';
import { pct, pctColor } from './kit';

beforeAll(() => initI18n());

const refusal = (status: number, detail: Record<string, unknown> | string) =>
  new ApiError(status, 'Server belə deyir', '', detail);
test.each([
  ['a code, whatever the status', refusal(403, { code: 'qc_pending', qty: 5 }), /5 əd gözləyir/],
  [
    'a code about one product',
    refusal(409, { code: 'insufficient_stock', product: 'Un', available: '2', need: '5' }),
    'Un: anbarda 2 var, 5 lazımdır.',
  ],
  ['the same about none', refusal(409, { code: 'insufficient_stock' }), 'Anbarda kifayət qədər qalıq yoxdur.'],
  ['a code of the shop floor', refusal(422, { code: 'reason_not_found' }), 'Dayanma səbəbi tapılmadı.'],
  ['a missing right', refusal(403, 'forbidden'), 'Bu əməliyyat üçün icazəniz yoxdur.'],
  ['anything else', refusal(409, { code: 'never_heard_of' }), 'Server belə deyir'],
])('the text of %s', (_, failure, text) => expect(mfgErr(failure)).toMatch(text));

test('a failed save is not called a failed load', () => {
  const lost = new TypeError('no answer');
  expect(mfgErr(lost, 'save')).not.toBe(mfgErr(lost));
});

test.each([
  [null, {}, colors.border],
  [130, { load: true }, colors.danger],
  [86, { load: true }, TINT.orange.fg],
  [85, { load: true }, TINT.green.fg],
  [130, { target: 90 }, TINT.green.fg],
  [75, { target: 90 }, TINT.orange.fg],
  ['70', { target: '90' }, colors.danger],
  [10, {}, TINT.green.fg],
])('the colour of %s percent with %j', (value, goal, color) => expect(pctColor(value, goal)).toBe(color));

test('percentages have one decimal', () =>
  expect([0, '12.345', '', null].map(pct)).toEqual(['0.0%', '12.3%', '—', '—']));

test('a terminal keeps its work centre, and forgets its operator with the user', async () => {
  useServerStore.setState({ baseUrl: 'https://server.test' });
  const signIn = (sub: string) => useAuthStore.setState({ claims: { sub, tid: 't', role: 'office' } });
  signIn('kiosk');
  const floor = () => useFloorStore.getState();
  await floor().setWc('press');
  expect(await getItem('tarquen_mfg_wc')).toBe('press');
  floor().setOperator({ user_id: '1', name: 'Əli' });
  signIn('kiosk'); // a renewed token
  expect(floor().operator?.name).toBe('Əli');
  signIn('manager');
  expect(floor()).toMatchObject({ operator: null, wcId: 'press' });

  useFloorStore.setState({ wcId: null, loaded: false });
  await floor().load();
  expect(floor().wcId).toBe('press');
  for (const none of [0, -3, null]) {
    floor().setIdleMin(none);
    expect(floor().idleMin).toBe(5);
  }
  await deleteItem('tarquen_mfg_wc');
});
