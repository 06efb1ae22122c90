import type { TFunction } from 'i18next';
import { codeText } from '@/i18n/codeText';
import type { TextKey } from '@/i18n/keys';
import { fmtDate, joined, serverQty } from '@/ui/format';
import type { Tone } from '@/ui/theme';
import { HIDDEN, mask } from '../kit';
import type { RecordKind, RecordOf } from '../records';

/** The tabs of an employee's card. */
export const TABS = [
  'compensation',
  'contracts',
  'components',
  'bank',
  'schedule',
  'reduced',
  'alimony',
  'leave',
  'pay',
  'status',
] as const;

/** How a record is shown. */
export type Shown = {
  title: string;
  right?: string;
  pill?: { label: string; tone: Tone } | null;
  /** Not in force any more. */
  dim?: boolean;
  from?: string | null;
  until?: string | null;
  lines?: (string | null | undefined | false)[];
  pairs?: [label: TextKey, value: string | null | undefined][];
};
/** What can be done with it. */
export type RowAct = { name: 'delete' | 'deactivate' | 'end' | 'terminate'; label: TextKey; question?: TextKey };
type Tab<R> = {
  hint?: TextKey;
  /** Who may add and end such records: "pay" also has to see amounts. */
  needs: 'write' | 'pay' | null;
  show: (row: R, t: TFunction) => Shown;
  act?: (row: R) => RowAct | null;
};

/** A share of 0.155 is 15.50%. */
export const percent = (share: unknown) => `${(Number(share) * 100).toFixed(2)}%`;
/** The server's own words for why a salary or a status has changed. */
const reason = (text: string | null | undefined) => text && codeText('mobile.hr2.w.salary_reasons.', text);

const DELETE: RowAct = { name: 'delete', label: 'mobile.hr2.x.delete', question: 'mobile.hr2.w.confirm_delete' };
const END: RowAct = { name: 'end', label: 'mobile.hr2.w.end_today' };

export const RECORDS: { [K in RecordKind]: Tab<RecordOf[K]> } = {
  compensation: {
    hint: 'mobile.hr2.w.compensation_hint',
    needs: 'pay',
    show: (row) => ({
      title: mask(row.monthly_base_salary),
      ...{ from: row.effective_from, until: row.effective_to },
      lines: [reason(row.reason)],
    }),
    act: () => ({ ...DELETE, question: 'mobile.hr2.w.confirm_delete_salary' }),
  },
  contracts: {
    needs: 'write',
    show: (row) => ({
      title: joined(row.contract_no, codeText('mobile.hr2.w.types.', row.contract_type)),
      pill: {
        label: codeText('mobile.hr2.w.contract_statuses.', row.status),
        tone: row.status === 'ACTIVE' ? 'green' : 'grey',
      },
      ...{ from: row.start_date, until: row.end_date },
      pairs: [
        ['mobile.hr2.w.probation_end', row.probation_end_date && fmtDate(row.probation_end_date)],
        ['mobile.hr2.w.notice_days', String(row.notice_period_days)],
        ['mobile.hr2.w.signed_at', row.signed_at && fmtDate(row.signed_at)],
      ],
      lines: [row.notes],
    }),
    act: (row) => (row.status === 'ACTIVE' ? { name: 'terminate', label: 'mobile.hr2.w.terminate' } : null),
  },
  components: {
    needs: 'pay',
    show: (row) => ({
      title: row.component_name || '—',
      right: row.method !== 'PERCENT_OF_BASE' ? mask(row.amount) : row.percent === null ? HIDDEN : percent(row.percent),
      lines: [joined(row.component_code, row.kind ? codeText('mobile.hr2.w.kinds.', row.kind) : '—')],
      ...{ from: row.effective_from, until: row.effective_to },
    }),
    act: (row) => (row.effective_to ? null : END),
  },
  bank: {
    needs: 'pay',
    show: (row, t) => ({
      title: row.bank_name,
      pill: row.is_primary ? { label: t('mobile.hr2.w.primary'), tone: 'green' } : null,
      dim: !row.active,
      lines: [row.iban, `SWIFT: ${row.swift_bic || '—'}`],
      pairs: [['mobile.hr2.w.split', `${serverQty(row.split_percent)}%`]],
    }),
    act: (row) =>
      row.active
        ? { name: 'deactivate', label: 'mobile.hr2.w.deactivate', question: 'mobile.hr2.w.confirm_delete' }
        : null,
  },
  schedule: {
    hint: 'mobile.hr2.w.schedule_hint',
    needs: 'write',
    show: (row, t) => ({
      title: joined(row.schedule_code, row.name),
      right: codeText('mobile.hr2.w.schedule_types.', row.schedule_type),
      ...{ from: row.effective_from, until: row.effective_to },
      pairs: [
        ['mobile.hr2.w.work_days', row.work_days],
        [
          'mobile.hr2.w.hours',
          joined(
            `${row.work_start?.slice(0, 5) || '—'}–${row.work_end?.slice(0, 5) || '—'}`,
            `${serverQty(row.standard_hours_day)} ${t('mobile.hr2.w.hours_short')}`,
          ),
        ],
        [
          'mobile.hr2.w.monthly_norm',
          row.standard_hours_month == null ? t('mobile.hr2.w.use_calendar') : serverQty(row.standard_hours_month),
        ],
      ],
    }),
    act: () => DELETE,
  },
  reduced: {
    hint: 'mobile.hr2.w.reduced_hint',
    needs: 'write',
    show: (row, t) => ({
      title: codeText('mobile.hr2.w.rwt_categories.', row.category),
      ...{ from: row.effective_from, until: row.effective_to },
      pairs: [
        ['mobile.hr2.w.weekly_limit', serverQty(row.weekly_hours_limit)],
        ['mobile.hr2.w.feeding_breaks', t(row.feeding_breaks ? 'common.yes' : 'common.no')],
        ['mobile.hr2.w.order', joined(row.order_no, row.order_date && fmtDate(row.order_date)) || '—'],
      ],
    }),
    act: () => DELETE,
  },
  alimony: {
    hint: 'mobile.hr2.w.alimony_hint',
    needs: 'pay',
    show: (row) => ({
      title: row.alimony_type === 'PERCENTAGE' ? percent(row.rate) : mask(row.fixed_amount),
      ...{ from: row.effective_from, until: row.effective_to },
      pairs: [
        ['mobile.hr2.w.order', row.order_reference || '—'],
        ['mobile.hr2.w.recipient', row.recipient_name || '—'],
      ],
    }),
    act: (row) => (row.effective_to ? null : END),
  },
  status: {
    needs: null,
    show: (row) => ({
      title: codeText('mobile.hr2.w.statuses.', row.status),
      ...{ from: row.effective_from, until: row.effective_to },
      lines: [reason(row.reason)],
    }),
  },
};
