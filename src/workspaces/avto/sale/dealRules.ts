import { dec, numberOf } from '@/ui/numbers';
import type { AvtoDeal, DealPayment } from '../deals';
import { DOC_KEYS, type DocKey, isOpenDeal, type PaymentKind } from '../salesKit';

// What a sale offers in the state that it is in.

const BY_BANK = ['bank_credit', 'leasing'];
const BY_MONTHS = [...BY_BANK, 'installment'];
/** Whether a bank or a leasing company pays. */
export const isByBank = (kind: string): boolean => BY_BANK.includes(kind);
export const isByMonths = (kind: PaymentKind): boolean => BY_MONTHS.includes(kind);

export const balanceOf = ({ totals }: AvtoDeal): number => numberOf(totals.balance);

/** A price that the owner has not agreed to stops the deposit and the handover. */
export const isHeldBack = ({ approval_status }: AvtoDeal): boolean =>
  approval_status === 'pending' || approval_status === 'rejected';

export const takesDeposit = ({ status }: AvtoDeal): boolean => status === 'draft';
export const takesPayments = (deal: AvtoDeal): boolean => isOpenDeal(deal.status) && balanceOf(deal) > 0;
export const canBeDelivered = (deal: AvtoDeal): boolean => balanceOf(deal) <= 0 && !isHeldBack(deal);

/** What can be done with a payment that is still to come. */
export const paymentActions = (deal: AvtoDeal, { status, kind }: DealPayment) => {
  const isPlanned = isOpenDeal(deal.status) && status === 'planned';
  return { receives: isPlanned && kind !== 'trade_in' && kind !== 'installment', deletes: isPlanned };
};

const hasBank = ({ payments }: AvtoDeal) => payments.some(({ kind }) => isByBank(kind));
export const waitsForBank = (deal: AvtoDeal): boolean => deal.documents.bank_approval === 'pending' && hasBank(deal);
/** The papers that this sale needs. */
export const papersOf = (deal: AvtoDeal): DocKey[] =>
  DOC_KEYS.filter((doc) => doc !== 'bank_approval' || hasBank(deal));

/** Whether there is a deposit that could be kept. */
export const hasDeposit = ({ payments }: AvtoDeal): boolean =>
  payments.some(({ kind, status }) => kind === 'deposit' && status === 'received');

const FREE = /^(paper|extra)/; // what is done whatever the sale costs
/** What the user agrees to: the money as it stands, since what has come in can be refunded or kept by one press. */
export const termsOf = ({ price, totals, payments }: AvtoDeal, action: string): unknown =>
  FREE.test(action) ? undefined : [price, totals.balance, payments.map(({ id, status }) => [id, status])];

/** The balance as it is typed. */
export const restOf = (deal: AvtoDeal): string => dec(deal.totals.balance);
