import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { codeText } from '@/i18n/codeText';
import { i18n } from '@/i18n/i18n';
import { monthLabel } from '@/ui/days';
import { joined } from '@/ui/format';
import { sumMoney } from '@/ui/numbers';
import type { Tone } from '@/ui/theme';
import type { Hidden, NormSource } from '@/workspaces/hr/employees';
import { calculate } from './calculation';

export const RUN_TONE = {
  DRAFT: 'grey',
  CALCULATED: 'blue',
  UNDER_REVIEW: 'orange',
  APPROVED: 'green',
  PAID: 'green',
  CLOSED: 'grey',
  REOPENED: 'red',
  CANCELLED: 'grey',
} as const satisfies Record<string, Tone>;
export type RunStatus = keyof typeof RUN_TONE;
export const RUN_TYPES = ['REGULAR', 'FINAL_SETTLEMENT'] as const;
export type RunType = (typeof RUN_TYPES)[number];

/** The pay of a month. */
export type PayrollRun = {
  id: string;
  run_no: string;
  run_type: RunType;
  period_year: number;
  period_month: number;
  status: RunStatus;
  employee_count: number;
  excluded_count: number;
  total_gross: Hidden;
  total_net: Hidden;
  total_employer_cost: Hidden;
  /** What is held back from everybody. */
  total_employee_statutory: Hidden;
  /** Somebody's pay has a problem that must be solved first. */
  has_blockers: boolean;
  reopen_reason?: string | null;
};
export type PayrollResult = {
  employee_id: string;
  employee_no?: string | null;
  employee_name: string;
  base_salary: Hidden;
  gross: Hidden;
  income_tax: Hidden;
  spf_employee: Hidden;
  medical_employee: Hidden;
  unemployment_employee: Hidden;
  alimony: Hidden;
  other: Hidden;
  net_pay: Hidden;
  employer_cost: Hidden;
  /** The server's English sentences: for `payMessage`. */
  blockers: string[];
  warnings: string[];
};
/** Who is not paid with the run, and why; `detail` is for `payDetail`. */
export type PayrollExclusion = {
  employee_id: string;
  employee_name: string;
  reason_code: string;
  detail?: string | null;
};
export type PayLine = {
  kind: 'EARNING' | 'DEDUCTION' | 'EMPLOYER';
  code: string;
  /** In English. */
  label: string;
  amount: Hidden;
  formula?: string | null;
};
export type ResultDetail = PayrollResult & {
  trace: {
    base_salary: Hidden;
    norm_hours: Amount;
    norm_source: NormSource;
    hourly_rate: Hidden;
    rule_code?: string | null;
  };
  lines: PayLine[];
};

/** The sum of amounts; hidden as soon as one of them is. */
export const sumSeen = (amounts: readonly (Hidden | undefined)[]): Hidden =>
  amounts.some((one) => one == null) ? null : sumMoney(amounts);

const PATH = '/hr/payroll/runs';
const at = (id: string, end = '') => `${PATH}/${pathId(id)}${end}`;
export const fetchRuns = (signal?: AbortSignal) => api<PayrollRun[]>(PATH, { signal });
export type RunCard = { run: PayrollRun; results: PayrollResult[]; exclusions: PayrollExclusion[] };
export const fetchRun = (id: string, signal?: AbortSignal) => api<RunCard>(at(id), { signal });
export const fetchResult = (run: string, employee: string) =>
  api<ResultDetail>(at(run, `/results/${pathId(employee)}`));

/** The month of a run as YYYY-MM. */
export const monthOfRun = ({ period_year, period_month }: Pick<PayrollRun, 'period_year' | 'period_month'>) =>
  `${period_year}-${String(period_month).padStart(2, '0')}`;

/** What somebody agrees to who moves the run on or pays it. */
export const runTerms = ({ total_gross, total_net, total_employer_cost, employee_count }: PayrollRun) => [
  ...[total_gross, total_net, total_employer_cost, employee_count],
];

/** `employee_id`: for a final settlement alone. */
export type RunInput = { year: number; month: number; run_type: RunType; employee_id: string | null };
export const createRun = createsRecord({
  kind: 'payroll_run',
  forOne: true,
  of: ({ year, month }: RunInput) => `${year}-${month}`,
  list: (_, signal) => fetchRuns(signal),
  // A final settlement doesn't say whose it is: then the user is asked.
  same: (there, { year, month, run_type }) =>
    run_type === 'REGULAR' && there.run_type === run_type && there.period_year === year && there.period_month === month,
  name: (run) => {
    const month = monthLabel(`${monthOfRun(run)}-01`, i18n.language);
    return joined(run.run_no, codeText('mobile.hr2.w.pr.types.', run.run_type), month);
  },
  send: (body, signal) => post<PayrollRun>(PATH, body, { signal }),
});

export const calculateRun = (id: string) => calculate<unknown>(at(id, '/calculate'));

type Step = { id: string; action: string; body?: object };
/** `reached`: the states in which the step has been done, though the run may be further by now. */
const moves = (
  kind: string,
  reached: readonly RunStatus[],
  same: (run: PayrollRun, step: Step) => boolean = () => true,
) =>
  changesState({
    kind: `payroll_run_${kind}`,
    decides: true,
    of: ({ id }: Step) => id,
    read: fetchRun,
    reached: (there, step) => !!there && reached.includes(there.run.status) && same(there.run, step),
    send: ({ id, action, body }, signal) => post<unknown>(at(id, `/${action}`), body, { signal }),
    limit: 120_000, // the whole staff's pay is written
  });
const STEPS = {
  submit: moves('submission', ['UNDER_REVIEW']),
  cancel: moves('cancellation', ['CANCELLED']),
  approve: moves('approval', ['APPROVED']),
  close: moves('closing', ['CLOSED']),
};
export type RunStep = keyof typeof STEPS;
export const moveRun = (id: string, action: RunStep) => STEPS[action]({ id, action });

const reopen = moves(
  'reopening',
  ['REOPENED'],
  ({ reopen_reason }, { body }) => reopen_reason === (body as { reason: string }).reason,
);
/** Gives back the advances and instalments that it has taken. */
export const reopenRun = (id: string, reason: string) => reopen({ id, action: 'reopen', body: { reason } });

const pay = moves('payment', ['PAID', 'CLOSED']);
export type PaidFrom = 'bank' | 'cash';
/** After a lost answer it is only known that the run is paid, not from where and when: say no more than that. */
export const payRun = (id: string, paid_from: PaidFrom, paid_on: string) =>
  pay({ id, action: 'mark-paid', body: { paid_from, paid_on } });

// ---------------------------------------------------------------- its files

export type BankFilePreview = {
  rows: number;
  total: Hidden;
  /** Who has no bank account, and is to be paid another way. */
  missing: { name: string; net_pay: Hidden }[];
  formats: string[];
};
export const fetchBankPreview = (id: string) => api<BankFilePreview>(at(id, '/bank-file/preview'));
export const bankFilePath = (id: string, format: string) => at(id, `/bank-file${query({ format })}`);
/** What it is saved as. */
export const bankFileName = (run: Pick<PayrollRun, 'period_year' | 'period_month'>, format: string) =>
  `salary_${monthOfRun(run).replace('-', '')}_${format.toLowerCase()}.${format === 'RESPUBLIKA' ? 'txt' : 'csv'}`;
export const registerPath = (id: string) => at(id, '/register.xlsx');
export const payslipPath = (run: string, employee: string) => at(run, `/payslips/${pathId(employee)}.pdf`);

// ---------------------------------------------------------------- the year

export type StatutoryMonth = {
  month: number;
  employees: number;
  gross: Hidden;
  income_tax: Hidden;
  /** These three of employees and company together. */
  spf_total: Hidden;
  unemployment_total: Hidden;
  medical_total: Hidden;
};
export type YearRow = {
  employee_id: string;
  employee_no?: string | null;
  name: string;
  months: number;
  gross: Hidden;
  income_tax: Hidden;
  spf_employee: Hidden;
  net_pay: Hidden;
  employer_cost: Hidden;
};
const REPORTS = '/hr/payroll/reports';
export const fetchStatutoryMonths = async (year: number) =>
  (await api<{ months: StatutoryMonth[] }>(`${REPORTS}/statutory?year=${year}`)).months;
export const fetchYearToDate = (year: number) => api<YearRow[]>(`${REPORTS}/ytd?year=${year}`);
export const statutoryExcel = (year: number) => `${REPORTS}/statutory.xlsx?year=${year}`;
