import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { OneChip } from '@/ui/chipSet';
import { Across, ChoiceChips, Field, FieldLabel, FormSection, ToggleRow } from '@/ui/form';
import { joined, qty } from '@/ui/format';
import { ListField } from '@/ui/listField';
import { DecimalField, DigitField } from '@/ui/numberField';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { mfgErr } from '../errors';
import { fetchWorkCentersAll, WORK_CENTER_KINDS, type WorkCenter } from '../workCenters';
import { type CenterForm, hoursPerDay, toggledDay, wholeOf } from './form';

const DAYS = ['mon', 'tue', 'wed', 'thu', 'fri', 'sat', 'sun'] as const;
const SHIFTS = ['1', '2', '3'] as const;

type Props = { form: CenterForm; set: (change: Partial<CenterForm>) => void; center: WorkCenter | null };

/** A work centre: what it is, when it works, how fast, and what an hour costs. */
export function CenterFields({ form, set, center }: Props) {
  const { t } = useTranslation();
  const all = useFresh(() => fetchWorkCentersAll(), { focus: false, errorText: mfgErr });
  const none = t('mobile.mfg2.core.wc.none');
  const isHeld = form.alternative_id !== null && form.alternative_id === center?.alternative_id;
  const text = (name: 'code' | 'name' | 'location_note' | 'operators' | 'notes') => ({
    label: t(`mobile.mfg2.core.wc.${name}`),
    value: form[name],
    onChangeText: (typed: string) => set({ [name]: typed }),
  });
  const figure = (name: 'hours_per_shift' | 'machine_rate' | 'labor_rate' | 'setup_min' | 'cleanup_min') => ({
    label: t(`mobile.mfg2.core.wc.${name}`),
    value: form[name],
    onChange: (typed: string) => set({ [name]: typed }),
  });
  return (
    <>
      <FormSection icon="factory" title={t('mobile.mfg2.core.wc.sec_main')}>
        <Field required maxLength={20} autoCapitalize="characters" autoCorrect={false} {...text('code')} />
        <Field required maxLength={200} {...text('name')} />
        <Chips label={t('mobile.mfg2.core.wc.kind')}>
          <ChoiceChips
            options={WORK_CENTER_KINDS}
            selected={form.kind}
            onSelect={(kind) => set({ kind })}
            labelOf={(kind) => t(`mobile.mfg2.core.wc.kind_${kind}`)}
          />
        </Chips>
        <DigitField
          label={t('mobile.mfg2.core.wc.capacity')}
          helper={t('mobile.mfg2.core.wc.capacity_hint')}
          selectTextOnFocus
          value={String(form.capacity)}
          onChange={(typed) => set({ capacity: wholeOf(typed, 1, 999) })}
        />
        <Field {...text('location_note')} />
        <ListField
          list={all}
          captioned
          icon="factory"
          title={t('mobile.mfg2.core.wc.alternative')}
          options={[
            { id: null, label: none },
            ...(all.data ?? [])
              .filter(({ id, active }) => active && id !== center?.id)
              .map(({ id, code, name }) => ({ id, label: joined(code, name) })),
          ]}
          selectedId={form.alternative_id}
          onSelect={(alternative_id) => set({ alternative_id })}
          placeholder={(isHeld && center?.alternative_name) || '—'}
        />
        <Text style={kit.muted}>{t('mobile.mfg2.core.wc.alternative_hint')}</Text>
        <ToggleRow
          title={t(form.active ? 'mobile.mfg2.core.wc.active_yes' : 'mobile.mfg2.core.wc.inactive')}
          value={form.active}
          onChange={(active) => set({ active })}
        />
      </FormSection>
      <FormSection
        icon="calendar-clock"
        title={t('mobile.mfg2.core.wc.sec_calendar')}
        subtitle={t('mobile.mfg2.core.wc.hours_per_day', { h: qty(hoursPerDay(form)) })}
      >
        <Chips label={t('mobile.mfg2.core.wc.shifts_per_day')}>
          <ChoiceChips
            options={SHIFTS}
            selected={String(form.shifts_per_day) as (typeof SHIFTS)[number]}
            onSelect={(count) => set({ shifts_per_day: Number(count) })}
          />
        </Chips>
        <Across>
          <DecimalField {...figure('hours_per_shift')} />
          <DigitField
            label={t('mobile.mfg2.core.wc.shift_start_hour')}
            selectTextOnFocus
            value={String(form.shift_start_hour)}
            onChange={(typed) => set({ shift_start_hour: wholeOf(typed, 0, 23) })}
          />
        </Across>
        <Chips label={t('mobile.mfg2.core.wc.working_days')}>
          <View style={kit.wrap}>
            {DAYS.map((day, i) => (
              <OneChip
                key={day}
                look="block"
                role="checkbox"
                label={t(`mobile.mfg2.core.wc.day_${day}`)}
                on={form.working_days[i] === '1'}
                onPress={() => set({ working_days: toggledDay(form.working_days, i) })}
              />
            ))}
          </View>
        </Chips>
      </FormSection>
      <FormSection icon="speedometer" title={t('mobile.mfg2.core.wc.sec_perf')}>
        <Across>
          <DecimalField
            label={t('mobile.mfg2.core.wc.efficiency')}
            value={form.efficiency_pct}
            onChange={(efficiency_pct) => set({ efficiency_pct })}
          />
          <DecimalField
            label={t('mobile.mfg2.core.wc.oee_target')}
            value={form.oee_target_pct}
            onChange={(oee_target_pct) => set({ oee_target_pct })}
          />
        </Across>
        <Text style={kit.muted}>{t('mobile.mfg2.core.wc.efficiency_hint')}</Text>
        <Across>
          <DecimalField {...figure('machine_rate')} />
          <DecimalField {...figure('labor_rate')} />
        </Across>
        <Across>
          <DecimalField {...figure('setup_min')} />
          <DecimalField {...figure('cleanup_min')} />
        </Across>
        <Field multiline helper={t('mobile.mfg2.core.wc.operators_hint')} {...text('operators')} />
        <Field multiline {...text('notes')} />
      </FormSection>
    </>
  );
}

const Chips = ({ label, children }: { label: string; children: ReactNode }) => (
  <View style={{ gap: 6 }}>
    <FieldLabel>{label}</FieldLabel>
    {children}
  </View>
);
