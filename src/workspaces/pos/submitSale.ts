import { ApiError, isRefusal } from '@/core/api';
import { dropJob, enqueueJob, type Kept, markJobDone, soldOnAccount } from '@/core/outbox';
import { ToldError, UnsureError } from '@/core/sendOnce';
import { drainOutbox } from '@/core/sync';
import { refreshSyncCounts, useSyncStore } from '@/core/syncStore';
import { timeLimit } from '@/core/timeLimit';
import { i18n } from '@/i18n/i18n';
import { randomUUID } from '@/platform/device';
import { round2, type SaleTotals } from './pricing';
import { getDeviceId, mustSell, shiftIsSent } from './shiftStore';
import { postSale, type Sale } from './till';

const QUICK = 4000;
const PATIENT = 15_000;

export type Tender =
  | { type: 'cash'; amount: number }
  | { type: 'card'; amount: number; cash_location_id: string | null; reference?: string }
  | { type: 'credit'; amount: number }
  | {
      type: 'partner_credit';
      amount: number;
      partner_id: string;
      term_months?: number;
      contract_no?: string;
      reference?: string;
    }
  | { type: 'internal_credit'; amount: number; months: number; rate_pct: number; first_due?: string };

export type SaleLine = {
  product_id: string;
  qty: number;
  unit_price: number;
  line_discount: number;
  vat_rate: number;
  line_total: number;
  promotion_id: string | null;
  is_gift: boolean;
  gift_reason_id: string | null;
};
export type SalePayload = {
  id: string;
  location_id: string;
  customer_id: string | null;
  points_to_redeem: number;
  subtotal: number;
  discount_total: number;
  vat_total: number;
  grand_total: number;
  change_given: number;
  device_id: string;
  client_ts: string;
  coupon_id: string | null;
  lines: SaleLine[];
  tenders: Tender[];
};

export type SaleInput = {
  /** The id under which an earlier attempt may have reached the server; a new one without it. */
  saleId?: string;
  totals: SaleTotals;
  locationId: string;
  customerId: string | null;
  customerName?: string;
  couponId: string | null;
  tenders: Tender[];
  changeGiven: number;
  /** Someone will owe this money, so the server has to agree while the cashier waits. */
  requireOnline: boolean;
  waitForServer: boolean;
};
export type SaleResult = {
  saleId: string;
  docNo: string | null;
  sent: boolean;
  /** The sale as it had gone through before, when that differs from what was asked now. */
  earlier?: Sale;
  /** Who finances that one, as far as it is known. */
  bank?: string | null;
};

/** Nothing was sent: there is no connection for it. */
export class NeedsConnectionError extends Error {
  constructor() {
    super('needs_connection');
    this.name = 'NeedsConnectionError';
  }
}

async function buildPayload(id: string, input: SaleInput): Promise<SalePayload> {
  const { totals, customerId } = input;
  const tenders = input.tenders.map((tender) => ({ ...tender, amount: round2(tender.amount) }));
  return {
    id,
    location_id: input.locationId,
    customer_id: customerId,
    points_to_redeem: customerId ? totals.usablePoints : 0,
    subtotal: totals.subtotal,
    discount_total: totals.discountTotal,
    vat_total: totals.vatTotal,
    grand_total: round2(tenders.reduce((sum, tender) => sum + tender.amount, 0)),
    change_given: Math.max(0, round2(input.changeGiven)),
    device_id: await getDeviceId(),
    client_ts: new Date().toISOString(),
    coupon_id: input.couponId,
    lines: totals.lines.map((line) => ({
      product_id: line.product.id,
      qty: line.qty,
      unit_price: line.unitPrice,
      line_discount: line.lineDiscount,
      vat_rate: line.product.vat_rate,
      line_total: line.lineTotal,
      promotion_id: line.giftReasonId ? null : line.promotionId,
      is_gift: line.giftReasonId !== null,
      gift_reason_id: line.giftReasonId,
    })),
    tenders,
  };
}

/** The sale is decided by now: a failure of the phone's own books must not look like a failed sale. */
async function settle(work: Promise<unknown>) {
  await work.catch(() => {});
  refreshSyncCounts().catch(() => {}); // counts the whole catalogue, for which nobody waits
}

/** Sells while the cashier waits for the server: the phone does not keep this sale. */
const sellNow = (payload: SalePayload, noAnswer: () => Error) =>
  timeLimit(PATIENT, (signal) => postSale(payload, signal)).catch((e) => {
    throw e instanceof ApiError ? e : noAnswer();
  });

/** Sells: at once on the server, or into the queue of this phone when there is no answer in time. */
export async function submitSale(input: SaleInput): Promise<SaleResult> {
  const saleId = input.saleId ?? randomUUID();
  const payload = await buildPayload(saleId, input);
  const shiftWaits = !(await shiftIsSent());

  if (input.requireOnline) {
    if (shiftWaits || !useSyncStore.getState().online) throw new NeedsConnectionError();
    const { doc_no } = await sellNow(payload, () => new UnsureError('unknown'));
    return { saleId, docNo: doc_no, sent: true };
  }

  mustSell();
  const kept: Kept = { about: input.customerName };
  const isKept = await enqueueJob(saleId, 'create_sale', { ...payload, kept }).then(
    () => true,
    () => false, // a full phone
  );
  const sold = (sale: Sale): SaleResult => ({
    saleId,
    docNo: sale.doc_no,
    sent: true,
    earlier: soldOnAccount(sale) ? sale : undefined,
  });
  if (!isKept) return sold(await sellNow(payload, () => new ToldError(i18n.t('mobile.pos2.not_kept'))));
  const queued = { saleId, docNo: null, sent: false };
  const drain = () => void drainOutbox().catch(() => {});
  if (!input.waitForServer || shiftWaits) {
    drain();
    return queued;
  }
  try {
    const sale = await timeLimit(QUICK, (signal) => postSale(payload, signal));
    await settle(markJobDone(saleId));
    return sold(sale);
  } catch (e) {
    if (isRefusal(e)) {
      await settle(dropJob(saleId));
      throw e;
    }
    drain();
    return queued;
  }
}
