import { useTranslation } from 'react-i18next';
import type { Amount } from '@/core/amount';
import { ChipSet } from '@/ui/chipSet';
import { DayField } from '@/ui/dayField';
import { addDays, monthLabel, type Range, shiftMonth } from '@/ui/days';
import { errorText } from '@/ui/errors';
import { Across } from '@/ui/form';
import { writeNumber } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { periodRange } from '@/ui/periods';
import type { PickerOption } from '@/ui/picker';
import { StepBar } from '@/ui/stepBar';
import { useToday } from '@/ui/useDay';
import type { GlAccount } from './accounts';
import type { CampaignOption } from './charges';

/** Four decimals after a comma, in every language. */
export const fmtRate = (rate: Amount | null | undefined) =>
  rate === null || rate === undefined || rate === '' ? '' : writeNumber(numberOf(rate), { decimals: 4, mark: ',' });

/** The text of a refusal's code in one of these sections of texts; else the server's own. A load names no action. */
export const errorIn =
  (...sections: string[]) =>
  (e: unknown, action?: string) =>
    errorText(e, {
      keys: (code) => sections.map((section) => `${section}.${code}`),
      none: action ? 'mobile.mgmt.save_failed' : 'mobile.mgmt.load_failed',
    });
export const finErr = errorIn('mobile.fin2.err');
export const partyErr = errorIn('mobile.fin2.cp.err', 'mobile.fin2.err');
/** For what becomes of a customer's payment, also of one that is split over branches. */
export const paymentErr = errorIn('mobile.cust3.br.err', 'mobile.fin2.err');

// ---------------------------------------------------------------- choices

/** The choices, and the document's own one when the list lacks it: an inactive or a closed one, or one further on. */
export const withOwn = (options: readonly PickerOption[], id: string | null | undefined, label?: string | null) =>
  !id || options.some((option) => option.id === id) ? [...options] : [...options, { id, label: label || '—' }];

export const accountOptions = (accounts: readonly Pick<GlAccount, 'id' | 'code' | 'name'>[] | null): PickerOption[] =>
  (accounts ?? []).map(({ id, code, name }) => ({ id, label: `${code} · ${name}` }));

export const campaignOptions = (campaigns: readonly CampaignOption[] | null, none = '—'): PickerOption[] => [
  { id: null, label: none },
  ...(campaigns ?? []).map(({ id, doc_no, name }) => ({ id, label: `${doc_no} · ${name}` })),
];

// ---------------------------------------------------------------- periods

const PRESETS = ['today', 'month', 'last_month'] as const;

/** The days of a report: a usual period, or a first and a last day. */
export function DateRangeBar({ value, onChange }: { value: Range; onChange: (range: Range) => void }) {
  const { t } = useTranslation();
  const now = useToday();
  const rangeOf = (preset: string) => periodRange(preset, now);
  const { from, to } = value;
  const chosen = PRESETS.find((preset) => rangeOf(preset).from === from && rangeOf(preset).to === to);
  const end = { sheet: true, until: '2099-12-31' };
  return (
    <>
      <ChipSet
        options={PRESETS}
        value={chosen}
        onChange={(preset) => onChange(rangeOf(preset))}
        labelOf={(preset) => t(`mobile.activity.p_${preset}`)}
        look="tint"
      />
      <Across>
        <DayField
          {...end}
          label={t('mobile.activity.from')}
          value={from}
          after="2000-01-01"
          onChange={(day) => onChange(day > to ? { from: day, to: day } : { from: day, to })}
        />
        <DayField
          {...end}
          label={t('mobile.activity.to')}
          value={to}
          after={addDays(from, -1)}
          onChange={(day) => onChange({ from, to: day })}
        />
      </Across>
    </>
  );
}

/** `period`: YYYY-MM. */
export function MonthStepper({ period, onChange }: { period: string; onChange: (period: string) => void }) {
  const { i18n } = useTranslation();
  return (
    <StepBar label={monthLabel(`${period}-01`, i18n.language)} onStep={(by) => onChange(shiftMonth(period, by))} />
  );
}

export const YearStepper = ({ year, onChange }: { year: number; onChange: (year: number) => void }) => (
  <StepBar label={String(year)} onStep={(by) => onChange(year + by)} />
);
