import { act, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { press, startAs } from 'demo/user';
import { renderRouter } from 'expo-router/testing-library';
import Activity from '@/app/(app)/field/activity';
import MyPayments from '@/app/(app)/field/payments';
import { enqueueJob, markJobFailed, unsyncedJobs } from '@/core/outbox';
import { initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import type { ActivityItem } from './activity';
import { badgeOf, partOf, partText, passes, routeOf } from './activity/rules';

beforeAll(() => initI18n());

const item = (more: Partial<ActivityItem>): ActivityItem => ({
  kind: 'order',
  id: '1',
  at: '2026-12-23T08:00:00Z',
  status: 'delivered',
  amount: '10.00',
  ...more,
});

test.each<[Partial<ActivityItem>, string, string]>([
  [{ kind: 'payment', status: 'pending', edited: true }, 'Dəyişiklik təsdiq gözləyir', 'orange'],
  [{ kind: 'payment', status: 'cancelled', edited: true }, 'Düzəliş ilə əvəz olunub', 'red'],
  [{ kind: 'order', status: 'pending', edited: true }, 'Təsdiq gözləyir', 'orange'],
  [{ status: 'rejected', reason: 'Limit' }, 'Rədd edilib · Limit', 'red'],
  [{ status: 'delivered', reason: 'Limit' }, 'Çatdırılıb', 'green'],
  [{ status: 'frozen' as 'draft' }, 'frozen', 'grey'],
])('a row of %j says "%s"', (more, label, tone) => {
  expect(badgeOf(item(more))).toEqual({ label, tone });
});

test('a row opens its document, and one without any opens nothing', () => {
  expect(routeOf(item({ kind: 'payment', id: 'a/b' }))).toBe('/field/payment?id=a%2Fb&kind=payment');
  expect(routeOf(item({ kind: 'return' }))).toBeNull();
  expect(routeOf(item({ kind: 'return', customer_id: 'c' }))).toBe('/field/c');
});

test('orders to deliver hold those that were moved, and no payments', () => {
  const kept = [
    item({ status: 'to_deliver' }),
    item({ status: 'moved' }),
    item({ kind: 'payment', status: 'pending' }),
  ].map((one) => passes(one, 'to_deliver'));
  expect(kept).toEqual([true, true, false]);
});

test('a sale is paid in full up to half a qəpik; else its part is named', () => {
  const sale = (cash: string) => partText(item({ split: { cash } }), 'cash');
  expect(sale('9.996')).toBe('12:00 · Tam ödənilib');
  expect(sale('9.99')).toBe('12:00 · 10,00 ₼ satışdan bir hissə');
  expect(partOf(item({ kind: 'payment', status: 'pending' }), 'undelivered')).toBe(0);
});

describe('payments on this phone', () => {
  let company: Company;
  const queue = async (id: string, amount: string, refused?: string) => {
    const [customer] = company.tables.customers;
    const kept = { about: `Dükan ${id}` };
    await enqueueJob(id, 'field_payment', { customer_id: customer.id, amount, method: 'cash', client_ref: id, kept });
    if (refused) await markJobFailed(id, refused);
  };
  beforeEach(async () => {
    company = await startAs('agent');
  });

  test('show without a network too; a refused one goes again alone, or away after a question', async () => {
    await queue('waits', '11.00');
    await queue('wrong', '22.00', 'Bu ay bağlanıb');
    await queue('again', '33.00', 'Müştəri bloklanıb');
    phone.online = false;
    renderRouter({ 'field/activity': Activity }, { initialUrl: '/field/activity' });
    await screen.findByText(/göndərilməyən ödənişlər: 3/);
    screen.getByText(/^Dükan waits · /);

    await press('33,00 ₼');
    await press('Yenidən göndər');
    await waitFor(async () =>
      expect((await unsyncedJobs('field_payment')).map(({ id, status }) => [id, status])).toEqual([
        ['again', 'pending'],
        ['wrong', 'failed'],
        ['waits', 'pending'],
      ]),
    );

    await press('22,00 ₼');
    await press('Telefondan sil');
    await waitFor(() => expect(phone.alerts).toHaveLength(1));
    expect(await unsyncedJobs('field_payment')).toHaveLength(3);
    await act(async () => pressAlert('Telefondan sil'));
    await screen.findByText(/göndərilməyən ödənişlər: 2/);

    screen.unmount();
    renderRouter({ 'field/payments': MyPayments }, { initialUrl: '/field/payments' });
    await screen.findByText(/^Dükan waits · /);
    phone.online = true;
  });
});
