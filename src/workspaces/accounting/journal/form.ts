import type { GlAccount } from '@/core/company/ledgerAccounts';
import { keysOf, newKey } from '@/core/mergeRows';
import type { Chosen } from '@/ui/listField';
import { aboveZero, amountOf, dec, isBadMoney, numberOf, roundMoney, sumMoney } from '@/ui/numbers';
import type { EntryInput, JournalEntry, JournalLine, LineInput } from '../entries';
import type { PostingError } from '../posting';

export type FormLine = {
  key: string;
  account: string;
  /** As the saved line calls it. */
  accountName?: string;
  debit: string;
  credit: string;
  description: string;
  /** By the account's slots. */
  dims: (Chosen | null)[];
  center: Chosen | null;
  project: Chosen | null;
  campaign: string | null;
};
export type FormHead = {
  /** Empty until somebody picks one: then it is the day of the save. */
  day: string;
  memo: string;
  reason: string;
};

export const blankLine = (): FormLine => ({
  key: newKey(),
  account: '',
  debit: '',
  credit: '',
  description: '',
  dims: [],
  center: null,
  project: null,
  campaign: null,
});
const chosen = (id?: string | null, name: string | null = null): Chosen | null => (id ? { id, name } : null);
const lineOf = (line: JournalLine): FormLine => ({
  ...blankLine(),
  account: line.account_id,
  accountName: `${line.account_code} · ${line.account_name}`,
  debit: aboveZero(dec(line.debit)),
  credit: aboveZero(dec(line.credit)),
  description: line.description ?? '',
  dims: [1, 2, 3].map((slot) => {
    const dim = line.dims.find((one) => one.slot === slot);
    return chosen(dim?.value_id, dim?.label);
  }),
  center: chosen(line.cost_center_id, line.cost_center_label),
  project: chosen(line.project_id, line.project_label),
  campaign: line.campaign_id ?? null,
});

export const headOf = (entry: JournalEntry | null): FormHead => ({
  day: entry?.entry_date?.slice(0, 10) ?? '',
  memo: entry?.memo ?? '',
  reason: entry?.reason ?? '',
});
export function linesOf(entry: JournalEntry | null): FormLine[] {
  const lines = entry?.lines.length ? entry.lines.map(lineOf) : [blankLine(), blankLine()];
  const keys = keysOf(lines, ({ account }) => account);
  return lines.map((line, i) => ({ ...line, key: keys[i] }));
}
/** To know a line again, but for its analytic values. */
export const lineAsSent = ({ account, debit, credit, description }: FormLine) => ({
  account,
  debit: amountOf(debit),
  credit: amountOf(credit),
  description: description.trim(),
});

/** A typed amount; one above 0 empties the other side. */
export const withAmount = (side: 'debit' | 'credit', text: string): Partial<FormLine> => ({
  ...(numberOf(text) > 0 && { [side === 'debit' ? 'credit' : 'debit']: '' }),
  [side]: text,
});

export const hasBadAmount = (lines: readonly FormLine[]) => lines.some((line) => isBadMoney(line.debit, line.credit));
const hasAmount = ({ debit, credit }: FormLine) => amountOf(debit) > 0 || amountOf(credit) > 0;
/** The numbers of the lines whose amounts would be lost for want of an account. */
export const linesWithoutAccount = (lines: readonly FormLine[]) =>
  lines.flatMap((line, i) => (!line.account && hasAmount(line) ? [i + 1] : []));

/** What can be told of an entry before it is sent. */
export function precheck(lines: readonly FormLine[], accounts: ReadonlyMap<string, GlAccount>) {
  const debit = sumMoney(lines.map((line) => amountOf(line.debit)));
  const credit = sumMoney(lines.map((line) => amountOf(line.credit)));
  const used = lines.map((line) => ({ line, account: accounts.get(line.account) }));
  const controls = used.flatMap(({ account }) => (account?.manual_posting === false ? [account.code] : []));
  return {
    debit,
    credit,
    diff: roundMoney(Math.abs(debit - credit)),
    balanced: debit > 0 && debit === credit,
    /** The control accounts among them. */
    controls: [...new Set(controls)],
    /** An analytic value that an account asks for is missing. */
    gap: used.some(({ line, account }) => account?.dimensions?.some((slot, i) => slot.required && !line.dims[i])),
  };
}

const isSent = (line: FormLine) => !!line.account && hasAmount(line);

export function bodyOf(
  { day, memo, reason }: FormHead,
  lines: readonly FormLine[],
  accounts: ReadonlyMap<string, GlAccount>,
  { action, today }: { action: EntryInput['action']; today: string },
): EntryInput {
  return {
    entry_date: day || today,
    memo: memo.trim(),
    reason: reason.trim() || null,
    action,
    lines: lines.filter(isSent).map(
      (line): LineInput => ({
        account_id: line.account,
        debit: amountOf(line.debit),
        credit: amountOf(line.credit),
        description: line.description.trim() || null,
        dims: (accounts.get(line.account)?.dimensions ?? []).map((_, i) => line.dims[i]?.id ?? null),
        cost_center_id: line.center?.id ?? null,
        project_id: line.project?.id ?? null,
        campaign_id: line.campaign,
      }),
    ),
  };
}

/** The server counts the lines that it was sent; the form also has those that were left out. */
export function onCards(errors: readonly PostingError[], lines: readonly FormLine[]): PostingError[] {
  const cards = lines.flatMap((line, i) => (isSent(line) ? [i + 1] : []));
  return errors.map((error) => (error.line ? { ...error, line: cards[error.line - 1] ?? error.line } : error));
}

/** The errors that are left when a line is removed, each on the card that it is about. */
export const withoutLine = (errors: readonly PostingError[], no: number): PostingError[] =>
  errors
    .filter(({ line }) => line !== no)
    .map((error) => (error.line && error.line > no ? { ...error, line: error.line - 1 } : error));
