import { screen, waitFor } from '@testing-library/react-native';
import { appOf, press, pressButton, startAs, type } from 'demo/user';
import ManufacturingLayout from '@/app/(app)/manufacturing/_layout';
import TraceScreen from '@/app/(app)/manufacturing/trace';
import { initI18n } from '@/i18n/i18n';
import { phone } from '@/platform/twins/phone';

beforeAll(() => initI18n());

const open = appOf(
  { 'manufacturing/_layout': ManufacturingLayout, 'manufacturing/trace': TraceScreen },
  '/manufacturing',
);
const isOff = (name: string) => screen.getByRole('button', { name }).props.accessibilityState?.disabled === true;

test('a lot that has to come back names whom to call, and what is left of it is blocked once', async () => {
  const { tables, faults } = await startAs('production-head');
  const [customer] = tables.customers;
  open('/trace?lot=%20P-242%20');
  expect(await screen.findByDisplayValue('P-242')).toBeTruthy();
  await pressButton('Zəng ediləcək müştərilər');
  expect(await screen.findByText('Zəng ediləcək müştəri sayı: 3')).toBeTruthy();
  await press(customer.name);
  expect(phone.links.at(-1)).toBe(`tel:${customer.phone.replace(/[^\d+]/g, '')}`);
  faults.next({ kind: 'dead', match: 'POST /manufacturing/trace' });
  await pressButton('Qalığı blokla');
  phone.alerts.at(-1)?.buttons?.at(-1)?.onPress?.();
  expect(await screen.findByText('Yadda saxlanmadı')).toBeTruthy();
  await pressButton('Qalığı blokla');
  phone.alerts.at(-1)?.buttons?.at(-1)?.onPress?.();
  expect(await screen.findByText(/^Bloklanıb: \d/)).toBeTruthy();
  await waitFor(() => expect(isOff('Zəng ediləcək müştərilər')).toBe(false));
  expect(isOff('Qalığı blokla')).toBe(true);
});

test('from a finished lot one gets to its walnuts, and from there to every lot made of them', async () => {
  await startAs('production-reader');
  open('/trace?lot=P-242');
  await press('X-313');
  expect(await screen.findByText('Təchizatçıdan qəbul')).toBeTruthy();
  expect((await screen.findAllByRole('link', { name: 'P-241' })).length).toBeGreaterThan(0);
  expect(screen.queryByText('Partiyanın geri çağırılması')).toBeNull();
});

test('after a failure the same lot is looked for again', async () => {
  const { faults } = await startAs('production-head');
  faults.next({ kind: 'drop', match: 'GET /manufacturing/trace' });
  open('/trace?lot=Y-1');
  expect(await screen.findByRole('button', { name: 'Yenidən cəhd et' })).toBeTruthy();
  await pressButton('Axtar');
  expect(await screen.findByText('«Y-1» partiyası tapılmadı. Nömrəni yoxlayın.')).toBeTruthy();
  await type('Partiya nömrəsi', 'P-240');
  await pressButton('Axtar');
  expect(await screen.findByText('P-240')).toBeTruthy();
});
