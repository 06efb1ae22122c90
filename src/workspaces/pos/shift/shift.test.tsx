import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { signInAs, startCompany } from 'demo/testing';
import { press, told, type } from 'demo/user';
import { renderRouter } from 'expo-router/testing-library';
import CloseShiftScreen from '@/app/(app)/pos/close-shift';
import { getDb } from '@/core/db';
import { countUnsynced } from '@/core/outbox';
import { settleScope } from '@/core/scope';
import { drainOutbox } from '@/core/sync';
import { useSyncStore } from '@/core/syncStore';
import { initI18n } from '@/i18n/i18n';
import { phone } from '@/platform/twins/phone';
import { OpenShiftPanel } from '../openShift';
import { doOpenShift, useShiftStore } from '../shiftStore';
import { shiftToClose } from './current';

let company: Company;
beforeAll(() => initI18n());
beforeEach(async () => {
  company = startCompany();
  useSyncStore.getState().patch({ online: true });
  await signInAs(company, 'cashier');
  await settleScope();
  await (await getDb()).exec('DELETE FROM outbox');
  useShiftStore.getState().setShift(null);
});
const shop = () => company.tables.locations[1];

test('a shift opened offline is closed with what the server knows once it has been sent', async () => {
  company.faults.next({ kind: 'dead', match: '/shifts/open' });
  company.faults.next({ kind: 'dead', match: '/sync/upload' });
  await doOpenShift({ location_id: shop().id, opening_float: 100, opening_source: 'safe' });
  expect(await shiftToClose()).toMatchObject({ offline: true, sales_count: 0 });

  await waitFor(async () => {
    await drainOutbox();
    expect(await countUnsynced()).toBe(0);
  });
  const { id } = company.tables.shifts[0];
  company.tables.sales[0].shift_id = id;
  expect(useShiftStore.getState().shift).toMatchObject({ offline: true });
  expect(await shiftToClose()).toMatchObject({ id, sales_count: 1 });
});

describe('opening', () => {
  const float = () => screen.findByLabelText('Başlanğıc pul');
  const show = () => {
    company.tables.locations.splice(0, company.tables.locations.length, shop());
    renderRouter({ index: () => <OpenShiftPanel /> });
  };

  test('in the only shop begins with what the last shift left', async () => {
    show();
    expect(await float()).toHaveDisplayValue('0');
    await screen.findByText('Əvvəlki növbədən qalan');
    expect(await float()).toHaveDisplayValue('100');
    await act(async () => void fireEvent.press(screen.getByText('Növbəni aç')));
    await waitFor(() => expect(useShiftStore.getState().shift).toMatchObject({ opening_float: '100.00' }));
  });

  test('keeps an amount that was typed before that is known', async () => {
    company.faults.next({ kind: 'delay', ms: 50, match: '/shifts/carry-over' });
    show();
    fireEvent.changeText(await float(), '80');
    await screen.findByText('Çatışmayan 20,00 ₼ məxaric yazılsın');
    expect(await float()).toHaveDisplayValue('80');
  });

  test('does not change the amount under the cursor', async () => {
    company.faults.next({ kind: 'delay', ms: 50, match: '/shifts/carry-over' });
    show();
    fireEvent(await float(), 'focus');
    await screen.findByText('Əvvəlki növbədən qalan');
    expect(await float()).toHaveDisplayValue('0');
    fireEvent(await float(), 'blur');
    expect(await float()).toHaveDisplayValue('100');
  });

  test('takes no untouched 0 for the float while the figure is on its way', async () => {
    company.faults.next({ kind: 'delay', ms: 300, match: '/shifts/carry-over' });
    show();
    await float();
    await press('Növbəni aç');
    await screen.findByText(/əvvəlkindən 100,00 ₼ qalıb/);
    expect(await float()).toHaveDisplayValue('100');
    expect(useShiftStore.getState().shift).toBeNull();
  });

  test('books no difference to what was left before another shift', async () => {
    show();
    await screen.findByText('Əvvəlki növbədən qalan');
    const last = company.tables.shifts.find(
      (row) => row.location_id === company.tables.locations[0].id && row.status === 'closed',
    )!;
    last.closing_keep = '250.00';
    await press('Növbəni aç');
    await screen.findByText(/əvvəlkindən 250,00 ₼ qalıb/);
    expect(await float()).toHaveDisplayValue('250');
    expect(useShiftStore.getState().shift).toBeNull();
    await press('Növbəni aç');
    await waitFor(() => expect(useShiftStore.getState().shift).toMatchObject({ opening_float: '250.00' }));
  });

  test('tells of the shift that the same person has open elsewhere', async () => {
    const elsewhere = company.tables.locations[2];
    await doOpenShift({ location_id: elsewhere.id, opening_float: 7, opening_source: 'safe' });
    useShiftStore.getState().setShift(null);
    show();
    await screen.findByText('Əvvəlki növbədən qalan');
    await press('Növbəni aç');
    await told('Növbəniz artıq açıq idi');
    expect(phone.alerts.at(-1)?.message).toMatch(`${elsewhere.name}, başlanğıc pul 7,00 ₼`);
  });
});

test('a shift is closed with the difference that was shown', async () => {
  await doOpenShift({ location_id: shop().id, opening_float: 100, opening_source: 'safe' });
  renderRouter({ 'pos/index': () => null, 'pos/close-shift': CloseShiftScreen }, { initialUrl: '/pos/close-shift' });
  await type('Sayılan nağd pul', '100');
  await screen.findByText('Fərq');
  const [shift] = company.tables.shifts;
  shift.opening_float = '60.00'; // the books have less by now
  await press('Növbəni bağla');
  await screen.findByText(/^Bu arada dəyişib/);
  await screen.findByText(/40,00/);
  expect(shift.status).toBe('open');
  await press('Növbəni bağla');
  await waitFor(() => expect(shift).toMatchObject({ status: 'closed', variance: '40.00' }));
});

test('a shift that the same person has opened elsewhere meanwhile is not closed with the count of the last one', async () => {
  await doOpenShift({ location_id: shop().id, opening_float: 100, opening_source: 'safe' });
  renderRouter({ 'pos/index': () => null, 'pos/close-shift': CloseShiftScreen }, { initialUrl: '/pos/close-shift' });
  await type('Sayılan nağd pul', '100');
  await screen.findByText('Fərq');
  const [shift] = company.tables.shifts;
  const next: Row = { ...shift, id: 'next', opening_float: '20.00' };
  company.tables.shifts.unshift(next);
  shift.status = 'closed';
  await press('Növbəni bağla');
  await screen.findByText(/^Bu arada dəyişib/);
  expect(next.status).toBe('open');
});
