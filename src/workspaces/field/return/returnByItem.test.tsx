import { act, fireEvent, screen } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { MANAGER_PIN, RETURN_PASSCODE } from 'demo/pos/till';
import { losesAnswer, signInAs, startCompany } from 'demo/testing';
import { pressButton, type } from 'demo/user';
import { renderRouter } from 'expo-router/testing-library';
import FieldReturnByItem from '@/app/(app)/field/qaytarma';
import { settleScope } from '@/core/scope';
import { initI18n } from '@/i18n/i18n';
import { businessToday } from '@/ui/days';
import { fetchActivity } from '@/workspaces/field/activity';
import { fetchMyKassa } from '@/workspaces/field/kassa';
import { loadPosSettings } from '@/workspaces/pos/settings';

beforeAll(() => initI18n());

let company: Company;
let customer: Row;
let sent: Row[];
/** What the next return is refused with. */
let refusal: Row | null;
const PATH = 'POST /sales/returns/batch';

async function typeCode() {
  for (const key of RETURN_PASSCODE) await pressButton(key);
  await pressButton('Kodla təsdiqlə');
}
const quantity = () => screen.findByLabelText(/: say$/);

async function pick({ name }: Row) {
  await pressButton(/^Müştəri(ni dəyiş| seçin)$/);
  await type('Ad və ya telefon', name);
  await pressButton(new RegExp(`^${name}`));
}

/** A customer with one thing to bring back, of which two pieces were bought. */
async function open(person: string, picks = false, more: object = {}) {
  company = startCompany();
  await signInAs(company, person);
  await settleScope();
  await loadPosSettings();
  const { customers, sales } = company.tables;
  customer = customers[0];
  for (const sale of sales) if (sale.customer_id === customer.id) sale.customer_id = null;
  const line = { ...sales[0].lines[0], qty: '2', line_total: '9.00', is_gift: false };
  Object.assign(sales[0], { customer_id: customer.id, status: 'completed', lines: [line], ...more });
  sent = [];
  refusal = null;
  const { fetch } = globalThis;
  globalThis.fetch = async (input, init) => {
    if (String(input).endsWith('/sales/returns/batch')) {
      const detail = refusal;
      refusal = null;
      sent.push({ ...JSON.parse(String(init?.body)), approval: new Headers(init?.headers).get('X-Manager-Approval') });
      if (detail) return Response.json({ detail }, { status: 409 });
    }
    return fetch(input, init);
  };
  renderRouter(
    { 'field/qaytarma': FieldReturnByItem },
    { initialUrl: `/field/qaytarma${picks ? '' : `?customer=${customer.id}&name=A`}` },
  );
  if (picks) await pick(customer);
  await pressButton(new RegExp(line.product_name.slice(0, 5)));
}

test('a return whose answer is lost is made once', async () => {
  await open('manager');
  await act(async () => void fireEvent.changeText(await quantity(), '1'));
  company.faults.next({ kind: 'drop', match: PATH });
  await pressButton('Qaytar · 4,50 ₼');
  await screen.findByText(/^Qaytarma yazıldı/);
  expect(sent).toHaveLength(1);
  await screen.findByText(/^qalıb 1 /);
});

test('of a sale that a bank has financed no sum is promised, and what was paid back is told afterwards', async () => {
  const tenders = [
    { type: 'cash', amount: 2 },
    { type: 'partner_credit', amount: 7 },
  ];
  await open('manager', false, { tenders });
  await act(async () => void fireEvent.changeText(await quantity(), '2'));
  expect(screen.queryByText(/9,00/)).toBeNull();
  await pressButton('Qaytar');
  await screen.findByText(/^2,00 ₼/);
});

test('a passcode that is no longer right is asked for again, and the goods stay', async () => {
  await open('agent');
  await act(async () => void fireEvent.changeText(await quantity(), '1'));
  await pressButton('Kodla təsdiqlə');
  company.faults.next({
    kind: 'status',
    status: 403,
    code: 'invalid_passcode',
    message: 'Kod yanlışdır.',
    match: PATH,
  });
  await typeCode();
  await screen.findByText('Kod yanlışdır.');
  await pressButton('Kodla təsdiqlə');
  await typeCode();
  await screen.findByText(/^Qaytarma yazıldı/);
  expect(sent.at(-1)).toMatchObject({ admin_passcode: RETURN_PASSCODE, groups: [{ lines: [{ qty: '1' }] }] });
});

test('what an agent pays out leaves his cash desk and stands in his journal', async () => {
  await open('agent');
  const held = async () => Number((await fetchMyKassa()).kassa?.balance);
  const before = await held();
  await act(async () => void fireEvent.changeText(await quantity(), '2'));
  await pressButton('Kodla təsdiqlə');
  await typeCode();
  await screen.findByText(/^Qaytarma yazıldı/);
  expect(await held()).toBeCloseTo(before - 9);
  const today = { from: businessToday(), to: businessToday() };
  expect((await fetchActivity(today)).items).toContainEqual(
    expect.objectContaining({ kind: 'return', amount: '9.00', customer_id: customer.id }),
  );
});

test('a manager agrees on the phone, and the same return goes again with the passcode', async () => {
  await open('agent');
  await act(async () => void fireEvent.changeText(await quantity(), '2'));
  await pressButton('Kodla təsdiqlə');
  company.faults.next({ kind: 'status', status: 403, code: 'needs_manager_approval', match: PATH });
  await typeCode();
  const phone = company.people.find(({ key }) => key === 'manager')?.phone ?? '';
  fireEvent.changeText(await screen.findByLabelText('Menecerin telefonu'), phone);
  fireEvent.changeText(screen.getByLabelText('PIN kod'), MANAGER_PIN);
  await pressButton('Təsdiqlə');
  await screen.findByText(/^Qaytarma yazıldı/);
  const [{ approval: none, ...first }, { approval, ...second }] = sent;
  expect(none).toBeNull();
  expect(approval).toBeTruthy();
  expect(second).toEqual(first);
  expect(second.admin_passcode).toBe(RETURN_PASSCODE);
});

test('what is no number, or more than was bought, is not sent', async () => {
  await open('manager');
  const field = await quantity();
  for (const text of ['1,2,3', '3', '1.5', '0', '']) {
    await act(async () => void fireEvent.changeText(field, text));
    await pressButton(/^Qaytar · /);
  }
  expect(sent).toEqual([]);
});

test.each([
  ['comes back too', 'Hədiyyəni geri al', '2', 'ask', null],
  ['stays with the customer', 'Müştəridə qalsın', '1', 'keep', 'üzr əlaməti'],
])('a gift whose paid goods come back %s', async (_, button, qty, gift_decision, gift_note) => {
  await open('manager');
  await act(async () => void fireEvent.changeText(await quantity(), '1'));
  const [sale] = company.tables.sales;
  const gifts = [{ sale_line_id: sale.lines[0].id, qty: '2' }];
  refusal = { code: 'gift_condition_broken', sale_id: sale.id, sale_doc_no: sale.doc_no, gifts } as unknown as Row;
  await pressButton('Qaytar · 4,50 ₼');
  if (gift_note) {
    await pressButton(button); // not without a reason
    expect(sent).toHaveLength(1);
    await act(async () => void fireEvent.changeText(screen.getByPlaceholderText('Niyə müştəridə qalır'), gift_note));
  }
  await pressButton(button);
  await screen.findByText(/^Qaytarma yazıldı/);
  expect(sent).toHaveLength(2);
  expect(sent[1]).toMatchObject({ gift_decision, gift_note, groups: [{ lines: [{ qty }] }] });
});

test('what was added after a lost answer comes back by itself', async () => {
  await open('manager');
  await act(async () => void fireEvent.changeText(await quantity(), '1'));
  losesAnswer(company, '/sales/returns/batch', 'GET /sales/returns/lookup');
  await pressButton(/^Qaytar · /);
  await screen.findByText(/^Cavab gəlmədi/);
  company.faults.clear();
  await act(async () => void fireEvent.changeText(await quantity(), '2'));
  await pressButton(/^Qaytar · /);
  await screen.findByText(/^Əvvəl göndərdiyiniz/);
  await pressButton('Qaytar · 4,50 ₼');
  await screen.findByText(/^Qaytarma yazıldı/);
  expect(sent.map(({ groups }) => groups[0].lines[0].qty)).toEqual(['1', '1']);
});

test('the next customer brings back all that he has, though the answer for the one before was lost', async () => {
  await open('manager', true);
  const { customers, sales } = company.tables;
  const [mine] = sales[0].lines;
  const next = customers[1];
  for (const sale of sales) if (sale.customer_id === next.id) sale.customer_id = null;
  const lines = [{ ...mine, id: 'next', qty: '5', line_total: '22.50' }];
  Object.assign(sales[1], { customer_id: next.id, status: 'completed', lines });
  await act(async () => void fireEvent.changeText(await quantity(), '2'));
  losesAnswer(company, '/sales/returns/batch', 'GET /sales/returns/lookup');
  await pressButton(/^Qaytar · /);
  await screen.findByText(/^Cavab gəlmədi/);
  company.faults.clear();
  await pick(next);
  await pressButton(new RegExp(mine.product_name.slice(0, 5)));
  await act(async () => void fireEvent.changeText(await quantity(), '5'));
  await pressButton('Qaytar · 22,50 ₼');
  await screen.findByText(/^Qaytarma yazıldı/);
  expect(sent.map(({ groups }) => groups[0].lines[0].qty)).toEqual(['2', '5']);
});

test('what a colleague has taken back meanwhile is not taken back once more from another sale', async () => {
  await open('manager');
  await act(async () => void fireEvent.changeText(await quantity(), '2'));
  company.tables.sales[0].lines[0].qty = '1';
  await pressButton('Qaytar · 9,00 ₼');
  await screen.findByText(/dəyişib/);
  await screen.findByText(/^qalıb 1 /);
  expect(sent).toEqual([]);
});
