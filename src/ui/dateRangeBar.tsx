import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ChipSet } from './chipSet';
import { DayField } from './dayField';
import { addDays, parseIso, type Range } from './days';
import { Across } from './form';
import { periodRange } from './periods';
import { useToday } from './useDay';

const valid = (day: string | undefined) => (day && parseIso(day) ? day : undefined);

/** The days of a report: those of this month until others are chosen, and today also after midnight. */
export function useRange(given: Partial<Range> = {}) {
  const month = periodRange('month', useToday());
  const [picked, pick] = useState(given);
  return [{ from: valid(picked.from) ?? month.from, to: valid(picked.to) ?? month.to }, pick] as const;
}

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
        scroll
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
