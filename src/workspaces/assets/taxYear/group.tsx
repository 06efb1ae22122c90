import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { joined, unbroken } from '@/ui/format';
import { DecimalField, MoneyField } from '@/ui/numberField';
import { dec, numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts } from '@/ui/theme';
import type { TaxGroup } from '../taxBook';
import { amt, cardPath, percent, taxGroupName } from '../texts';
import { type Inputs, isBad } from './rules';

type FiguresProps = { group: TaxGroup; year: number; open: boolean; unsaved: boolean; onPress: () => void };

/** How the value of a group goes through the year. */
export function GroupFigures({ group, year, open, unsaved, onPress }: FiguresProps) {
  const { t } = useTranslation();
  const { rate, max_effective: most } = group;
  return (
    <View style={styles.part}>
      <Pair
        bold="both"
        label={taxGroupName(group.group)}
        value={unsaved ? <Pill tone="orange" label={t('mobile.fa3.tb.unsaved')} /> : ''}
        open={open}
        onPress={onPress}
      />
      <Pair
        label={joined(t('mobile.fa3.tb.opening'), codeText('mobile.fa3.tb.src.', group.opening_source))}
        value={amt(group.opening)}
      />
      <Pair label={t('mobile.fa3.tb.additions')} value={amt(group.additions)} />
      <Pair label={t('mobile.fa3.tb.disposals')} value={amt(group.disposals)} />
      <Pair label={t('mobile.fa3.tb.repairs_over')} value={amt(group.repairs_over_limit)} />
      <Pair label={t('mobile.fa3.tb.base')} value={amt(group.base)} />
      <Pair
        label={t('mobile.fa3.tb.rate')}
        value={percent(rate) + (numberOf(rate) < numberOf(most) ? ` (max ${percent(most)})` : '')}
      />
      <Pair bold="both" label={t('mobile.fa3.depreciation')} value={amt(group.depreciation)} />
      <Pair label={t('mobile.fa3.tb.cf')} value={amt(group.carry_forward_out)} />
      <Pair label={t('mobile.fa3.tb.closing', { year: year + 1 })} value={amt(group.closing)} />
    </View>
  );
}

type ChoiceProps = {
  group: TaxGroup;
  inputs: Inputs;
  /** Missing for those who only read. */
  onChange?: (change: Partial<Inputs>) => void;
  busy: boolean;
  onSave: () => Promise<unknown>;
};

/** Where the figures come from, and what is decided about them. */
export function GroupChoice({ group, inputs, onChange, busy, onSave }: ChoiceProps) {
  const { t } = useTranslation();
  const most = percent(group.max_effective);
  const notes = joined(
    t('mobile.fa3.tb.repair_line', {
      repairs: amt(group.repairs),
      pct: percent(group.repair_limit_pct),
      opening: amt(group.opening),
      limit: amt(group.repair_limit),
      over: amt(group.repairs_over_limit),
    }),
    numberOf(group.carry_forward_in) > 0 && t('mobile.fa3.tb.cf_in', { v: amt(group.carry_forward_in) }),
    numberOf(group.negative_income) > 0 && `${t('mobile.fa3.tb.negative_income')}: ${amt(group.negative_income)}`,
  );
  return (
    <View style={[styles.part, styles.choice]}>
      <Text style={kit.muted}>{unbroken(notes)}</Text>
      {onChange && (
        <>
          <DecimalField
            label={t('mobile.fa3.tb.rate_choice', { max: most })}
            placeholder={dec(group.max_effective)}
            value={inputs.rate}
            onChange={(rate) => onChange({ rate })}
          />
          <MoneyField label={t('mobile.fa3.tb.cf_used')} value={inputs.used} onChange={(used) => onChange({ used })} />
          {group.opening_source !== 'previous_year' && (
            <MoneyField
              label={t('mobile.fa3.tb.opening_manual')}
              value={inputs.opening}
              onChange={(opening) => onChange({ opening })}
            />
          )}
          <Button label={t('common.save')} busy={busy} disabled={isBad(inputs)} onPress={onSave} />
        </>
      )}
    </View>
  );
}

/** An asset of the group, with its part of what the group comes to. */
export function GroupAsset({ asset }: { asset: TaxGroup['assets'][number] }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { pathname, params } = cardPath(asset.id);
  const open = () => router.navigate({ pathname, params: { ...params, tab: 'tax' } });
  const isCard = asset.kind === 'card';
  const sums = joined(
    `${t('mobile.fa3.tb.share')}: ${amt(asset.share)}`,
    `${t('mobile.fa3.tb.closing_short')}: ${amt(asset.closing)}`,
  );
  return (
    <Tap onPress={isCard ? open : undefined} style={styles.asset}>
      <Text style={styles.number}>{isCard ? asset.asset_no : t('mobile.fa3.tb.legacy')}</Text>
      <Text style={kit.text}>{asset.name}</Text>
      <Text style={kit.muted}>{unbroken(sums)}</Text>
    </Tap>
  );
}

const styles = StyleSheet.create({
  part: { paddingVertical: 8 },
  choice: { gap: 12 },
  asset: { gap: 1, paddingVertical: 8 },
  number: { ...fonts.mono, fontSize: 13, color: colors.textMuted },
});
