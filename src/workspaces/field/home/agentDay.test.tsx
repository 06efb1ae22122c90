import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { signInAs, startCompany } from 'demo/testing';
import { router } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import { FlatList } from 'react-native';
import FieldLayout from '@/app/(app)/field/_layout';
import FieldHome from '@/app/(app)/field/index';
import FieldOrders from '@/app/(app)/field/orders/index';
import { enqueueJob, markJobFailed, orderEditJob } from '@/core/outbox';
import { settleScope } from '@/core/scope';
import { drainOutbox } from '@/core/sync';
import { initI18n } from '@/i18n/i18n';
import { newPhone, pressAlert } from '@/platform/twins/phone';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  newPhone();
  company = startCompany();
  await signInAs(company, 'agent');
  await settleScope();
});
const routes = {
  'field/_layout': FieldLayout,
  'field/index': FieldHome,
  'field/orders/index': FieldOrders,
  'field/away': () => null,
};

test('the work that waits stays on the home through a gateway error, and goes with a refusal', async () => {
  renderRouter(routes, { initialUrl: '/field' });
  const due = /^Çatdırılacaq sifariş: /;
  await screen.findByText(due);
  const returnWith = async (status: number) => {
    const fault = { kind: 'status', status, match: 'GET /sales-orders' } as const;
    company.faults.next(fault);
    await act(async () => router.navigate('/field/away' as never));
    await act(async () => router.back());
  };
  await returnWith(502);
  await act(() => jest.advanceTimersByTimeAsync(300));
  screen.getByText(due);
  await returnWith(403);
  await waitFor(() => expect(screen.queryByText(due)).toBeNull());
});

test('no order is left out of the list after a draft was deleted', async () => {
  const orders = company.tables.salesOrders;
  const [draft] = orders.filter((one) => one.source === 'expeditor' && one.status === 'draft');
  for (let n = 0; n < 60; n++) orders.push({ ...draft, id: `more-${n}`, doc_no: `NO-${n}`, status: 'completed' });
  renderRouter(routes, { initialUrl: '/field/orders' });
  await enqueueJob('edit', 'order_edit', { order_id: draft.id });
  const remove = await screen.findByLabelText(`Sil: ${draft.doc_no}`);
  await act(async () => void fireEvent.press(remove));
  await act(async () => pressAlert('Bəli, sil'));
  await waitFor(() => expect(screen.queryByText(draft.doc_no)).toBeNull());
  expect(await orderEditJob(draft.id)).toBeNull(); // its change would be refused for ever
  const seen = () => screen.UNSAFE_getByType(FlatList).props;
  await act(async () => seen().onEndReached());
  await waitFor(() => expect(seen().data.filter(({ id }: { id: string }) => id.startsWith('more-'))).toHaveLength(60));
});

test('a change of an order that the server has refused is told on the home, and leads to the order', async () => {
  await enqueueJob('older', 'order_edit', { order_id: 'o1' });
  await markJobFailed('older', 'Sifariş ləğv edilib.'); // as the app stored it before it kept the code
  const mine = ({ source, status }: Row) => source === 'expeditor' && status === 'completed';
  const order_id = company.tables.salesOrders.find(mine)?.id;
  await enqueueJob('change', 'order_edit', { order_id, kept: { about: 'SF-7 · Bakkal' } });
  await drainOutbox();
  renderRouter({ ...routes, 'field/orders/[id]': () => null }, { initialUrl: '/field' });
  await screen.findByText('SF-7 · Bakkal');
  screen.getByText('Dəyişiklik qəbul edilmədi: Bu sifariş artıq təsdiqlənib.');
  screen.getByText('Dəyişiklik qəbul edilmədi: Sifariş ləğv edilib.');
  await act(async () => void fireEvent.press(screen.getAllByText('Sifarişi aç')[0]));
  await waitFor(() =>
    expect((screen as unknown as ReturnType<typeof renderRouter>).getPathname()).toBe(`/field/orders/${order_id}`),
  );
});
