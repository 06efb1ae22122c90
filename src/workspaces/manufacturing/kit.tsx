import type { ComponentProps, ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import type { Amount } from '@/core/amount';
import { Bin } from '@/ui/bin';
import { Button } from '@/ui/button';
import { Across, ChoiceChips, Field } from '@/ui/form';
import { NONE, writeNumber } from '@/ui/format';
import { DecimalField } from '@/ui/numberField';
import { numberOf } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import { Track } from '@/ui/track';
import { HORIZONS, type Horizon } from './mps';

/** "72.5%" */
export const pct = (value: Amount | null | undefined): string =>
  value === null || value === undefined || value === '' ? NONE : `${writeNumber(Number(value), { decimals: 1 })}%`;

type Goal = { target?: Amount | null; load?: boolean };
/** Of a load, where more is worse, or of a result against its target, where less is. */
export function pctColor(value: Amount | null, { target, load }: Goal = {}): string {
  if (value === null) return colors.border;
  const share = Number(value);
  if (load) return share > 100 ? colors.danger : share > 85 ? TINT.orange.fg : TINT.green.fg;
  const [reached, goal] = [Math.min(Math.max(share, 0), 100), Number(target ?? 0)];
  if (target === undefined || target === null || reached >= goal) return TINT.green.fg;
  return reached < goal * 0.8 ? colors.danger : TINT.orange.fg;
}

/** A bar of so many percent, with a mark at the target. */
export const PctBar = ({ value, ...goal }: Goal & { value: Amount | null }) => (
  <Track
    share={numberOf(value) / 100}
    color={pctColor(value, goal)}
    mark={goal.target === undefined || goal.target === null ? undefined : Number(goal.target) / 100}
  />
);

type HorizonProps = { value: Horizon; onChange: (weeks: Horizon) => void };
/** How many weeks are planned ahead. */
export function HorizonChips({ value, onChange }: HorizonProps) {
  const { t } = useTranslation();
  return (
    <ChoiceChips
      options={HORIZONS.map(String)}
      selected={String(value)}
      onSelect={(weeks) => onChange(Number(weeks) as Horizon)}
      labelOf={(weeks) => t('mobile.mfg2.pln.mps.n_weeks', { count: Number(weeks) })}
    />
  );
}

export type SpecForm = { key: string; name: string; min: string; max: string; unit: string };
type SpecProps = {
  spec: SpecForm;
  set: (change: Partial<SpecForm>) => void;
  onRemove: () => void;
  /** Below the limits: what was measured. */
  children?: ReactNode;
};
/** What is measured, its limits and its unit. */
export function SpecFields({ spec, set, onRemove, children }: SpecProps) {
  const { t } = useTranslation();
  const limit = (name: 'min' | 'max'): ComponentProps<typeof DecimalField> => ({
    label: t(`mobile.mfg2.qual.${name}`),
    value: spec[name],
    onChange: (text) => set({ [name]: text }),
    minus: true,
  });
  return (
    <>
      <View style={kit.row}>
        <View style={kit.fill}>
          <Field
            accessibilityLabel={t('mobile.mfg2.qual.spec_name_ph')}
            placeholder={t('mobile.mfg2.qual.spec_name_ph')}
            value={spec.name}
            onChangeText={(name) => set({ name })}
          />
        </View>
        <Bin name={t('common.delete')} onPress={onRemove} />
      </View>
      <Across>
        <DecimalField {...limit('min')} />
        <DecimalField {...limit('max')} />
        <Field label={t('mobile.mfg2.qual.unit')} value={spec.unit} onChangeText={(unit) => set({ unit })} />
      </Across>
      {children}
    </>
  );
}

/** Adds another one. */
export const AddSpec = ({ onPress }: { onPress: () => void }) => {
  const { t } = useTranslation();
  return <Button look="soft" tone="grey" icon="plus" label={t('mobile.mfg2.qual.add_spec')} onPress={onPress} />;
};
