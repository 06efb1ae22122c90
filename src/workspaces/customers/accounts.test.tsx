import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { day } from 'demo/kit';
import { losesAnswer, signInAs, startCompany } from 'demo/testing';
import { press } from 'demo/user';
import { type Href, router, Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import type { ComponentType } from 'react';
import { Text } from 'react-native';
import OpeningDebt from '@/app/(app)/manage/customers/opening-debt/[id]';
import ReceivablesScreen from '@/app/(app)/manage/customers/receivables';
import { initI18n } from '@/i18n/i18n';
import { phone } from '@/platform/twins/phone';
import { today } from '@/ui/days';
import { fmtDate } from '@/ui/format';
import { useFresh } from '@/ui/useFresh';
import { allocationOf } from '@/workspaces/customerCard/office/allocation';
import { OfficeCustomerPanel } from '@/workspaces/customerCard/office/officePanel';
import { fetchCustomerProfile } from './customers';
import { OpeningAdvanceForm } from './openingAdvance/form';

beforeAll(() => initI18n());

let company: Company;
/** The bodies that were sent, by method and path. */
let sent: [call: string, body: any][];

async function begin(person = 'owner') {
  company = startCompany();
  await signInAs(company, person);
  const { fetch } = globalThis;
  sent = [];
  globalThis.fetch = (input, init) => {
    if (init?.body) sent.push([`${init.method} ${String(input).split('/api')[1]}`, JSON.parse(String(init.body))]);
    return fetch(input, init);
  };
  return company.tables;
}
/** Opens a screen from another one. */
async function show(path: string, Screen: ComponentType, url: string) {
  const { getPathname } = renderRouter({ _layout: () => <Stack />, index: () => <Text>start</Text>, [path]: Screen });
  await act(async () => router.navigate(url as Href));
  return getPathname;
}
const type = (label: string, text: string) => fireEvent.changeText(screen.getByLabelText(label), text);
const owed = (customer: { id: string }) =>
  company.tables.receivables.filter((debt) => debt.customer_id === customer.id && debt.status !== 'paid');

describe('an advance is spread over debts', () => {
  test.each([
    [{ a: '60', b: '40' }, { remaining: 0, ready: true }, ['a', 'b']],
    [{ a: '100.004' }, { remaining: 0, ready: true }, ['a']],
    [{ a: '100.01' }, { over: true, ready: false }, ['a']],
    [{ a: '', b: '0', c: '1.2.3', d: '.' }, { remaining: 100, ready: false }, []],
    [{ a: '33.3', b: '', c: '0.1' }, { ready: true }, ['a', 'c']],
  ])('%j', (typed, result, ids) => {
    const spread = allocationOf(typed as Record<string, string>, '100.00');
    expect(spread).toMatchObject(result);
    expect(spread.allocations.map((one) => one.receivable_id)).toEqual(ids);
  });
});

describe("the office's panel on a customer's card", () => {
  function Panel({ id }: { id: string }) {
    const { data, reload } = useFresh(() => fetchCustomerProfile(id));
    return data && <OfficeCustomerPanel profile={data} onChanged={() => reload()} />;
  }
  const open = async (customer: { id: string }) => {
    await show('card', () => <Panel id={customer.id} />, '/card');
  };
  const rows = ['Avans qəbul et', 'Avansı borclara böl', 'İlkin avans', 'İlkin borc', 'Arxivə göndər'];

  test.each([
    ['accountant', rows.slice(0, 4)],
    ['clerk', ['Arxivə göndər']],
    ['cashier', []],
  ])('offers to the %s %j', async (person, offered) => {
    const { customers } = await begin(person);
    const customer = customers[22]; // has an advance
    customer.owner_name = 'Zaur';
    await open(customer);
    await screen.findByText('Zaur');
    if (offered.length > 0) await screen.findByText(offered.at(-1)!);
    expect(rows.filter((row) => screen.queryByText(row))).toEqual(offered);
  });

  test('takes an advance, which pays the oldest debt first', async () => {
    const { customers, payments } = await begin('accountant');
    const customer = customers[13];
    const [oldest, next] = owed(customer);
    await open(customer);
    await press('Avans qəbul et');
    const save = () => screen.getByRole('button', { name: 'Qəbul et' });
    for (const wrong of ['0', '1.2.3']) {
      type('Məbləğ, ₼', wrong);
      expect(save()).toBeDisabled();
    }
    type('Məbləğ, ₼', '700,5');
    await press('Birbank');
    company.faults.next({ kind: 'status', match: 'POST /customer-payments', status: 409, code: 'customer_blocked' });
    await act(async () => void fireEvent.press(save()));
    await screen.findByText('Müştəri bloklanıb.');
    await act(async () => void fireEvent.press(save()));
    await waitFor(() => expect(phone.alerts.at(-1)?.title).toBe('Avans qəbul edildi'));
    expect(sent.at(-1)?.[1]).toEqual({
      customer_id: customer.id,
      amount: 700.5,
      method: 'birbank',
      account: 'cash',
      note: null,
      doc_date: day(),
    });
    expect(payments.at(-1)?.available_balance).toBe('0.00');
    expect([oldest.status, next.status, next.paid_amount]).toEqual(['paid', 'partially_paid', '60.00']);
    await press('Avans qəbul et');
    expect(screen.getByLabelText('Məbləğ, ₼').props.value).toBe('');
  });

  test('puts the newest advance on the debts of choice; another payment empties the amounts', async () => {
    const { customers, payments } = await begin();
    const customer = customers[22];
    const [debt] = owed(customer);
    const own = payments.filter((one) => one.customer_id === customer.id && one.available_balance > 0);
    await open(customer);
    await press('Avansı borclara böl');
    const field = `${debt.doc_no}: Məbləğ, ₼`;
    await screen.findByLabelText(field);
    type(field, '5');
    await press(new RegExp(own[1].doc_no));
    expect(screen.getByLabelText(field).props.value).toBe('');
    type(field, '7');
    const before = Number(debt.paid_amount);
    await press('Borclara yaz');
    await waitFor(() => expect(phone.alerts.at(-1)?.title).toBe('Avans borclara yazıldı'));
    expect(sent.at(-1)).toEqual([
      `POST /customer-payments/${own[1].id}/allocate`,
      { allocations: [{ receivable_id: debt.id, amount: 7 }] },
    ]);
    expect(Number(debt.paid_amount)).toBe(before + 7);
  });

  /** The server does the work, the answer is lost, and so is that to the question whether it is booked. */
  const loseAnswers = (call: string, look: string, before = 1) => {
    company.faults.next({ kind: 'drop', match: call });
    company.faults.next({ kind: 'delay', ms: 1, match: look, times: before });
    company.faults.next({ kind: 'dead', match: look });
  };

  test('an advance whose answer is lost is taken once, also when the card can not be loaded meanwhile', async () => {
    const { customers, payments } = await begin();
    const { id } = customers[22];
    const count = payments.length;
    await open(customers[22]);
    await press('Avans qəbul et');
    type('Məbləğ, ₼', '500');
    loseAnswers('POST /customer-payments', `GET /customers/${id}/payments`);
    const save = () => act(async () => void fireEvent.press(screen.getByRole('button', { name: 'Qəbul et' })));
    await save();
    await screen.findByText(/hələ bilinmir/);
    await save();
    await waitFor(() => expect(phone.alerts.at(-1)?.message).toMatch(/500,00/));
    await act(async () => phone.alerts.at(-1)?.buttons?.at(-1)?.onPress?.());
    await waitFor(() => expect(phone.alerts.at(-1)?.title).toBe('Avans qəbul edildi'));
    expect(payments).toHaveLength(count + 1);
  });

  test('an advance is put on the debts once, and what is typed stays until that is known', async () => {
    const { customers } = await begin();
    const customer = customers[22];
    const [debt] = owed(customer);
    debt.paid_amount = '0.00';
    await open(customer);
    await press('Avansı borclara böl');
    const field = `${debt.doc_no}: Məbləğ, ₼`;
    await screen.findByLabelText(field);
    type(field, '7');
    loseAnswers('POST /customer-payments', `GET /customers/${customer.id}/payments`, 2);
    await press('Borclara yaz');
    await screen.findByText(/hələ bilinmir/);
    type(field, '8');
    await press('Borclara yaz');
    await screen.findByText(/Əvvəl göndərdiyiniz yazılıb/);
    await screen.findByText('Qalıb: 293,00 ₼');
    expect(debt.paid_amount).toBe('7.00');
    await press('Borclara yaz');
    await waitFor(() => expect(debt.paid_amount).toBe('15.00'));
  });

  test('never archives a business whose branches are active', async () => {
    const { customers } = await begin();
    await open(customers[2]);
    await screen.findByText('Bütün biznes');
    await press('Arxivə göndər');
    expect(phone.alerts.at(-1)?.message).toMatch(/işləyən filialları/);
    expect(customers[2].status).toBe('active');
  });

  test('archives a branch after a question, and brings it back without one', async () => {
    const { customers } = await begin();
    const answer = (nth: number) => act(async () => phone.alerts.at(-1)?.buttons?.[nth].onPress?.());
    await open(customers[36]);
    await press('Arxivə göndər');
    await answer(0);
    expect(customers[36].status).toBe('active');
    await press('Arxivə göndər');
    await answer(1);
    await press('Arxivdən qaytar');
    await waitFor(() => expect(customers[36].status).toBe('active'));
    expect(screen.queryByText('Bütün biznes')).toBeNull();
  });
});

describe('an opening debt', () => {
  const open = async () => {
    const { customers } = await begin();
    await show('debt/[id]', OpeningDebt, `/debt/${customers[1].id}`);
    await screen.findByText('Yaşa görə bölünmüş');
    return customers[1];
  };

  test('that is split sends the filled groups, each dated with its newest day', async () => {
    const customer = await open();
    const before = owed(customer).length;
    type('90 gündən çox', '12,5');
    await press('Borcu yaz');
    await waitFor(() => expect(phone.alerts.at(-1)?.title).toBe('İlkin borc yazıldı'));
    const none = { as_of: null, d0_30: null, d31_60: null, d61_90: null };
    expect(sent.at(-1)?.[1]).toEqual({ customer_id: customer.id, ...none, d90: '12.5' });
    expect(owed(customer).slice(before)).toMatchObject([{ due_date: day(-91), amount: '12.50' }]);
  });

  test('of one amount leaves the groups out, and a refusal keeps what was typed', async () => {
    const customer = await open();
    type('0–30 gün', '5');
    await press('Bir məbləğ');
    type('Məbləğ, ₼', '80');
    company.faults.next({ kind: 'status', match: 'POST /receivables', status: 409, code: 'period_closed' });
    await press('Borcu yaz');
    await screen.findByText('Bu tarixin dövrü bağlıdır. Başqa tarix seçin.');
    await press('Borcu yaz');
    await waitFor(() => expect(phone.alerts.at(-1)?.title).toBe('İlkin borc yazıldı'));
    const dates = { invoice_date: null, due_date: null };
    expect(sent.at(-1)?.[1]).toEqual({ customer_id: customer.id, amount: '80', ...dates, notes: 'Opening balance' });
  });
});

describe('an opening advance', () => {
  const route = 'manage/customers/opening-advances/[id]';
  const open = async (id: string, query = '') => {
    const Form = () => <OpeningAdvanceForm id={id} />;
    const getPathname = await show(route, Form, `/manage/customers/opening-advances/${id}${query}`);
    await screen.findByLabelText('Qeyd');
    return getPathname;
  };

  test('is checked for one amount only, then saved and posted', async () => {
    const { customers, openingAdvances } = await begin();
    await open('new', `?customer=${customers[13].id}`);
    await screen.findByText(/İndiki balans/);
    type('Məbləğ, ₼', '50');
    await press('Yoxla');
    await screen.findByText(/Avans onu bağlamır/);
    type('Qeyd', 'köhnə qəbz');
    expect(screen.queryByText('Keçirildikdən sonra')).toBeTruthy();
    type('Məbləğ, ₼', '60');
    expect(screen.queryByText('Keçirildikdən sonra')).toBeNull();
    expect(screen.queryByText(/Səhv yoxdur/)).toBeNull();
    await press('Saxla və keçir');
    await waitFor(() => expect(openingAdvances[0]).toMatchObject({ status: 'posted', amount: '60.00' }));
    expect(customers[13].advance_amount).toBe('60.00');
  });

  test('that was posted without an answer shows as posted', async () => {
    const { openingAdvances } = await begin();
    const { id } = openingAdvances.find((one) => one.status === 'draft')!;
    await open(id);
    company.faults.next({ kind: 'drop', match: `POST /customers/opening-advances/${id}/post` });
    await press('Saxla və keçir');
    await screen.findByText('Avans keçirildi.');
    expect(screen.queryByText('Saxla və keçir')).toBeNull();
  });

  test('that was posted while nobody could know is not told to be no draft any more', async () => {
    const { openingAdvances } = await begin();
    const { id } = openingAdvances.find((one) => one.status === 'draft')!;
    await open(id);
    losesAnswer(company, `${id}/post`, `GET /customers/opening-advances/${id}`, 'POST /customers/opening-advances');
    await press('Saxla və keçir');
    await screen.findByText(/hələ bilinmir/);
    company.faults.clear();
    await press('Saxla və keçir');
    await screen.findByText('Artıq yazılıb');
    await screen.findByText('Avansı ləğv et');
  });

  test('that was made without an answer is made once, and posted when that was wanted', async () => {
    const { customers, openingAdvances } = await begin();
    const count = openingAdvances.length;
    const getPathname = await open('new', `?customer=${customers[13].id}`);
    await screen.findByText(/İndiki balans/);
    type('Məbləğ, ₼', '50');
    company.faults.next({ kind: 'drop', match: 'POST /customers/opening-advances' });
    company.faults.next({ kind: 'delay', ms: 1, match: 'GET /customers/opening-advances' });
    company.faults.next({ kind: 'dead', match: 'GET /customers/opening-advances' });
    await press('Qaralama');
    await screen.findByText(/hələ bilinmir/);
    await press('Saxla və keçir');
    await waitFor(() => expect(getPathname()).toMatch(openingAdvances[0].id));
    expect(openingAdvances[0]).toMatchObject({ status: 'posted', amount: '50.00' });
    expect(openingAdvances).toHaveLength(count + 1);
  });

  test('for another customer, chosen after a lost answer, is not made before it is said who has the first', async () => {
    const { customers, openingAdvances } = await begin();
    const count = openingAdvances.length;
    await open('new', `?customer=${customers[13].id}`);
    await screen.findByText(/İndiki balans/);
    type('Məbləğ, ₼', '50');
    losesAnswer(company, '/opening-advances?post=true', 'GET /customers/opening', 'POST /customers/opening');
    await press('Saxla və keçir');
    await screen.findByText(/hələ bilinmir/);
    company.faults.clear();
    await press(/^Müştəri/);
    await press('«Ulduz» Market');
    await press('Saxla və keçir');
    await screen.findByText(new RegExp(`yazılıb: ${openingAdvances[0].doc_no} · ${customers[13].name} · 50,00 ₼`));
    expect(openingAdvances).toHaveLength(count + 1);
  });

  test('that somebody else has posted meanwhile shows as it is', async () => {
    const { openingAdvances } = await begin();
    const doc = openingAdvances.find((one) => one.status === 'draft')!;
    await open(doc.id);
    type('Qeyd', 'dəyişib');
    doc.status = 'posted';
    await press('Qaralama', -1);
    await screen.findByText('Avansı ləğv et');
    expect(screen.getByLabelText('Qeyd').props.value).toBe(doc.note);
  });

  test('that was made while its form lay under another screen is not there to be made again', async () => {
    const { customers, openingAdvances } = await begin();
    const count = openingAdvances.length;
    const getPathname = await open('new', `?customer=${customers[13].id}`);
    await screen.findByText(/İndiki balans/);
    type('Məbləğ, ₼', '50');
    company.faults.next({ kind: 'delay', ms: 50, match: 'POST /customers/opening-advances' });
    await press('Saxla və keçir');
    await act(async () => router.push('/'));
    await waitFor(() => expect(openingAdvances).toHaveLength(count + 1));
    await act(async () => {}); // the answer arrives
    await act(async () => router.back());
    await waitFor(() => expect(getPathname()).toMatch(openingAdvances[0].id));
  });

  test('that was loaded before makes no second document', async () => {
    const { openingAdvances } = await begin();
    const posted = openingAdvances.find((one) => one.status === 'posted')!;
    posted.external_ref = 'OLD-1';
    const count = openingAdvances.length;
    await open('new', `?customer=${posted.customer_id}`);
    await screen.findByText(/İndiki balans/);
    type('Məbləğ, ₼', posted.amount);
    type('Əvvəlki sistemdəki nömrə', 'OLD-1');
    posted.date = today();
    await press('Saxla və keçir');
    await screen.findByText(/Yeni sənəd yaradılmadı/);
    expect(openingAdvances).toHaveLength(count);
  });

  test('is reversed for a reason, and what it had paid is owed again', async () => {
    const { customers, openingAdvances } = await begin();
    const used = openingAdvances.find((one) => one.customer_id === customers[22].id)!;
    const debt = () => owed(customers[22]).reduce((sum, one) => sum + one.amount - one.paid_amount, 0);
    const before = debt();
    await open(used.id);
    await press('Avansı ləğv et');
    const confirm = () => screen.getAllByRole('button', { name: 'Avansı ləğv et' }).at(-1)!;
    fireEvent.changeText(screen.getByPlaceholderText('Nəyə görə ləğv edilir'), '  ');
    expect(confirm()).toBeDisabled();
    fireEvent.changeText(screen.getByPlaceholderText('Nəyə görə ləğv edilir'), ' Səhv yazılıb ');
    await act(async () => void fireEvent.press(confirm()));
    await screen.findByText('Avans ləğv edildi.');
    await screen.findByText(/Səbəb: Səhv yazılıb/);
    expect(debt()).toBeCloseTo(before + 120);
  });

  test('is only read by those who may not write it', async () => {
    const { openingAdvances } = await begin('clerk');
    await open(openingAdvances.find((one) => one.status === 'draft')!.id);
    expect(screen.queryByText('Saxla və keçir')).toBeNull();
    expect(screen.queryByText('Qaralamanı sil')).toBeNull();
    expect(screen.getByLabelText('Qeyd').props.editable).toBe(false);
  });
});

test('the open documents of a customer follow a payment', async () => {
  const { customers, receivables } = await begin('accountant');
  const [debt] = owed(customers[13]);
  receivables.splice(0, receivables.length, debt);
  await show('debts', ReceivablesScreen, '/debts');
  await press('Sənədlər');
  await screen.findByText(/640,50 ₼, ödənilib 0,00/);
  debt.paid_amount = '100.00';
  await act(async () => router.push('/'));
  await act(async () => router.back());
  await screen.findByText(/640,50 ₼, ödənilib 100,00/);
});

test('a due date moves for a reason, never to an earlier day, and the document shows the old one', async () => {
  const { customers, receivables } = await begin('accountant');
  const debt = owed(customers[13]).find((one) => one.due_date === day())!;
  receivables.splice(0, receivables.length, debt);
  await show('debts', ReceivablesScreen, '/debts');
  await press('Sənədlər');
  await screen.findByText('Bu gün ödənilməlidir');
  await press('Vaxtı uzat');
  const save = () => screen.getAllByRole('button', { name: 'Vaxtı uzat' }).at(-1)!;
  await press('Seçin');
  for (const picked of [day(-1), day()]) {
    const cell = screen.queryByLabelText(fmtDate(picked)); // yesterday may lie in another month
    if (cell) fireEvent.press(cell);
  }
  type('Səbəb', '  ');
  expect(save()).toBeDisabled();
  type('Səbəb', ' Bayram ');
  await act(async () => void fireEvent.press(save()));
  await screen.findByText(/uzadılıb/);
  expect(sent.at(-1)?.[1]).toEqual({ due_date: day(), reason: 'Bayram' });
});
