import { signInAs, startCompany } from 'demo/testing';
import { setOnline } from '@/platform/twins/phone';
import { useFieldInbox } from './inbox';

const row = (id: string, kind: string, status: string, at: string, more = {}) => ({ id, kind, status, at, ...more });

test('what has to be fixed comes first, then the newest; offline the list stays', async () => {
  await signInAs(startCompany(), 'agent');
  jest.spyOn(globalThis, 'fetch').mockResolvedValueOnce(
    Response.json({
      items: [
        row('pending', 'count', 'pending', '2026-03-04T10:00:00Z'),
        row('corrected', 'sales_order', 'rejected', '2026-03-05T10:00:00Z', { resubmitted_by_id: 'x' }),
        row('older', 'deposit_return', 'rejected', '2026-03-01T10:00:00Z'),
        row('newer', 'customer_request', 'rejected', '2026-03-02T10:00:00Z'),
        row('stranger', 'something_new', 'pending', '2026-03-06T10:00:00Z'),
      ],
      counts: { pending: 2, needs_fix: 2 },
    }),
  );
  const inbox = useFieldInbox.getState();
  await inbox.refresh();
  setOnline(false);
  await inbox.refresh();
  const { items, attention } = useFieldInbox.getState();
  expect(items?.map((i) => `${i.id} ${i.kind}`)).toEqual([
    'newer customer',
    'older return',
    'corrected order',
    'pending settlement',
  ]);
  expect(attention).toBe(4);
});

test('an answer that comes after a newer one changes nothing', async () => {
  setOnline(true);
  const answer = (status: string) =>
    Response.json({
      items: [row('a', 'sales_order', status, '2026-03-04T10:00:00Z')],
      counts: { pending: 0, needs_fix: 0 },
    });
  let late = (_: Response) => {};
  jest.spyOn(globalThis, 'fetch').mockReturnValueOnce(new Promise((resolve) => (late = resolve)));
  const { refresh } = useFieldInbox.getState();
  const first = refresh();
  jest.spyOn(globalThis, 'fetch').mockResolvedValueOnce(answer('approved'));
  await refresh();
  late(answer('rejected'));
  await first;
  expect(useFieldInbox.getState().items?.[0].status).toBe('approved');
});
