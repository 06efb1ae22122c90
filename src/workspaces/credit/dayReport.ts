import { textOf } from '@/i18n/i18n';
import { dmy } from '@/ui/days';
import type { CreditDayReport, CreditDayRow, CreditDaySale } from './calls';

const KINDS = ['cash_card', 'nisye', 'internal', 'total'];

export const groupLabel = ({ kind, partner_name, term_months }: CreditDayRow): string =>
  KINDS.includes(kind)
    ? textOf(`mobile.kredit4.day.${kind}`)
    : `${partner_name ?? ''} · ${textOf('mobile.kredit4.months', { count: term_months ?? 0 })}`;

export const periodText = ({ date_from, date_to }: CreditDayReport): string =>
  [...new Set([date_from, date_to])].map(dmy).join(' – ');

export type DayEntry = { key: string; group: CreditDayRow; sale?: CreditDaySale };

/** What the list shows: every group, and below the open one its sales. */
export const dayEntries = ({ rows, sales }: CreditDayReport, open: string | null): DayEntry[] =>
  rows.flatMap((group) => [
    { key: group.key, group },
    ...(group.key === open ? sales : [])
      .filter((sale) => sale.key === open)
      .map((sale) => ({ key: `${group.key} ${sale.sale_id}`, group, sale })),
  ]);

/** What a record without a name or a number is called. */
export const shortId = (id: string) => id.slice(0, 8);
