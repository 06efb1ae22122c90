import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { OneChip } from '@/ui/chipSet';
import { isWholeMonth, monthRange, parseIso } from '@/ui/days';
import { Icon } from '@/ui/icon';
import type { Dimension, PeriodFilter } from '@/ui/periodFilter';
import { StepBar } from '@/ui/stepBar';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { activeDimensions, DIMENSION_TEXT, periodText, removeDimension } from './filter';
import { FilterSheet } from './filterSheet';

type Props = { value: PeriodFilter; onChange: (filter: PeriodFilter) => void; locked?: readonly Dimension[] };

/** The period of the figures and what they are narrowed by. */
export function FilterBar({ value, onChange, locked = [] }: Props) {
  const { t, i18n } = useTranslation();
  const [open, setOpen] = useState(false);
  const now = useToday();
  const active = activeDimensions(value);
  const label = periodText(value, i18n.language);
  const free = active.filter((one) => !locked.includes(one));
  return (
    <View style={styles.bar}>
      <View style={kit.row}>
        <View style={kit.fill}>
          {isWholeMonth(value) ? (
            <StepBar
              label={label}
              names={['‹', '›']}
              next={value.from.slice(0, 7) < now.slice(0, 7)}
              onStep={(by) => onChange({ ...value, ...monthRange(parseIso(value.from) ?? new Date(), by) })}
              onPress={() => setOpen(true)}
            />
          ) : (
            <Tap onPress={() => setOpen(true)} style={[kit.card, styles.range]}>
              <Icon name="calendar-range" size={20} color={colors.primary} />
              <Text style={kit.strong} numberOfLines={1}>
                {label}
              </Text>
            </Tap>
          )}
        </View>
        <OneChip
          look="pill"
          icon="tune-variant"
          label={t('mobile.mgr.filters')}
          badge={free.length > 0 ? String(free.length) : null}
          onPress={() => setOpen(true)}
        />
      </View>
      {active.length > 0 && (
        <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={styles.chips}>
          {active.map((one) => {
            const text = `${t(DIMENSION_TEXT[one])}: ${value[`${one}_name`] || '…'}`;
            return locked.includes(one) ? (
              <View key={one} style={styles.locked}>
                <Text style={kit.muted}>{text}</Text>
              </View>
            ) : (
              <OneChip
                key={one}
                look="pill"
                icon="close"
                label={text}
                onPress={() => onChange(removeDimension(value, one))}
              />
            );
          })}
        </ScrollView>
      )}
      <FilterSheet
        visible={open}
        value={value}
        locked={locked}
        onClose={() => setOpen(false)}
        onApply={(filter) => {
          setOpen(false);
          onChange(filter);
        }}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { gap: 8 },
  range: { flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: 44, paddingHorizontal: 12 },
  chips: { gap: 8 },
  locked: {
    minHeight: 34,
    justifyContent: 'center',
    paddingHorizontal: 13,
    borderRadius: 17,
    backgroundColor: colors.chip,
  },
});
