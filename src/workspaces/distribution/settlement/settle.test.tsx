import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { losesAnswer, signInAs, startCompany } from 'demo/testing';
import { appOf, press, type } from 'demo/user';
import { router, Stack } from 'expo-router';
import DeliverRoute from '@/app/(app)/field/deliver';
import SettleRoute from '@/app/(app)/field/settle';
import SignRoute from '@/app/(app)/field/sign';
import { settleScope } from '@/core/scope';
import { i18n, initI18n } from '@/i18n/i18n';
import { phone } from '@/platform/twins/phone';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = startCompany();
  await signInAs(company, 'agent');
  phone.positionAllowed = false;
  await settleScope();
});

const open = appOf({
  _layout: () => <Stack />,
  'field/index': () => null,
  'field/settle': SettleRoute,
  'field/sign': SignRoute,
  'field/deliver': DeliverRoute,
});
/** Somebody writes with a finger and confirms. */
async function sign(button: string) {
  await type('İmzalayanın adı, soyadı', 'Elnur Quliyev');
  const pad = (await screen.findByTestId('drawing')).parent?.parent as never;
  const at = (locationX: number) => ({ nativeEvent: { locationX, locationY: 20 } });
  await act(async () => {
    fireEvent(pad, 'responderGrant', at(10));
    fireEvent(pad, 'responderMove', at(90));
    fireEvent(pad, 'responderRelease', at(90));
  });
  await press(button);
}

/** A shop of the agent's with goods in it and nothing under way. */
function freeStore() {
  const { settlements, stores } = company.tables;
  const store = stores.find(({ id }) => company.books.deposits.shelf({ store_id: id }).length > 0)!;
  for (const row of settlements) if (row.location_id === store.id) row.status = 'posted';
  return store;
}

test('a count is signed for its own figures and sent once though the answer is lost', async () => {
  const { settlements } = company.tables;
  open(`/field/settle?store=${freeStore().id}`);
  await screen.findByText(/^imza buraya/);
  const [draft] = settlements;
  const name = draft.lines[0].product_name;
  await type(`${name}: Satılıb`, '2');
  await press('Hamısı');
  await type(`${name}: Satılıb`, '1'); // the customer pays and signs for one
  await act(async () => void fireEvent(screen.getByLabelText('Satılanın yerinə mal göndər'), 'valueChange', false));
  company.faults.next({ kind: 'drop', match: `POST /consignment/settlements/${draft.id}/submit` });
  await press('Təsdiqə göndər');
  await sign('İmzanı saxla');
  await waitFor(() => expect(draft.status).toBe('pending_approval'));
  const paid_now = draft.billed_total;
  expect(draft).toMatchObject({ paid_now, remaining: '0.00', attachments: [{ kind: 'signature' }] });
});

test('two people can fill one count: neither loses what the other has saved, and nothing unseen is sent', async () => {
  const { settlements } = company.tables;
  open(`/field/settle?store=${freeStore().id}`);
  await screen.findByText(/^imza buraya/);
  const [draft] = settlements;
  const [first, second] = draft.lines;
  const colleagueSells = (sold: number) =>
    Object.assign(draft.lines[1], { counted_qty: String(second.expected_qty - sold), sold_qty: String(sold) });
  const counted = () => draft.lines.slice(0, 2).map((line: Row) => line.expected_qty - line.counted_qty);
  await type(`${first.product_name}: Satılıb`, '1');
  colleagueSells(2);
  await press('Qaralama');
  await screen.findByText('Qaralama yadda saxlanıldı');
  expect(counted()).toEqual([1, 2]);
  expect(screen.getByLabelText(`${second.product_name}: Satılıb`).props.value).toBe('2');

  await press('Hamısı');
  await act(async () => void fireEvent(screen.getByLabelText('Satılanın yerinə mal göndər'), 'valueChange', false));
  await press(/^imza buraya/);
  await sign('İmzanı saxla');
  await screen.findByText(/^İmzalayıb/);
  colleagueSells(3);
  await press('Təsdiqə göndər');
  await screen.findByText(i18n.t('mobile.common.changed'));
  expect([draft.status, ...counted()]).toEqual(['draft', 1, 3]);
});

test('a signature does not count for figures that were changed after it', async () => {
  const { settlements } = company.tables;
  phone.picture = { uri: 'shelf', width: 100, height: 80 };
  phone.files['shelf.jpg'] = 'picture';
  open(`/field/settle?store=${freeStore().id}`);
  await screen.findByText(/^imza buraya/);
  const [draft] = settlements;
  const name = draft.lines[0].product_name;
  await type(`${name}: Satılıb`, '1');
  await press(/^imza buraya/);
  await sign('İmzanı saxla');
  await screen.findByText('İmzalayıb: Elnur Quliyev');
  expect(screen.getByLabelText(`${name}: Satılıb`).props.value).toBe('1');
  await type(`${name}: Satılıb`, '2');
  await screen.findByText(/^imza buraya/);
  await press('Rəfin şəklini əlavə et');
  await screen.findByText('Yenidən çək');
  await screen.findByText(/^imza buraya/); // a photo doesn't bring it back
  await press('Qaralama');
  await screen.findByText('Qaralama yadda saxlanıldı');
  expect(draft).toMatchObject({ billed_total: expect.stringMatching(/[1-9]/), attachments: [{ kind: 'shelf_photo' }] });
});

test('nobody signs for a count once more goods have come to the shop', async () => {
  const { settlements } = company.tables;
  open(`/field/settle?store=${freeStore().id}`);
  await screen.findByText(/^imza buraya/);
  const [draft] = settlements;
  await type(`${draft.lines[0].product_name}: Satılıb`, '1');
  draft.lines[0].unit_price = '99.00';
  await press(/^imza buraya/);
  await screen.findByText(i18n.t('dist.errors.deposit_changed'));
  expect(screen.queryByText('İmzanı saxla')).toBeNull();
  await screen.findAllByText(/^99,00 ₼/);
});

test.each([
  ['all', 0],
  ['some', 2],
])(
  'nobody signs for a saved count once goods have left the shop, of which %s were counted as sold',
  async (_, stay) => {
    const store = freeStore();
    open(`/field/settle?store=${store.id}`);
    await screen.findByText(/^imza buraya/);
    const [{ lines }] = company.tables.settlements;
    const { product_id, product_name, expected_qty } = lines[0];
    const sold = `${product_name}: Satılıb`;
    await type(sold, String(Number(expected_qty) - stay));
    await press(/^imza buraya/);
    await screen.findByText('İmzanı saxla');
    await act(async () => router.back());
    company.books.deposits.take(store.id, product_id, Number(expected_qty) - 1, 'consignment_return');
    await press(/^imza buraya/);
    await screen.findByText(i18n.t('dist.errors.deposit_changed'));
    expect(screen.queryByText('İmzanı saxla')).toBeNull();
  },
);

test('a count whose fate was unknown is found sent at the next press', async () => {
  const { settlements } = company.tables;
  open(`/field/settle?store=${freeStore().id}`);
  await screen.findByText(/^imza buraya/);
  const [draft] = settlements;
  await type(`${draft.lines[0].product_name}: Zədəli`, '1');
  await act(async () => void fireEvent(screen.getByLabelText('Satılanın yerinə mal göndər'), 'valueChange', false));
  losesAnswer(
    company,
    '/submit',
    `GET /consignment/settlements/${draft.id}`,
    `POST /consignment/settlements/${draft.id}`,
  );
  await press('Təsdiqə göndər');
  await screen.findByText(i18n.t('mobile.common.booked.unknown'));
  expect(draft.status).toBe('pending_approval');
  company.faults.clear();
  await press('Təsdiqə göndər');
  await screen.findAllByText(i18n.t('cons.settle.pending_note'));
  expect(screen.queryByRole('alert')).toBeNull();
});

test('what was counted is safe before the camera opens, and a new photo that fails leaves the old one', async () => {
  const { settlements } = company.tables;
  phone.picture = { uri: 'shelf', width: 100, height: 80 };
  phone.files['shelf.jpg'] = 'picture';
  open(`/field/settle?store=${freeStore().id}`);
  await screen.findByText(/^imza buraya/);
  const [draft] = settlements;
  const sold = `${draft.lines[0].product_name}: Satılıb`;
  await type(sold, '1');
  await press('Rəfin şəklini əlavə et');
  await screen.findByText('Yenidən çək');
  expect(draft.lines[0].sold_qty).toBe('1');
  expect(screen.getByLabelText(sold).props.value).toBe('1');
  const [first] = draft.attachments;
  company.faults.next({ kind: 'status', match: `POST /consignment/settlements/${draft.id}/attachments` });
  await press('Yenidən çək');
  await screen.findByRole('alert');
  expect(draft.attachments).toEqual([first]);
  await press('Yenidən çək');
  await waitFor(() => expect(draft.attachments).toEqual([expect.not.objectContaining({ id: first.id })]));
});

test('what was taken back after the photo of the shelf stays out', async () => {
  const { settlements } = company.tables;
  phone.picture = { uri: 'shelf', width: 100, height: 80 };
  phone.files['shelf.jpg'] = 'picture';
  open(`/field/settle?store=${freeStore().id}`);
  await screen.findByText(/^imza buraya/);
  const [draft] = settlements;
  const [first, second] = draft.lines.map((line: Row) => line.product_name);
  await type(`${first}: Qaytarılır`, '1');
  await press('Rəfin şəklini əlavə et');
  await screen.findByText('Yenidən çək');
  expect(draft.lines[0]).toMatchObject({ returned_qty: '1' });
  await type(`${first}: Qaytarılır`, '0');
  await type(`${second}: Satılıb`, '2');
  await press('Qaralama');
  await screen.findByText('Qaralama yadda saxlanıldı');
  expect(draft.lines[0]).toMatchObject({ sold_qty: '0', returned_qty: '0' });
  expect(draft.lines[1]).toMatchObject({ sold_qty: '2', extra_qty: '2' }); // the shelf is filled up
});

test('goods that come to the shop during a count are not counted as sold, and the expeditor learns of them', async () => {
  const { settlements, products } = company.tables;
  phone.picture = { uri: 'shelf', width: 100, height: 80 };
  phone.files['shelf.jpg'] = 'picture';
  const store = freeStore();
  open(`/field/settle?store=${store.id}`);
  await screen.findByText(/^imza buraya/);
  const [draft] = settlements;
  const [first, second] = draft.lines;
  await type(`${first.product_name}: Satılıb`, '1');
  company.books.deposits.place(store, products.find(({ id }) => id === second.product_id)!, 2);
  await press('Rəfin şəklini əlavə et');
  await screen.findByText('Yenidən çək');
  await press(/^imza buraya/);
  await screen.findByText(i18n.t('dist.errors.deposit_changed'));
  expect(draft.lines.slice(0, 2).map(({ sold_qty }: Row) => sold_qty)).toEqual(['1', '0']);
});

test('a delivery that the office has cancelled meanwhile does not pass for delivered', async () => {
  const [{ id, location_id, ...placement }] = company.tables.placements;
  open(`/field/sign?placement=${id}&store=${location_id}&deliver=1&summary=Pulsuz`);
  await screen.findByText(new RegExp(`^${placement.doc_no} · `)); // what a link says is not signed for
  expect(screen.queryByText('Pulsuz')).toBeNull();
  company.tables.placements[0].status = 'cancelled';
  await sign('Təhvil verildi');
  await screen.findByText(i18n.t('dist.errors.invalid_state'));
});

test('who signs again after the answer to the first signature was lost gets the goods delivered', async () => {
  const [placement] = company.tables.placements;
  const address = `/field/sign?placement=${placement.id}&store=${placement.location_id}&deliver=1`;
  const files = `/consignment/placements/${placement.id}/attachments`;
  open(address);
  losesAnswer(company, files, `GET ${files}`);
  await sign('Təhvil verildi');
  await screen.findByText(/^Cavab gəlmədi/);
  company.faults.clear();
  screen.unmount();
  open(address);
  await sign('Təhvil verildi');
  await waitFor(() => expect(placement.status).toBe('posted'));
});

test('deliveries that came stay when one store can not be read, and a failed list is not an empty one', async () => {
  const match = 'GET /consignment/placements';
  const all = company.tables.placements.filter(({ status }) => status === 'in_transit').length;
  company.faults.next({ kind: 'status', match });
  open('/field/deliver');
  expect((await screen.findAllByText(/^KY-/)).length).toBeLessThan(all);
  expect(screen.getByRole('alert')).toBeOnTheScreen();
  screen.unmount();
  company.faults.next({ kind: 'status', match, times: all });
  open('/field/deliver');
  await screen.findByText(i18n.t('common.retry'));
  company.faults.clear();
  await press(i18n.t('common.retry'));
  await screen.findAllByText(/^KY-/);
  expect(screen.queryByRole('alert')).toBeNull();
});

test('a store takes a part: the rest stays in the warehouse, and a lost answer delivers nothing twice', async () => {
  const [placement] = company.tables.placements;
  const [line] = placement.lines;
  const sent = Number(placement.total_value);
  open('/field/deliver');
  const before = company.books.deposits.value({ store_id: placement.location_id });
  await screen.findByText(new RegExp(placement.doc_no));
  const cards = screen.getAllByText('Mağaza az götürür');
  const at = (await screen.findAllByText(/^KY-/)).findIndex(({ props }) =>
    String(props.children).includes(placement.doc_no),
  );
  await act(async () => void fireEvent.press(cards[at]));
  await act(async () => void fireEvent.press(screen.getByLabelText(`${line.product_name}: azalt`)));
  await type('Niyə hamısı götürülmür?', 'Yer yoxdur');
  await press('Təhvili təsdiqlə', at);
  company.faults.next({ kind: 'drop', match: `POST /consignment/placements/${placement.id}/deliver` });
  await sign('Təhvil verildi');
  await waitFor(() => expect(screen.queryByText(new RegExp(placement.doc_no))).toBeNull());
  const value = company.books.deposits.value({ store_id: placement.location_id }) - before;
  expect(value).toBeCloseTo(sent - Number(line.unit_price), 2);
});
