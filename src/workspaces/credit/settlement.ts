import { numberOf } from '@/ui/numbers';
import type { PartnerOpenCredit } from './calls';

/** What a payment of a partner comes to against the sales that it is for. */
export function compare(open: readonly PartnerOpenCredit[], unticked: ReadonlySet<string>, receivedText: string) {
  const ticked = open.filter((row) => !unticked.has(row.sale_credit_id));
  const expected = ticked.reduce((sum, row) => sum + Number(row.expected), 0);
  const received = numberOf(receivedText);
  return {
    ids: ticked.map((row) => row.sale_credit_id),
    expected,
    received,
    /** Above zero when less came than expected. */
    difference: Math.round((expected - received) * 100) / 100 || 0, // never −0
    all: open.length > 0 && ticked.length === open.length,
  };
}

/** The sales that were not there before. */
export function newIn(open: readonly PartnerOpenCredit[], before: readonly PartnerOpenCredit[]) {
  const known = new Set(before.map((row) => row.sale_credit_id));
  return open.map((row) => row.sale_credit_id).filter((id) => !known.has(id));
}
