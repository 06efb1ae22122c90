import type { Amount } from '@/core/amount';
import { shiftMonth } from '@/ui/days';
import { numberOf, roundMoney, sendDec } from '@/ui/numbers';
import type { FixedAsset } from '../assets';
import type { DisposalInput, DisposalKind, DisposalPreview, Settlement } from '../disposals';

/** A month's depreciation of an asset that is put to use with this salvage value and life, as they are typed. */
export function firstMonthly(asset: Pick<FixedAsset, 'cost' | 'opening_accumulated'>, salvage: string, life: string) {
  const months = numberOf(life);
  return months > 0 ? (numberOf(asset.cost) - numberOf(asset.opening_accumulated) - numberOf(salvage)) / months : 0;
}

/** What becomes of an asset once `added` is put into its cost and its life is longer by `months`. */
export function modernised(
  asset: Pick<FixedAsset, 'cost' | 'nbv' | 'salvage' | 'schedule'>,
  added: number,
  months: number,
) {
  const left = asset.schedule.months.filter(({ status }) => status === 'planned').length + months;
  const nbv = numberOf(asset.nbv) + added;
  return {
    cost: numberOf(asset.cost) + added,
    nbv,
    left,
    monthly: left > 0 ? (nbv - numberOf(asset.salvage)) / left : 0,
  };
}

/** How an amount is divided when some of the units leave the card. */
export function divided(amount: Amount, quantity: number, taken: number): { stays: number; goes: number } {
  const goes = quantity > 0 ? roundMoney((numberOf(amount) * taken) / quantity) : 0;
  return { stays: roundMoney(numberOf(amount) - goes), goes }; // to the qəpik, or the two would not add up
}

/** The first day after the months whose depreciation is posted, or today when that is later. */
export function disposalDay({ schedule }: Pick<FixedAsset, 'schedule'>, today: string): string {
  const posted = schedule.months.flatMap(({ period, status }) => (status === 'posted' ? [period.slice(0, 7)] : []));
  const last = posted.sort().at(-1);
  const next = last ? `${shiftMonth(last, 1)}-01` : '';
  return next > today ? next : today;
}

export type DisposalForm = {
  kind: DisposalKind;
  date: string;
  amount: string;
  settlement: Settlement;
  customer: { id: string; name: string | null; sub?: string | null } | null;
  note: string;
};

/** What was typed for a sale stays in the form of another kind, but is not sent with it. */
export function disposalBody({ kind, amount, settlement, customer, note }: DisposalForm, date: string): DisposalInput {
  const isSale = kind === 'sale';
  return {
    kind,
    disposal_date: date,
    amount_incl_vat: (isSale && sendDec(amount)) || '0',
    customer_id: (isSale && customer?.id) || null,
    settlement: isSale ? settlement : null,
    note: note.trim() || null,
  };
}

export type PostingLine = { side: 'dt' | 'kt'; account: string; amount: number };

/** The entry that a disposal makes. `paid`: the account on which a sale's price stands. */
export function disposalLines(found: DisposalPreview, isInUse: boolean, paid: string | null): PostingLine[] {
  const [gain, vat] = [numberOf(found.gain_loss), numberOf(found.vat)];
  const lines: (PostingLine | false)[] = [
    paid !== null && { side: 'dt', account: paid, amount: numberOf(found.amount_incl_vat) },
    { side: 'dt', account: '1120', amount: numberOf(found.accumulated) },
    gain < 0 && { side: 'dt', account: '5090', amount: -gain },
    { side: 'kt', account: isInUse ? '1110' : '113', amount: numberOf(found.cost) },
    vat > 0 && { side: 'kt', account: '2020', amount: vat },
    gain > 0 && { side: 'kt', account: '4090', amount: gain },
  ];
  return lines.filter((line) => line !== false);
}
