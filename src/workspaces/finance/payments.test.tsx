/*
 * Drives the payment screens as a user would, against a demo company whose tables the tests can
 * read and change. A test opens a route, types and presses by the labels on the screen, then
 * checks what is shown, what was sent or what was booked. Several tests spoil chosen requests
 * through `company.faults` or `losesAnswer`, so that a payment may be booked while the screen does
 * not know it. `sentTo` records bodies from the moment it is called, so it has to come before the
 * press that sends them.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { BASE, losesAnswer, signInAs } from 'demo/testing';
import { appOf, press, pressButton, startAs, told, type } from 'demo/user';
import BusinessPaymentScreen from '@/app/(app)/manage/finance/business-payment/[id]';
import BusinessPaymentReceiptScreen from '@/app/(app)/manage/finance/business-payment/view/[id]';
import CustomerPaymentScreen from '@/app/(app)/manage/finance/customer-payment';
import ReceiptScreen from '@/app/(app)/manage/finance/receipt/[id]';
import ReceiptCancelScreen from '@/app/(app)/manage/finance/receipt/cancel/[id]';
import ReceiptEditScreen from '@/app/(app)/manage/finance/receipt/edit/[id]';
import ReceiptsScreen from '@/app/(app)/manage/finance/receipts';
import { initI18n } from '@/i18n/i18n';
import { phone } from '@/platform/twins/phone';

beforeAll(() => initI18n());

let company: Company;
// `phone` is one object shared by the tests, so its alerts are emptied by hand, while `company` is
// assigned anew for each test.
beforeEach(async () => {
  phone.alerts = [];
  company = await startAs('accountant');
});

/**
 * The real screens are registered under their routes, so a test can follow the app from a form to
 * the list or the receipt it leads to.
 */
const open = appOf(
  {
    'manage/finance/receipts': ReceiptsScreen,
    'manage/finance/customer-payment': CustomerPaymentScreen,
    'manage/finance/receipt/[id]': ReceiptScreen,
    'manage/finance/receipt/edit/[id]': ReceiptEditScreen,
    'manage/finance/receipt/cancel/[id]': ReceiptCancelScreen,
    'manage/finance/business-payment/[id]': BusinessPaymentScreen,
    'manage/finance/business-payment/view/[id]': BusinessPaymentReceiptScreen,
  },
  '/manage/finance/',
);
/** The bodies that were sent to a path. */
const sentTo = (path: string) => {
  // The array is handed out at once and fills up later, so a test can look at it both before and
  // after a press.
  const bodies: Record<string, any>[] = [];
  const send = globalThis.fetch;
  globalThis.fetch = (input, init) => {
    // The body is noted before the request goes on, so a post whose answer gets lost counts too.
    // Only the end of the address is compared, which leaves the host and any id before it open.
    if (init?.method === 'POST' && String(input).endsWith(path)) bodies.push(JSON.parse(String(init.body)));
    return send(input, init);
  };
  return bodies;
};

describe('a payment of a customer', () => {
  // A function, because `company` is set only in `beforeEach`, after the body of `describe` has
  // run.
  const debtor = () => company.tables.customers[13]; // with two contracts and a debt in dollars

  test('closes the debts as typed, and is booked once though nobody knows for a while whether it is', async () => {
    const { id, name } = debtor();
    const debts = company.books.customers.open(debtor());
    // The number finds the input of a debt on the screen, and the id finds it in the body that is
    // sent.
    const [first, second] = debts.map((debt) => ({ id: debt.id, no: debt.doc_no as string }));
    const bodies = sentTo('/customer-payments');
    open(`customer-payment?customer_id=${id}`);
    await type('Məbləğ, ₼', '150');
    await press('Bölgünü dəyiş');
    await type(first.no, '120');
    await type(second.no, '40');
    await screen.findByText('Bölgü ödənişin məbləğindən çoxdur');
    await press(`150,00 ₼ qəbul et: ${name}`);
    // 120 and 40 make 160 for a payment of 150, so the press must send nothing.
    expect(bodies).toEqual([]);
    await type(second.no, '30');
    // Spoils the post and also the reading of the receipts, so after the first press the screen
    // cannot find out whether the payment was booked.
    losesAnswer(company, '/customer-payments', 'GET /ar/receipts');
    await press(`150,00 ₼ qəbul et: ${name}`);
    await screen.findByText(/^Cavab gəlmədi/);
    company.faults.clear();
    await press(`150,00 ₼ qəbul et: ${name}`);
    await told(/150,00 ₼ qəbul edildi$/);
    // The button was pressed twice with a good split, yet only one post went out: the second press
    // ends in success without booking again.
    expect(bodies).toHaveLength(1);
    expect(bodies[0]).toMatchObject({ amount: 150, method: 'cash', account: 'cash', received_by: null });
    expect(bodies[0].allocations).toEqual([
      { receivable_id: first.id, amount: 120 },
      { receivable_id: second.id, amount: 30 },
    ]);
  });

  test('for another customer tells first whose the one before is, when its answer was lost', async () => {
    const [{ name }, other] = [debtor(), company.tables.customers[1]];
    open(`customer-payment?customer_id=${debtor().id}`);
    await type('Məbləğ, ₼', '51,30');
    // The payment of the first customer is sent, but its fate stays unknown while the user moves
    // on to another one.
    losesAnswer(company, '/customer-payments', 'GET /ar/receipts');
    await press(`51,30 ₼ qəbul et: ${name}`);
    await screen.findByText(/^Cavab gəlmədi/);
    company.faults.clear();
    await pressButton(new RegExp(`^Müştəri: ${name}`));
    await press(other.name as string);
    await press(`51,30 ₼ qəbul et: ${other.name}`);
    // The press was meant for the other customer, yet the receipt that is told carries the name of
    // the first, so his payment is not passed off as the new one.
    await screen.findByText(new RegExp(`OD-\\d+ · ${name} · 51,30`));
  });

  test('is of a customer found by the typed text, not by the one before', async () => {
    const [, other] = company.tables.customers;
    open('customer-payment');
    await press('Müştəri seçin');
    await screen.findByText(other.name as string);
    // The search for the typed name never gets its answer, which holds the screen in the moment
    // when the former list could still be standing there.
    company.faults.next({ kind: 'hang', match: 'GET /customers' });
    // The spy starts after the first list has arrived, so the call awaited below comes from the
    // typing.
    const asked = jest.spyOn(company, 'fetch');
    await act(async () => void fireEvent.changeText(screen.getByPlaceholderText('Ad və ya telefon'), debtor().name));
    await waitFor(() => expect(asked).toHaveBeenCalled());
    // A row of the former list must be gone as soon as the new search is under way; otherwise a
    // quick press would pick the wrong payer.
    expect(screen.queryByText(other.name as string)).toBeNull();
  });

  test('in dollars goes at the typed rate, and leaves the split to the server', async () => {
    const bodies = sentTo('/customer-payments');
    open(`customer-payment?customer_id=${debtor().id}`);
    await type('Məbləğ, ₼', '100');
    // Typing the split is switched on first, so that the change to dollars has something to take
    // away.
    await press('Bölgünü dəyiş');
    await press('AZN');
    await press('USD');
    await screen.findByText('100,00 USD = 170,00 ₼');
    // Neither wording of the button may remain, as a payment in another currency cannot be split
    // by hand.
    expect(screen.queryByText(/^(Bölgünü dəyiş|Avtomatik böl)$/)).toBeNull();
    await type('1 USD neçə manatdır', '1,72');
    expect((await screen.findByLabelText('1 USD neçə manatdır')).props.value).toBe('1.72');
    // 100 dollars at the typed 1.72 make 172, where the rate of the table gave 170.
    await press(/^172,00 ₼ qəbul et/);
    await told(/172,00 ₼ qəbul edildi$/);
    expect(bodies).toMatchObject([{ currency_code: 'USD', amount_fc: 100, fx_rate: 1.72 }]);
    // The sum travels as `amount_fc` with its rate. An `amount` in manats or a list of allocations
    // beside it would be a second statement of the same payment, so both must be absent.
    expect(bodies[0]).not.toHaveProperty('amount');
    expect(bodies[0]).not.toHaveProperty('allocations');
  });

  test('in dollars is told as it is booked, at the rate that a colleague has just changed', async () => {
    open(`customer-payment?customer_id=${debtor().id}`);
    await type('Məbləğ, ₼', '100');
    await press('AZN');
    await press('USD');
    await screen.findByText('100,00 USD = 170,00 ₼');
    const rates = company.tables.currencyRates.filter((one) => one.currency_code === 'USD');
    // The rows are changed behind the back of the screen, which still shows 1.70. All the dollar
    // rows get the new rate, so it does not matter which of them the server takes.
    for (const one of rates) Object.assign(one, { rate: '1.7500' });
    await press(/^170,00 ₼ qəbul et/);
    // The button said 170, but the message has to give what was booked: 100 × 1.75 = 175.
    await told(/175,00 ₼ qəbul edildi$/);
  });

  test('in a currency without a rate waits for one', async () => {
    const bodies = sentTo('/customer-payments');
    open(`customer-payment?customer_id=${debtor().id}`);
    await type('Məbləğ, ₼', '100');
    await press('AZN');
    // The first read of the rate simply fails, which offers a retry. Only the second gets the real
    // answer, that there is no rate for this currency, so the two states are seen one after the
    // other.
    company.faults.next({ kind: 'status', match: 'GET /fx/document-rate' });
    await press('GBP');
    await press('Yenidən cəhd et');
    await screen.findByText(/GBP məzənnəsi yazılmayıb/);
    await screen.findByText('Məzənnələri yaz');
    // Without a rate there is no sum in manats, so the button carries none, and pressing it must
    // send nothing.
    await press('Ödənişi yaz');
    expect(bodies).toEqual([]);
  });

  test('says nothing of an advance while the debts are not known', async () => {
    // Two failures cover the first read and the retry, so the debts are still unknown after the
    // press below.
    company.faults.next({ kind: 'status', status: 500, match: `GET /ar/debts/${debtor().id}`, times: 2 });
    open(`customer-payment?customer_id=${debtor().id}`);
    await type('Məbləğ, ₼', '5000');
    await press('Yenidən cəhd et');
    // 5000 is more than the customer owes, as the last line of this test shows. While the debts
    // are unknown, no part of it may be called an advance.
    expect(screen.queryByText(/avans/i)).toBeNull();
    company.faults.clear();
    await press('Yenidən cəhd et');
    await screen.findByText(/müştərinin avansı kimi qalacaq$/);
  });
});

describe('a correction', () => {
  // Looks for a payment that has a reference number and stands on its own, not as part of a
  // business payment.
  const paid = () => company.tables.payments.find((one) => one.reference_no && !one.business_payment_id)!;
  /** A colleague corrects it from another phone. */
  const colleague = async (id: string, change: object) => {
    // The colleague has a session and a token of his own, so the one of the user on the screen is
    // left alone.
    const { access_token } = company.sessions.open(company.people.find(({ key }) => key === 'owner')!);
    const headers = { 'Content-Type': 'application/json', Authorization: `Bearer ${access_token}` };
    // `change` is spread last and wins over the fields of the payment. The null for `doc_date`
    // leaves the day as it is.
    const body = JSON.stringify({ ...paid(), reason: 'səhv', doc_date: null, ...change });
    const sent = new Request(`${BASE}/customer-payments/${id}/edit`, { method: 'POST', headers, body });
    // Goes straight to the company and not through the global `fetch`. The status is checked here,
    // because after a refused correction the test would prove nothing.
    expect((await company.fetch(sent)).status).toBe(200);
  };

  test('is not taken for the one that a colleague has made meanwhile', async () => {
    const { id } = paid();
    open(`receipt/edit/${id}`);
    await type('Səbəb', 'Səhv yazılıb');
    await type('Qəbz və ya köçürmə nömrəsi', 'KB-1');
    // Comes between the typing and the saving, so the form still describes a payment that has been
    // replaced by now.
    await colleague(id, { note: 'başqa' });
    await press('Düzəlişi saxla');
    // The user asked for another reference and the colleague for another note. Taking the
    // colleague's correction for one's own would report success for a change that was never made.
    await screen.findByText('Ödəniş artıq ləğv edilib.');
  });

  test('sends what was changed, and leads to the receipt in its place', async () => {
    const { id } = paid();
    const bodies = sentTo(`/customer-payments/${id}/edit`);
    open(`receipt/edit/${id}`);
    await type('Səbəb', 'Səhv yazılıb');
    await type('Məbləğ, ₼', '12.000'); // twelve, or twelve thousand
    await press('Düzəlişi saxla');
    // An amount that can be read in two ways must not be sent.
    expect(bodies).toEqual([]);
    await type('Məbləğ, ₼', '99,5');
    // The answer to the post is lost, yet the screen has to reach the new receipt by itself.
    company.faults.next({ kind: 'drop', match: `POST /customer-payments/${id}/edit` });
    await press('Düzəlişi saxla');
    await screen.findByText('Qəbz (PDF)');
    // An array must match in length too, so this also proves that there was a single post. '99,5'
    // goes out as '99.50', and `doc_date` is null because the day was not touched.
    expect(bodies).toMatchObject([{ amount: '99.50', doc_date: null, reason: 'Səhv yazılıb' }]);
    expect(screen.getByText('99,50 ₼')).toBeTruthy();
  });

  test('changed once more after a lost answer, tells what is booked instead of asking for another press', async () => {
    const { id } = paid();
    open(`receipt/edit/${id}`);
    await type('Səbəb', 'Səhv yazılıb');
    await type('Məbləğ, ₼', '99,5');
    // The first correction, to 99,50, is booked without the screen knowing it, and the user then
    // changes the form to 98.
    losesAnswer(company, `/customer-payments/${id}/edit`, 'GET /customer-payments');
    await press('Düzəlişi saxla');
    await screen.findByText(/^Cavab gəlmədi/);
    company.faults.clear();
    await type('Məbləğ, ₼', '98');
    await press('Düzəlişi saxla');
    // The second press reports the 99,50 that stands in the books, and the way on leads to the
    // corrected payment.
    await screen.findByText('Artıq yazılıb: 99,50');
    expect(screen.getByText('Ödəniş düzəldilib. Yenisini aç')).toBeTruthy();
  });

  test.each(['edit', 'cancel'])('is refused for what was replaced or is part of another payment: %s', async (what) => {
    const { payments } = company.tables;
    // First a payment that a correction has replaced: the screen points to the new one and offers
    // no field for a reason.
    open(`receipt/${what}/${payments.find((one) => one.replaced_by_id)?.id}`);
    await screen.findByText('Ödəniş düzəldilib. Yenisini aç');
    expect(screen.queryByLabelText('Səbəb')).toBeNull();
    // Takes the first screen away, so that the searches below cannot find its texts.
    screen.unmount();
    // Then a living part of a business payment, which cannot be changed alone: the link has to
    // lead to the payment as a whole.
    open(`receipt/${what}/${payments.find((one) => one.business_payment_id && one.status !== 'cancelled')?.id}`);
    await press(/Ümumi ödənişi aç$/);
    await screen.findByText('Qəbzi göndər');
  });
});

test('a payment of a business is split, booked once, sent as a text and corrected without another receiver', async () => {
  const { customers, businessPayments } = company.tables;
  const business = customers[2];
  // Both branches must be active children of this business; their names make up the labels of the
  // share inputs below.
  const [one, two] = customers.filter((row) => row.parent_customer_id === business.id && row.status === 'active');
  const before = businessPayments.length;
  open(`business-payment/${business.id}`);
  await type('Məbləğ, ₼', '12,5');
  await type(`Pay: ${one.name}`, '10');
  // 12,50 less the 10 of the first branch leaves 2,50 without an owner.
  await screen.findByText('2,50 ₼ hələ bölünməyib');
  await type(`Pay: ${two.name}`, '2,5');
  // The answer to the post is dropped, and the row count below shows that the payment was still
  // booked exactly once.
  company.faults.next({ kind: 'drop', match: 'POST /business-payments' });
  await press('12,50 ₼ qəbul et');
  await told(/12,50 ₼ qəbul edildi$/);
  expect(businessPayments).toHaveLength(before + 1);
  await press('Qəbzi göndər');
  await waitFor(() => expect(phone.shared.at(-1)?.text).toMatch(/Biznes: .*\n.*12,50 ₼/));
  const text = phone.shared.at(-1)?.text ?? '';
  expect(text.split('\n')[0]).toBe('Xəzər Ticarət');
  // Four blank lines part the text into five blocks.
  expect(text.match(/\n\n/g)).toHaveLength(4);

  // Recording starts only now, so the first booking is not among the bodies. The path is given by
  // its end, since the test does not know the id of the payment just made.
  const bodies = sentTo('/edit');
  await press('Ödənişi düzəlt');
  await type('Səbəb', 'Səhv');
  await type(`Pay: ${one.name}`, '9');
  await type(`Pay: ${two.name}`, '3.5');
  await press('Düzəlişi saxla');
  await screen.findByText(/^Düzəliş sayı: 1/);
  // 9 and 3,50 still make 12,50, so only the split has changed. The null in `received_by` names no
  // other receiver.
  expect(bodies).toMatchObject([{ doc_date: null, received_by: null, amount: '12.50' }]);
  expect(bodies[0].splits.map((split: { amount: string }) => split.amount)).toEqual(['9.00', '3.50']);
});

test('receipts of one period never stand under another one', async () => {
  open('receipts');
  const [first] = await screen.findAllByText(/^OD-|· OD-/);
  expect(first).toBeTruthy();
  // Fails often enough that repeated reads of the new period do not succeed by chance while the
  // test looks on.
  company.faults.next({ kind: 'status', status: 500, match: 'GET /ar/receipts', times: 9 });
  await press('Keçən ay');
  await screen.findByText('Yenidən cəhd et');
  // The rows of the former period must go even though nothing has come to replace them, and dashes
  // stand where figures are not known.
  expect(screen.queryByText(/· OD-/)).toBeNull();
  expect(screen.getAllByText('—').length).toBeGreaterThan(2);
});

test('who only takes money is led to no page that he may not see', async () => {
  // Cuts the accountant down to taking payments and reading customers. The sign-in that follows is
  // needed because the session from `beforeEach` was opened before the change.
  company.people.find(({ key }) => key === 'accountant')!.perms = ['ar.write', 'customers.read'];
  await signInAs(company, 'accountant');
  const business = company.tables.customers[2];
  const branch = company.tables.customers.find((row) => row.parent_customer_id === business.id)!;
  const { getPathname } = open(`business-payment/${business.id}`);
  await type('Məbləğ, ₼', '10');
  await type(`Pay: ${branch.name}`, '10');
  await press('10,00 ₼ qəbul et');
  await told(/10,00 ₼ qəbul edildi$/);
  await press(branch.name as string); // among the receipts
  // Pressing the receipt leaves the user on the list, since his rights do not reach the page
  // behind it.
  expect(getPathname()).toBe('/manage/finance/receipts');
});
