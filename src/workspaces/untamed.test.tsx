import { screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { appOf, pressButton, startAs } from 'demo/user';
import ServiceOrder from '@/app/(app)/avto/service/order/[id]';
import Decision from '@/app/(app)/manager/approval/[type]/[id]';
import Quotation from '@/app/(app)/service/quotations/[id]';
import { initI18n } from '@/i18n/i18n';

beforeAll(() => initI18n());

/** Answers as a company's own server may: each time in other words, and with figures and links that change by themselves. */
function untame(company: Company) {
  const { fetch } = company;
  let answers = 0;
  const anew = (part: unknown): unknown => {
    const isOdd = answers % 2 === 1;
    if (typeof part === 'string') return isOdd && /^\d+\.\d+$/.test(part) ? `${part}0` : part;
    if (Array.isArray(part)) return isOdd ? part.map(anew).reverse() : part.map(anew);
    if (typeof part !== 'object' || part === null) return part;
    const fields = Object.fromEntries(Object.entries(part).map(([name, value]) => [name, anew(value)]));
    return 'qty' in part ? { ...fields, in_stock: answers, photo: `/1.jpg?sig=${answers}` } : fields;
  };
  company.fetch = async (request) => {
    const answer = await fetch(request);
    if (request.method !== 'GET' || !answer.ok) return answer;
    answers++;
    return Response.json(anew(await answer.json()));
  };
}

const screens = {
  'avto/service/order/[id]': ServiceOrder,
  'manager/approval/[type]/[id]': Decision,
  'service/quotations/[id]': Quotation,
};
const isIssued = expect.arrayContaining([expect.objectContaining({ issued_qty: '2.000' })]);

type Colleague = (record: Row) => void;
const discount: Colleague = (quote) => void (quote.discount_amount = '5.00');
const anotherPart: Colleague = ({ parts }) => void (parts.at(-1).name = 'Başqa filtr');
const fewer: Colleague = ({ lines }) => void (lines[0].qty = '1.000');

test.each<[person: string, path: string, button: string, table: string, now: object, change: Colleague, then: object]>([
  ['owner', 'service/quotations/', 'Təsdiqlə', 'serviceQuotes', { status: 'sent' }, discount, { status: 'approved' }],
  ['car-adviser', 'avto/service/order/', 'Ver', 'workOrders', { wo_no: 'NR-2404' }, anotherPart, { parts: isIssued }],
  [
    'owner',
    'manager/approval/deposit_return/',
    'Təsdiqlə',
    'depositReturns',
    { status: 'pending' },
    fewer,
    { status: 'approved' },
  ],
])('the %s reads on %s what a colleague has changed, not how the server writes the same', async (...all) => {
  const [person, path, button, table, now, change, then] = all;
  const company = await startAs(person);
  const isMeant = (row: Row) => Object.entries(now).every(([name, value]) => row[name] === value);
  const record = company.tables[table].find(isMeant)!;
  untame(company);
  appOf(screens)(`/${path}${record.id}`);
  await screen.findAllByRole('button', { name: button });
  change(record);
  await pressButton(button);
  await screen.findByText(/^Bu arada dəyişib/);
  expect(record).not.toMatchObject(then);
  await pressButton(button);
  await waitFor(() => expect(record).toMatchObject(then));
});
