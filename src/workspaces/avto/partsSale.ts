import { isRefusal, serverNow } from '@/core/api';
import { sharePdf } from '@/core/files';
import { askedFor, isLate, ToldError, UnsureError } from '@/core/sendOnce';
import { timeLimit } from '@/core/timeLimit';
import { i18n } from '@/i18n/i18n';
import { randomUUID } from '@/platform/device';
import { readInstant } from '@/ui/days';
import { detailOf } from '@/ui/errors';
import { fmtTime, joined, money, serverQty } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { type CounterReceipt, type CounterSale, counterSale, fetchPartSales, type PartsCustomer } from './parts';
import { type OpenSale, type PartsBasketLine, type Payment, type Try, usePartsBasket } from './partsBasket';
import { avtoPartsErr } from './partsErrors';

// The sale of the basket. It has an id of its own, under which the server books it once, however often it is sent.

const LONGEST = 30_000;
const MINUTE = 60_000;

/** What the basket comes to; the server has the last word. */
export function totalsOf(lines: readonly PartsBasketLine[], customer: PartsCustomer | null) {
  const rate = numberOf(customer?.discount_pct);
  const subtotal = lines.reduce((sum, { part, qty }) => sum + numberOf(part.prices.retail) * qty, 0);
  const discount = Math.round(subtotal * rate) / 100;
  return { rate, subtotal, discount, total: subtotal - discount };
}

const send = (sale: CounterSale) => timeLimit(LONGEST, (signal) => counterSale(sale, signal));
const startAnew = () => usePartsBasket.setState({ saleId: randomUUID(), open: null });
const nextCustomer = () => usePartsBasket.setState({ customer: null, payment: null });

/** All that may be booked under the id of a sale whose answer was lost, with the sales of its first part that may be it. */
async function triesOf(open: OpenSale): Promise<readonly Try[]> {
  if (Date.now() < open.until) throw new UnsureError('wait'); // it may come after all that there is now
  const [{ product_id, qty }] = open.sale.lines;
  const rows = await timeLimit(LONGEST, (signal) => fetchPartSales(product_id, signal)).catch((e) => {
    if (isRefusal(e)) startAnew(); // this clerk may not see them: the next press sells
    throw new UnsureError(isRefusal(e) ? 'maybe' : 'unknown');
  });
  const like = rows.filter((row) => readInstant(row.at) >= open.since && Number(row.qty) === Number(qty));
  return [...open.earlier, ...like.map((row) => ({ sale: open.sale, basket: open.basket, row }))];
}

/** Takes out what was sold. What has come into the basket meanwhile stays, and so does all of one that was emptied since. */
function settle(open: OpenSale, receipt: CounterReceipt | null, { sale, basket: from }: Omit<Try, 'row'> = open) {
  const left = ({ part, qty }: PartsBasketLine) =>
    qty - Number(sale.lines.find((line) => line.product_id === part.id)?.qty ?? 0);
  usePartsBasket.setState((basket) => {
    if (basket.open !== open) return basket; // another company's by now
    const rest = basket.lines.flatMap((line) => (left(line) > 0 ? { ...line, qty: left(line) } : []));
    return { lines: basket.saleId === from ? rest : basket.lines, saleId: randomUUID(), open: null, receipt };
  });
}

/** Tells that an earlier sale is booked, so that nobody takes it for the one on the screen. */
function settleEarlier(open: OpenSale, receipt: CounterReceipt | null, booked: Try): never {
  const { sale, row } = booked;
  settle(open, receipt, booked);
  const payment = i18n.t(`partsA.pay_${sale.payment}`);
  const what = joined(row.doc_no, receipt && money(receipt.grand_total), payment, row.customer);
  if (usePartsBasket.getState().lines.length > 0) throw new UnsureError('earlier', receipt, sale, true, what);
  nextCustomer();
  throw new ToldError(`${i18n.t('mobile.common.booked.there')}: ${what}`, true);
}

/** A server may also refuse what it has booked. Sales don't tell who made them, so the clerk is asked about each like it. */
async function mustNotBeBooked(open: OpenSale, tries: readonly Try[]) {
  for (const one of tries) {
    const { doc_no, at, customer } = one.row;
    if (await askedFor(joined(doc_no, fmtTime(at), customer))) settleEarlier(open, null, one);
  }
}

/**
 * Sells the basket once, however often it is tried. Changed after a lost answer, it is sent under the same id: has the server
 * booked the earlier one, it answers with that one's receipt.
 */
export async function sellBasket(payment: Payment): Promise<CounterReceipt> {
  const { lines, customer, saleId: basket, open: last } = usePartsBasket.getState();
  const sale: CounterSale = {
    id: last?.sale.id ?? basket,
    customer_id: customer?.id ?? null,
    payment,
    lines: lines.map(({ part, qty }) => ({ product_id: part.id, qty: String(qty) })),
  };
  usePartsBasket.setState({ payment });
  const isAgain = last?.basket === basket && JSON.stringify(last.sale) === JSON.stringify(sale);
  const earlier = last && !isAgain ? await triesOf(last) : [];
  const start = Date.now();
  const open = isAgain ? last : { sale, basket, since: serverNow() - MINUTE, until: 0, earlier };
  usePartsBasket.setState({ open });
  let receipt: CounterReceipt;
  try {
    receipt = await send(sale);
  } catch (e) {
    if (usePartsBasket.getState().open !== open) throw e; // the basket is another company's by now
    if (isRefusal(e)) {
      await mustNotBeBooked(open, isAgain ? await triesOf(open) : earlier);
      startAnew();
      throw e;
    }
    const late = isLate(e) || Date.now() - start >= LONGEST;
    usePartsBasket.setState({ open: { ...open, until: late ? Date.now() + MINUTE : open.until } });
    throw new UnsureError('unknown');
  }
  const booked = open.earlier.find(({ row }) => row.doc_no === receipt.doc_no);
  if (booked) settleEarlier(open, receipt, booked);
  settle(open, receipt);
  nextCustomer();
  return receipt;
}

/** Why it was not sold. Of parts that are kept for work orders it tells how many are free. */
export function saleErrorText(e: unknown): string {
  const { code, lines } = detailOf(e);
  if (code !== 'reserved_stock' || !Array.isArray(lines)) return avtoPartsErr(e);
  const basket = usePartsBasket.getState().lines;
  const short = lines.map(({ product_id, available }) => {
    const name = basket.find(({ part }) => part.id === product_id)?.part.name ?? '?';
    return `${name} (${i18n.t('mobile.avto.free_n', { n: serverQty(available) })})`;
  });
  return `${i18n.t('mobile.avto.reserved_stock')}: ${short.join(', ')}`;
}

export async function shareReceipt({ doc_no, pdf_path }: CounterReceipt) {
  if (!pdf_path.startsWith('/')) throw new Error('the receipt lies elsewhere'); // it would get the session's token
  await sharePdf(pdf_path, `${doc_no}.pdf`);
}
