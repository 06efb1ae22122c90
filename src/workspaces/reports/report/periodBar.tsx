import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ChipSet } from '@/ui/chipSet';
import { DayField } from '@/ui/dayField';
import { ErrorLine } from '@/ui/errorLine';
import { Across } from '@/ui/form';
import { useToday } from '@/ui/useDay';
import { isInOrder, type Preset, presetDays, type ReportDays } from '../days';

/** The days of a report. Those of a preset move on at midnight. */
export function useReportDays(start: Preset) {
  const today = useToday();
  const [picked, pick] = useState<Preset | ReportDays>(start);
  return [typeof picked === 'string' ? presetDays(picked, today) : picked, pick] as const;
}

const USUAL: readonly Preset[] = ['today', '7d', '30d'];
const ANY = { sheet: true, after: '2000-01-01', until: '2099-12-31' };

type DaysProps = {
  value: ReportDays;
  onChange: (days: ReportDays) => void;
  /** What the two are called, when not simply first and last day. */
  names?: readonly [from: string, to: string];
  /** Either may be left out. */
  clear?: boolean;
};

/** The first and the last day, side by side. */
export function FromTo({ value, onChange, names, clear }: DaysProps) {
  const { t } = useTranslation();
  const [from, to] = names ?? [t('mobile.rep3.from'), t('mobile.rep3.to')];
  return (
    <Across>
      <DayField
        {...ANY}
        label={from}
        value={value.date_from}
        onChange={(date_from) => onChange({ ...value, date_from })}
        clear={clear}
      />
      <DayField
        {...ANY}
        label={to}
        value={value.date_to}
        onChange={(date_to) => onChange({ ...value, date_to })}
        clear={clear}
      />
    </Across>
  );
}

type Props = { value: ReportDays; onChange: (days: Preset | ReportDays) => void; presets?: readonly Preset[] };

/** Chooses the first and the last day of a report, or both at once. */
export function PeriodBar({ value, onChange, presets = USUAL }: Props) {
  const { t } = useTranslation();
  const today = useToday();
  const { date_from, date_to } = value;
  const isChosen = (preset: Preset) => {
    const days = presetDays(preset, today);
    return days.date_from === date_from && days.date_to === date_to;
  };
  return (
    <>
      <FromTo value={value} onChange={onChange} />
      <ChipSet
        scroll
        look="tint"
        options={presets}
        value={presets.find(isChosen)}
        onChange={onChange}
        labelOf={(preset) => t(`mobile.rep3.preset_${preset}`)}
      />
      {!isInOrder(value) && <ErrorLine text={t('mobile.rep3.bad_range')} />}
    </>
  );
}
