import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';
import { ChipSet } from '@/ui/chipSet';
import { FieldLabel, SearchBox } from '@/ui/form';
import { Icon } from '@/ui/icon';
import type { useShared } from '@/ui/sharedAnswer';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { useDebounced } from '@/ui/useDebounced';
import { presetDays } from '../days';
import { PM_CHANNELS, PM_COMPARISONS, type PmOptions } from '../productMargin';
import { PeriodBar } from '../report/periodBar';
import { Pick } from '../report/pick';
import { usePmFilters } from './filterStore';

const PICKS = [
  ['location_id', 'location'],
  ['category_id', 'category'],
  ['brand_id', 'brand'],
  ['rep_id', 'rep'],
  ['channel', 'channel'],
  ['customer_group', 'customer_group'],
] as const;

type Options = ReturnType<typeof useShared<PmOptions>>;

/** What the margin report is asked for. Filters in the closed panel stay in force. */
export function MarginFilters({ options }: { options: Options }) {
  const { t } = useTranslation();
  const { f, set } = usePmFilters();
  const today = useToday();
  const [open, setOpen] = useState(false);
  const [text, setText] = useState(f.search ?? '');
  const search = useDebounced(text);
  useEffect(() => {
    if (search !== (usePmFilters.getState().f.search ?? '')) set({ search });
  }, [search, set]);

  const { data } = options;
  const choices = {
    location: data?.locations,
    category: data?.categories,
    brand: data?.brands,
    rep: data?.reps,
    channel: PM_CHANNELS.map((id) => ({ id, name: t(`mobile.rep3.pm.ch.${id}`) })),
    customer_group: data?.customer_groups.map((id) => ({ id, name: id })),
  };
  return (
    <>
      <PeriodBar
        value={f}
        onChange={(days) => set(typeof days === 'string' ? presetDays(days, today) : days)}
        presets={['this_month', 'last_month']}
      />
      <FieldLabel>{t('mobile.rep3.pm.f_compare')}</FieldLabel>
      <ChipSet
        look="tint"
        options={PM_COMPARISONS}
        value={f.compare}
        onChange={(compare) => set({ compare })}
        labelOf={(compare) => t(`mobile.rep3.pm.cmp_${compare}`)}
      />
      <SearchBox placeholder={t('mobile.rep3.pm.f_search_ph')} value={text} onChangeText={setText} />
      <Tap onPress={() => setOpen(!open)} style={s.more}>
        <Text style={kit.link}>{t('mobile.rep3.more_filters')}</Text>
        <Icon name={open ? 'chevron-up' : 'chevron-down'} size={22} color={colors.primary} />
      </Tap>
      {open &&
        PICKS.map(([field, of]) => (
          <Pick
            key={of}
            label={t(`mobile.rep3.pm.f_${of}`)}
            list={of === 'channel' ? undefined : options}
            options={(choices[of] ?? []).map(({ id, name }) => ({ id, label: name }))}
            value={f[field] ?? null}
            onChange={(id) => set({ [field]: id })}
          />
        ))}
    </>
  );
}

const s = StyleSheet.create({ more: { ...kit.row, gap: 4, alignSelf: 'flex-start', minHeight: 32 } });
