import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import { pathId, query } from '@/core/paths';
import type { Hidden } from './employees';

export const PAY_KINDS = ['VACATION', 'SICK', 'EDUCATION', 'UNUSED_VACATION'] as const;
export type PayKind = (typeof PAY_KINDS)[number];
/** What an absence is paid. */
export type PayQuote = {
  /** False: it can't be priced, and `blockers` say why. */
  ok: boolean;
  amount: Hidden;
  daily_rate: Amount | null;
  basis: { rule?: 'AVERAGE' | 'SALARY' | null; months?: string[] | null } & Record<string, unknown>;
  /** The server's English sentences: for `payMessage`. */
  blockers: string[];
  warnings: string[];
  lines: { code: string; label: string; quantity: Amount; rate: Amount; amount: Hidden }[];
};

type Question = {
  kind: PayKind;
  days: string;
  /** In which it is paid, as YYYY-MM. */
  month: string;
  /** The first day of an illness. */
  leave_start?: string;
};
export const fetchPayQuote = (employee: string, { kind, days, month, leave_start }: Question) =>
  api<PayQuote>(
    `/hr/employees/${pathId(employee)}/leave-pay/quote${query({
      kind,
      days,
      year: month.slice(0, 4),
      month: Number(month.slice(5, 7)),
      leave_start: kind === 'SICK' ? leave_start : null,
    })}`,
  );
