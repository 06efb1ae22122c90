import { day, dec, type Row, round2, sum } from '../kit';

// The books of an instalment contract: what is due when, what a payment covers, what is late today.

/** The same day some months on, or the last one of a shorter month. */
export function monthsAfter(from: string, months: number): string {
  const [year, month, date] = from.split('-').map(Number);
  const last = new Date(Date.UTC(year, month + months, 0)).getUTCDate();
  return new Date(Date.UTC(year, month - 1 + months, Math.min(date, last))).toISOString().slice(0, 10);
}

const daysSince = (date: string) => Math.max(0, Math.round((Date.parse(day()) - Date.parse(date)) / 86_400_000));

/** Equal instalments; the last one takes what rounding leaves. Interest is counted on the whole amount. */
export function schedule(principal: number, months: number, ratePct: number, firstDue: string): Row[] {
  const part = round2(principal / months);
  const interest = round2((principal * ratePct) / 100);
  return Array.from({ length: months }, (_, i) => {
    const own = i === months - 1 ? round2(principal - part * (months - 1)) : part;
    const due_date = monthsAfter(firstDue, i);
    return { id: String(i), n: i + 1, due_date, principal: own, interest, payment: round2(own + interest) };
  }).map((line) => ({ ...line, paid: 0, waived: 0 }));
}

const leftOf = (line: Row) => round2(line.payment - line.paid - line.waived);

/** Puts an amount on the oldest open instalments, on each one's interest first. */
export function cover(lines: Row[], amount: number) {
  let [rest, interest] = [amount, 0];
  for (const line of lines) {
    const part = Math.min(rest, leftOf(line));
    interest += Math.min(part, Math.max(0, line.interest - line.waived - line.paid));
    line.paid = round2(line.paid + part);
    rest = round2(rest - part);
  }
  return { principal_part: dec(amount - interest), interest_part: dec(interest) };
}

/** What ends the contract today: all of the principal, and the interest of the instalments that were due. */
export function closing(lines: Row[]) {
  const spared = lines.filter((line) => line.due_date > day() && line.paid === 0);
  return { amount: round2(sum(lines, leftOf) - sum(spared, (line) => line.interest)), spared };
}

function lineView(line: Row, ended: string | null) {
  const left = leftOf(line);
  const days_late = ended || left <= 0 ? 0 : daysSince(line.due_date);
  const open = line.paid > 0 ? 'partial' : days_late > 0 ? 'late' : 'waiting';
  const status = ended === 'returned' && left > 0 ? 'cancelled' : left > 0 ? open : 'paid';
  return { ...line, status: line.waived === line.payment ? 'waived' : status, days_late };
}

/** A contract as it stands today. */
export function contractView({ ended, ...contract }: Row): Row {
  const lines = contract.lines.map((line: Row) => lineView(line, ended));
  const open = ended ? [] : lines.filter((line: Row) => leftOf(line) > 0);
  const late = open.filter((line: Row) => line.days_late > 0);
  const interestLeft = sum(open, (line: Row) => Math.max(0, line.interest - line.waived - line.paid));
  return {
    ...contract,
    lines,
    status: ended ?? (late.length > 0 ? 'late' : 'active'),
    overdue_days: Math.max(0, ...late.map((line: Row) => line.days_late)),
    overdue_amount: dec(sum(late, leftOf)),
    next_due: open[0]?.due_date ?? null,
    next_amount: dec(open[0] ? leftOf(open[0]) : 0),
    total_left: dec(sum(open, leftOf)),
    principal_left: dec(sum(open, leftOf) - interestLeft),
    close_amount: dec(ended ? 0 : closing(contract.lines).amount),
  };
}
