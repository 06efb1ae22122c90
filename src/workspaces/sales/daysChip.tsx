import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { Range } from '@/ui/days';
import { DateRangeSheet, rangeLabel, SelectChip } from '@/ui/filters';

/** A usual period, or the days beside it. They stay while another period is chosen. */
export type Days<P extends string> = Range & { period: P | 'custom' };

type Props<P extends string> = {
  /** The first stands for all days. */
  periods: readonly [P, ...P[]];
  labelOf: (period: P) => string;
  value: Days<P>;
  onChange: (days: Days<P>) => void;
};

export function DaysChip<P extends string>({ periods, labelOf, value, onChange }: Props<P>) {
  const { t } = useTranslation();
  const [open, setOpen] = useState(false);
  const { period, from, to } = value;
  const chosen = period === 'custom' ? rangeLabel(from, to) : null;
  return (
    <>
      <SelectChip
        title={t('mobile.sales2.f_period')}
        options={[
          ...periods.map((id) => ({ id: id as string, label: labelOf(id) })),
          { id: 'custom', label: chosen ?? t('mobile.sales2.d_custom') },
        ]}
        value={period}
        onChange={(id) => (id === 'custom' ? setOpen(true) : onChange({ ...value, period: id as P }))}
        allId={periods[0]}
      />
      <DateRangeSheet
        visible={open}
        from={from}
        to={to}
        onApply={(first, last) => {
          setOpen(false);
          onChange({ period: first || last ? 'custom' : periods[0], from: first, to: last });
        }}
        onClose={() => setOpen(false)}
      />
    </>
  );
}
