import type { ComponentProps } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { DayField } from '@/ui/dayField';
import { ErrorLine } from '@/ui/errorLine';
import { Across } from '@/ui/form';
import { kit } from '@/ui/styles';
import { useToday } from '@/ui/useDay';
import { isReversed } from './form';

type DayProps = Pick<ComponentProps<typeof DayField>, 'label' | 'value' | 'onChange'>;
/** A day that may stay open. */
export const OpenDay = (day: DayProps) => (
  <DayField sheet clear after="2000-01-01" until="2099-12-31" opens={useToday()} {...day} />
);

/** The days that figures are asked for; without one they reach as far as there are any. */
export type Days = { from: string; to: string };

export function PeriodFields({ value, onChange }: { value: Days; onChange: (days: Days) => void }) {
  const { t } = useTranslation();
  const { from, to } = value;
  return (
    <>
      <Across>
        <OpenDay label={t('mgmt.from')} value={from} onChange={(day) => onChange({ from: day, to })} />
        <OpenDay label={t('mgmt.to')} value={to} onChange={(day) => onChange({ from, to: day })} />
      </Across>
      {isReversed(from, to) && <ErrorLine text={t('mobile.crm2.bad_period')} />}
      <Text style={kit.muted}>{t('mobile.crm2.camp.period_hint')}</Text>
    </>
  );
}
