import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { BottomSheet, SheetFoot } from './bottomSheet';
import { Button } from './button';
import { ChoiceChips } from './form';
import { fmtDate } from './format';
import { Icon } from './icon';
import { MonthCalendar } from './monthCalendar';
import { type PickerOption, PickerSheet } from './picker';
import { Tap } from './tap';
import { colors, fonts, TINT } from './theme';
import { useToday } from './useDay';

/** One line of chips that scrolls sideways. */
export function ChipRow({ children }: { children: ReactNode }) {
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      style={s.line}
      contentContainerStyle={s.row}
    >
      {children}
    </ScrollView>
  );
}

type FilterChipProps = { label: string; active?: boolean; onPress: () => void };

export function FilterChip({ label, active, onPress }: FilterChipProps) {
  return (
    <Tap onPress={onPress} style={[s.chip, active && s.active]}>
      <Text style={[s.label, active && s.activeLabel]} numberOfLines={1}>
        {label}
      </Text>
      <Icon name="chevron-down" size={18} color={active ? colors.primary : colors.textMuted} />
    </Tap>
  );
}

type SelectChipProps = {
  title: string;
  options: readonly PickerOption[];
  value: string | null;
  onChange: (id: string | null) => void;
  /** The id of the option that stands for all rows. */
  allId?: string | null;
};

export function SelectChip({ title, options, value, onChange, allId = null }: SelectChipProps) {
  const [open, setOpen] = useState(false);
  const chosen = value === allId ? undefined : options.find((option) => (option.id ?? null) === value);
  return (
    <>
      <FilterChip
        label={chosen ? `${title}: ${chosen.label}` : title}
        active={!!chosen}
        onPress={() => setOpen(true)}
      />
      <PickerSheet
        visible={open}
        title={title}
        options={options}
        selectedId={value}
        onSelect={(id) => {
          onChange(id);
          setOpen(false);
        }}
        onClose={() => setOpen(false)}
      />
    </>
  );
}

/** "01.05.2026 – 17.05.2026"; nothing when both ends are open. */
export function rangeLabel(from: string, to: string): string | null {
  const end = (day: string) => (day ? fmtDate(day) : '…');
  return from || to ? `${end(from)} – ${end(to)}` : null;
}

type PeriodChipProps = {
  title?: string;
  /** Both ends may be open. */
  value: { from: string; to: string };
  onChange: (period: { from: string; to: string }) => void;
};

/** Picks a range of days, and tells it. */
export function PeriodChip({ title, value, onChange }: PeriodChipProps) {
  const { t } = useTranslation();
  const [open, setOpen] = useState(false);
  const label = rangeLabel(value.from, value.to);
  return (
    <>
      <FilterChip
        label={label ?? title ?? t('mobile.sales2.f_period')}
        active={label !== null}
        onPress={() => setOpen(true)}
      />
      <DateRangeSheet
        visible={open}
        {...value}
        onApply={(from, to) => {
          setOpen(false);
          onChange({ from, to });
        }}
        onClose={() => setOpen(false)}
      />
    </>
  );
}

type DateRangeSheetProps = {
  visible: boolean;
  from: string;
  to: string;
  onApply: (from: string, to: string) => void;
  onClose: () => void;
};

export function DateRangeSheet({ visible, from, to, onApply, onClose }: DateRangeSheetProps) {
  const { t } = useTranslation();
  return (
    <BottomSheet visible={visible} title={t('mobile.sales2.f_period')} onClose={onClose}>
      <Range key={`${from} ${to}`} from={from} to={to} onApply={onApply} />
    </BottomSheet>
  );
}

const ENDS = ['from', 'to'] as const;

function Range({ from, to, onApply }: Pick<DateRangeSheetProps, 'from' | 'to' | 'onApply'>) {
  const { t } = useTranslation();
  const [days, setDays] = useState({ from, to });
  const [end, setEnd] = useState<(typeof ENDS)[number]>('from');
  const now = useToday();
  const wrong = !!days.from && !!days.to && days.from > days.to;
  return (
    <View style={s.range}>
      <ChoiceChips
        options={ENDS}
        selected={end}
        onSelect={setEnd}
        labelOf={(e) => `${t(`mobile.sales2.f_${e}`)}: ${fmtDate(days[e])}`}
      />
      <MonthCalendar
        key={end}
        after="1999-12-31"
        until="2100-12-31"
        value={days[end]}
        opens={days.from || days.to || now}
        onChange={(day) => {
          setDays({ ...days, [end]: day });
          setEnd('to');
        }}
      />
      {wrong && <Text style={s.wrong}>{t('mobile.sales2.f_range_bad')}</Text>}
      <SheetFoot>
        <View style={s.buttons}>
          <View style={s.button}>
            <Button look="soft" label={t('mobile.sales2.f_clear')} onPress={() => onApply('', '')} />
          </View>
          <View style={s.button}>
            <Button label={t('mobile.sales2.f_apply')} disabled={wrong} onPress={() => onApply(days.from, days.to)} />
          </View>
        </View>
      </SheetFoot>
    </View>
  );
}

const s = StyleSheet.create({
  line: { flexGrow: 0, marginHorizontal: -16 }, // to the edges of the screen
  row: { gap: 8, alignItems: 'center', paddingHorizontal: 16 },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    minHeight: 36,
    maxWidth: 300, // a title with two days
    paddingLeft: 14,
    paddingRight: 8,
    backgroundColor: colors.surface,
    borderWidth: 1,
    borderColor: colors.border,
    borderRadius: 18,
  },
  active: { backgroundColor: TINT.purple.bg, borderColor: TINT.purple.bg },
  label: { ...fonts.body, flexShrink: 1, fontSize: 14.5, color: colors.text },
  activeLabel: { ...fonts.bodyBold, color: colors.primary },
  range: { gap: 12 },
  wrong: { ...fonts.body, fontSize: 14, color: colors.danger },
  buttons: { flexDirection: 'row', gap: 10 },
  button: { flex: 1 },
});
