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
import {
  type CounterReceipt,
  type CounterSale,
  counterSale,
  fetchPartSales,
  type PartSale,
  type PartsCustomer,
} from './parts';
import { type OpenSale, type PartsBasketLine, type Payment, usePartsBasket } from './partsBasket';
import { avtoPartsErr } from './partsErrors';

// The sale of the basket. It has an id of its own, so that it can be sent again as it is; a changed one can't.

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

/**
 * Looks for a sale whose answer was lost. Sales don't tell who made them, so the clerk is asked about each like it. `others`
 * are those that he has said no to.
 */
async function findBooked({ sale, since }: OpenSale) {
  const [{ product_id, qty }] = sale.lines;
  const rows = await timeLimit(LONGEST, (signal) => fetchPartSales(product_id, signal)).catch((e) => {
    if (isRefusal(e)) startAnew(); // this clerk may not see them: the next press sells
    throw new UnsureError(isRefusal(e) ? 'maybe' : 'unknown');
  });
  const like = rows.filter((row) => readInstant(row.at) >= since && Number(row.qty) === Number(qty));
  for (const found of like) {
    if (await askedFor(joined(found.doc_no, fmtTime(found.at), found.customer))) return { found, others: [] };
  }
  return { found: null, others: like };
}

/** Takes out what was sold. What has come into the basket meanwhile stays, and so does all of one that was emptied since. */
function settle(open: OpenSale, receipt: CounterReceipt | null, { id, lines: sold } = open.sale) {
  const left = ({ part, qty }: PartsBasketLine) =>
    qty - Number(sold.find((line) => line.product_id === part.id)?.qty ?? 0);
  usePartsBasket.setState((basket) => {
    if (basket.open !== open) return basket; // another company's by now
    const rest = basket.lines.flatMap((line) => (left(line) > 0 ? { ...line, qty: left(line) } : []));
    return { lines: basket.saleId === id ? rest : basket.lines, saleId: randomUUID(), open: null, receipt };
  });
}

/** Tells that an earlier sale is booked, so that nobody takes it for the one on the screen. */
function tellEarlier(sale: CounterSale, receipt: CounterReceipt | null, { doc_no, customer }: PartSale): never {
  const payment = i18n.t(`partsA.pay_${sale.payment}`);
  const what = joined(receipt?.doc_no ?? doc_no, receipt && money(receipt.grand_total), payment, customer);
  if (usePartsBasket.getState().lines.length > 0) throw new UnsureError('earlier', receipt, sale, true, what);
  nextCustomer();
  throw new ToldError(`${i18n.t('mobile.common.booked.there')}: ${what}`, true);
}

/** Throws when the sale is booked, or still may be. Gives those like it that are not this clerk's. */
async function mustNotBeBooked(open: OpenSale): Promise<readonly PartSale[]> {
  const { found, others } = await findBooked(open);
  if (!found && Date.now() < open.until) throw new UnsureError('wait');
  if (!found) return others;
  // Sent again as it was, it gives its receipt. A server may also refuse what it has booked.
  const receipt = await send(open.sale).catch((e) => (isRefusal(e) ? null : Promise.reject(e)));
  settle(open, receipt);
  return tellEarlier(open.sale, receipt, found);
}

/** Sells the basket once, however often it is tried. Once it has changed, an earlier try must not be booked. */
export async function sellBasket(payment: Payment): Promise<CounterReceipt> {
  const { lines, customer, saleId, open: last } = usePartsBasket.getState();
  const sale: CounterSale = {
    id: saleId,
    customer_id: customer?.id ?? null,
    payment,
    lines: lines.map(({ part, qty }) => ({ product_id: part.id, qty: String(qty) })),
  };
  usePartsBasket.setState({ payment });
  const isAgain = last !== null && JSON.stringify(last.sale) === JSON.stringify(sale);
  const others = last && !isAgain ? await mustNotBeBooked(last) : [];
  const start = Date.now();
  const open = isAgain ? last : { sale, since: serverNow() - MINUTE, until: 0 };
  usePartsBasket.setState({ open });
  let receipt: CounterReceipt;
  try {
    receipt = await send(sale);
  } catch (e) {
    if (usePartsBasket.getState().open !== open) throw e; // the basket is another company's by now
    if (isRefusal(e)) {
      if (isAgain) await mustNotBeBooked(open);
      startAnew();
      throw e;
    }
    const late = isLate(e) || Date.now() - start >= LONGEST;
    usePartsBasket.setState({ open: { ...open, until: late ? Date.now() + MINUTE : open.until } });
    throw new UnsureError('unknown');
  }
  const known = others.find(({ doc_no }) => doc_no === receipt.doc_no);
  if (last && known) {
    settle(open, receipt, last.sale); // it was the clerk's after all: the server knows its id, and has sold nothing more
    return tellEarlier(last.sale, receipt, known);
  }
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
