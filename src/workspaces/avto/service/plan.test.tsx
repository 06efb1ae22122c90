import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { bayId } from 'demo/avto/workshopLists';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { appOf, press, pressButton, startAs, type } from 'demo/user';
import { Text } from 'react-native';
import ServiceBooking from '@/app/(app)/avto/service/booking';
import BookingSettings from '@/app/(app)/avto/service/booking-settings';
import ServicePlan from '@/app/(app)/avto/service/index';
import MovePlanItem from '@/app/(app)/avto/service/move';
import ServiceReminders from '@/app/(app)/avto/service/reminders';
import ServiceSettings from '@/app/(app)/avto/service/settings';
import { initI18n } from '@/i18n/i18n';
import { newPhone, phone } from '@/platform/twins/phone';
import { hourOf, today } from '@/ui/days';
import type { AvtoBay } from '../serviceLists';
import type { AvtoPlanItem } from '../servicePlan';
import type { AvtoSettings } from '../settings';
import { bookingDays, bookingForm, bookingOf, isBookable } from './bookingForm';
import { lanesOf, movedTo, placeOf } from './plan';
import { bookingRulesOf, NO_RULES, rulesOf } from './settingsForms';

beforeAll(() => initI18n());

describe('the plan of a day', () => {
  const bays = [{ id: 'a' }, { id: 'b' }] as AvtoBay[];
  const item = (id: string, bay_id: string | null, starts_at: string) => ({ id, bay_id, starts_at }) as AvtoPlanItem;
  const ids = (items: AvtoPlanItem[]) =>
    lanesOf({ bays, items }, '2026-03-02').map((lane) => [lane.bay?.id, ...lane.items.map(({ id }) => id)].join(' '));

  test('shows what stands on a switched-off bay among those without one', () => {
    const [nine, ten] = [hourOf('2026-03-02', 9), hourOf('2026-03-02', 10)];
    const items = [item('2', 'a', ten), item('1', 'a', nine), item('3', 'a', ten), item('4', 'off', ten)];
    expect(ids([...items, item('5', null, nine), item('6', 'b', hourOf('2026-03-03', 9))])).toEqual([
      'a 1 2 3',
      'b',
      ' 5 4',
    ]);
    expect(ids([])).toEqual(['a', 'b']);
  });

  const at = (hour: number, minutes: number) =>
    new Date(Date.parse(hourOf('2026-03-02', hour)) + minutes * 60_000).toISOString();
  test.each([
    [at(10, 30), at(11, 30), '10', 60],
    [at(7, 0), at(7, 15), '08', 30],
    [at(20, 0), undefined, '08', 30],
  ])('offers an item that starts at %s at the full hour, as long as before', (start, end, hour, minutes) => {
    const place = placeOf({ bay: '', start });
    expect(place).toEqual({ bay: null, day: '2026-03-02', hour });
    const { starts_at, ends_at } = movedTo({ ...place, hour: '14' }, { start, end });
    expect(starts_at).toBe(at(14, 0));
    expect(ends_at).toBe(at(14, minutes));
  });
  test('offers today for an item without a time', () => {
    expect(placeOf({ start: 'soon' })).toEqual({ bay: null, day: today(), hour: '08' });
  });
});

test('a booking needs an hour, and to know who or what comes', () => {
  const form = { ...bookingForm({ reminder: 'r', what: 'Yağ' }), hour: 18, length: 4 };
  expect([isBookable(form), isBookable({ ...form, plate: ' 10-AA-001 ' })]).toEqual([false, true]);
  expect(isBookable({ ...form, plate: '10-AA-001', hour: null })).toBe(false);
  expect(bookingOf(form, '2026-03-02', { reminder: 'r', vehicle: '' })).toMatchObject({
    ...{ starts_at: hourOf('2026-03-02', 18), ends_at: hourOf('2026-03-02', 22) },
    ...{ bay_id: null, vehicle_id: null, name: null, service_text: 'Yağ', source: 'reminder', reminder_id: 'r' },
  });
  expect(bookingDays('2026-02-27', '2026-02-28')[2]).toBe('2026-03-01');
  expect(bookingDays('27.02', '2026-02-28')[0]).toBe('2026-02-28');
});

test('what is sent of the rules', () => {
  const now = { customs_alert_days: 14, default_usd_rate: '1.7' } as AvtoSettings;
  const form = { ...NO_RULES, rate: '12,5', comeback: '7.6', inspection: ' Yağ \n\n İşıqlar' };
  expect(rulesOf(form, now)).toEqual({
    ...{ customs_alert_days: 14, aged_stock_days: undefined, default_usd_rate: '1.7' },
    ...{ default_labour_rate: '12.5', comeback_days: 8, inspection_template: ['Yağ', 'İşıqlar'] },
  });
});

test.each([
  ['0', '24', '50', '90', undefined],
  ['9', '9', '60', '14', 'avto.err_hours_invalid'],
  ['9', '25', '60', '14', 'mobile.avto2.err_booking_range'],
  ['9', '18', '10', '14', 'mobile.avto2.err_booking_range'],
  ['9', '18', '60', '0', 'mobile.avto2.err_booking_range'],
  ['', '18', '60', '14', 'mobile.avto2.err_booking_range'],
])('customers book from %s to %s, every %s minutes, %s days ahead: %s', (open, close, slot, days, wrong) => {
  const form = { enabled: true, open_hour: open, close_hour: close, slot_minutes: slot, days_ahead: days };
  const sent = bookingRulesOf(form);
  expect(typeof sent === 'string' ? sent : undefined).toBe(wrong);
});

describe('on the screen', () => {
  let company: Company;
  const start = async (person = 'car-adviser') => {
    newPhone();
    company = await startAs(person);
  };
  const open = appOf(
    {
      'avto/service/index': ServicePlan,
      'avto/service/move': MovePlanItem,
      'avto/service/booking': ServiceBooking,
      'avto/service/reminders': ServiceReminders,
      'avto/service/settings': ServiceSettings,
      'avto/service/booking-settings': BookingSettings,
      'avto/service/setup': () => <Text>the setup</Text>,
    },
    '/avto/service',
  );

  test('a booking moves to another bay, unless that is taken', async () => {
    await start();
    const booking: Row = company.tables.avtoBookings[0];
    open(`/move?type=booking&id=${booking.id}&bay=${bayId('lift1')}&start=${booking.starts_at}`);
    await press('Lift 2');
    company.faults.next({ kind: 'status', match: 'PATCH /avto/service', status: 409, code: 'bay_busy' });
    await pressButton('Yadda saxla');
    await screen.findByText('Post bu vaxt tutulub.');
    await pressButton('Yadda saxla');
    await waitFor(() => expect(booking.bay_id).toBe(bayId('lift2')));
  });

  test('the hour to which a colleague has moved a booking meanwhile stays when only the bay changes', async () => {
    await start();
    const booking: Row = company.tables.avtoBookings[0];
    const { starts_at } = booking;
    open(`/move?type=booking&id=${booking.id}&bay=${bayId('lift1')}&start=${starts_at}`);
    await press('Boya kamerası');
    const later = hourOf(today(), 18);
    Object.assign(booking, { starts_at: later, ends_at: hourOf(today(), 19) }); // a colleague
    await pressButton('Yadda saxla');
    await screen.findByText(/^Bu arada dəyişib/);
    expect(booking).toMatchObject({ starts_at: later, bay_id: bayId('lift1') });
    await pressButton('Yadda saxla');
    await waitFor(() => expect(booking).toMatchObject({ starts_at: later, bay_id: bayId('paint') }));
  });

  test('a customer who was not reached is still to be reminded', async () => {
    await start();
    const reminder: Row = company.tables.avtoReminders.find((one) => one.status === 'open')!;
    open('/reminders');
    phone.opensLinks = false;
    await pressButton('WhatsApp', 0);
    await waitFor(() => expect(phone.alerts).toHaveLength(1));
    expect(reminder.status).toBe('open');
    phone.opensLinks = true;
    await pressButton('WhatsApp', 0);
    await waitFor(() => expect(reminder).toMatchObject({ status: 'sent', sent_channel: 'whatsapp' }));
  });

  test('a car is booked from its reminder', async () => {
    await start();
    const { tables } = company;
    const count = tables.avtoBookings.length;
    open('/reminders');
    await pressButton('Servisə yaz', 0);
    await press('16:00');
    await press('Boya kamerası');
    company.faults.next({ kind: 'drop', match: 'POST /avto/service/bookings' });
    await pressButton('Servisə yaz');
    await waitFor(() => expect(tables.avtoBookings).toHaveLength(count + 1));
    expect(tables.avtoBookings.at(-1)).toMatchObject({ source: 'reminder', bay_id: bayId('paint') });
    await screen.findAllByText('Texniki baxış'); // the list again
    expect(tables.avtoBookings).toHaveLength(count + 1);
  });

  test('a car that a colleague has booked from the same reminder is not booked again', async () => {
    await start();
    const { tables } = company;
    open('/reminders');
    await pressButton('Servisə yaz', 0);
    await press('16:00');
    const count = tables.avtoBookings.length;
    for (const reminder of tables.avtoReminders) reminder.status = 'booked'; // a colleague
    await pressButton('Servisə yaz');
    await screen.findByText(/^Bu xatırlatma artıq bağlanıb/);
    expect(tables.avtoBookings).toHaveLength(count);
  });

  test('the rules of the workshop leave those of the sale as they are by now', async () => {
    await start('workshop-head');
    const [settings] = company.tables.avtoSettings;
    open('/settings');
    await type('Saatın ümumi tarifi, ₼', '45,5');
    settings.default_usd_rate = '1.8000'; // a colleague
    await pressButton('Yadda saxla');
    await screen.findByText('the setup');
    expect(settings).toMatchObject({ default_labour_rate: '45.5', default_usd_rate: '1.8000', comeback_days: 30 });
  });

  test('the link to the booking page goes with the switch', async () => {
    await start();
    open('/booking-settings');
    await screen.findByText(/xezer-servis$/);
    await type('Açılış saatı', '10');
    await pressButton('Yadda saxla');
    await screen.findByText('Saxlanıldı');
    expect(company.tables.bookingSettings[0].open_hour).toBe(10);
    fireEvent(screen.getByLabelText('Müştərilər özləri yazılır'), 'valueChange', false);
    await screen.findByText('Yadda saxla');
    expect(screen.queryByText(/xezer-servis$/)).toBeNull();
  });
});
