import { ApiError, isRefusal } from '@/core/api';
import { sharePdf } from '@/core/files';
import { lookNow, UnsureError } from '@/core/sendOnce';
import { timeLimit } from '@/core/timeLimit';
import { i18n } from '@/i18n/i18n';
import { randomUUID } from '@/platform/device';
import { detailOf } from '@/ui/errors';
import { joined, money, serverQty } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { type CounterReceipt, type CounterSale, counterSale, fetchPartSales, type PartsCustomer } from './parts';
import { type OpenSale, type PartsBasketLine, type Payment, usePartsBasket } from './partsBasket';
import { avtoPartsErrorText } from './partsErrors';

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
const salesOf = (part: string) => lookNow((signal) => fetchPartSales(part, signal));
const isForbidden = (e: unknown) => e instanceof ApiError && e.status === 403;

/** The numbers of a part's sales; null for a seller who may not see them. */
const salesBefore = (part: string) =>
  salesOf(part).then(
    (rows) => rows.map((row) => row.doc_no),
    (e) => (isForbidden(e) ? null : Promise.reject(e)),
  );

const MOST = 5; // parts tell one sale from another
/** Whether a sale whose answer was lost seems to be booked: a new one has the same parts. */
async function isBooked({ sale, customer }: OpenSale, before: readonly string[]) {
  const found = await Promise.all(
    sale.lines
      .slice(0, MOST)
      .map(async ({ product_id, qty }) =>
        (await salesOf(product_id))
          .filter((row) => Number(row.qty) === Number(qty) && (row.customer || null) === customer)
          .map((row) => row.doc_no),
      ),
  );
  return found[0].some((no) => !before.includes(no) && found.every((numbers) => numbers.includes(no)));
}

/** The receipt of an earlier sale, sent again as it was; null when it was never booked, but refused now. */
const receiptOf = (sale: CounterSale) => send(sale).catch((e) => (isRefusal(e) ? null : Promise.reject(e)));
const startAnew = () => {
  const saleId = randomUUID();
  usePartsBasket.setState({ saleId, open: null });
  return saleId;
};

/** Takes out what was sold, once. What has come into the basket meanwhile stays. */
function settle(sold: CounterSale, receipt: CounterReceipt) {
  if (usePartsBasket.getState().saleId !== sold.id) return;
  const left = ({ part, qty }: PartsBasketLine) =>
    qty - Number(sold.lines.find((line) => line.product_id === part.id)?.qty ?? 0);
  usePartsBasket.setState(({ lines }) => ({
    lines: lines.flatMap((line) => (left(line) > 0 ? { ...line, qty: left(line) } : [])),
    saleId: randomUUID(),
    open: null,
    receipt,
  }));
}

/** The next sale is another customer's. */
function done(receipt: CounterReceipt) {
  usePartsBasket.setState({ customer: null, payment: null });
  return receipt;
}

/** Sells the basket. Was an earlier one booked whose answer was lost, it gets that one's receipt, and nothing more is sold. */
export async function sellBasket(payment: Payment): Promise<CounterReceipt> {
  const { lines, customer, saleId, open } = usePartsBasket.getState();
  const sale: CounterSale = {
    id: saleId,
    customer_id: customer?.id ?? null,
    payment,
    lines: lines.map(({ part, qty }) => ({ product_id: part.id, qty: String(qty) })),
  };
  usePartsBasket.setState({ payment });
  const isSame = open !== null && JSON.stringify(open.sale) === JSON.stringify(sale);
  if (open && !isSame) {
    if (!open.before) {
      startAnew();
      throw new UnsureError('maybe');
    }
    if (await isBooked(open, open.before).catch(() => Promise.reject(new UnsureError('unknown')))) {
      const receipt = await receiptOf(open.sale);
      if (receipt) {
        settle(open.sale, receipt);
        if (usePartsBasket.getState().lines.length === 0) return done(receipt);
        throw new UnsureError('earlier', receipt, open.sale, true, joined(receipt.doc_no, money(receipt.grand_total)));
      }
      sale.id = startAnew(); // what was found is a colleague's
    } else if (Date.now() < open.until) throw new UnsureError('wait');
  }
  const before = isSame ? open.before : await salesBefore(sale.lines[0].product_id);
  const start = Date.now();
  try {
    const receipt = await send(sale);
    settle(sale, receipt);
    return done(receipt);
  } catch (e) {
    if (usePartsBasket.getState().saleId !== sale.id) throw e; // the basket is another company's by now
    if (isRefusal(e)) {
      startAnew();
      throw e;
    }
    const isLate = Date.now() - start >= LONGEST || (e instanceof ApiError && [408, 504].includes(e.status));
    const until = isLate ? Date.now() + MINUTE : 0;
    usePartsBasket.setState({ open: { sale, customer: customer?.name ?? null, before, until } });
    throw new UnsureError('unknown');
  }
}

/** Why it was not sold. Of parts that are kept for work orders it tells how many are free. */
export function saleErrorText(e: unknown): string {
  const { code, lines } = detailOf(e);
  if (code !== 'reserved_stock' || !Array.isArray(lines)) return avtoPartsErrorText(e);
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
