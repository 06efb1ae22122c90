import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { fetchLocations } from '@/core/company/places';
import { ChoiceChips, Field, FieldLabel, FormSection, ToggleRow } from '@/ui/form';
import { ListField } from '@/ui/listField';
import { DecimalField } from '@/ui/numberField';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { mfgErr } from '../errors';
import { COSTING_METHODS } from '../settings';
import { ACCOUNTS, FLOOR, PLACES, POLICIES, SCRAP, type SettingsForm } from './form';

type Props = { form: SettingsForm; set: (change: Partial<SettingsForm>) => void };
const namesOf = <N extends string>(table: Record<N, unknown>) => Object.keys(table) as N[];

/** How the company produces: places, rules, costs, accounts and the shop floor. */
export function SettingsSections({ form, set }: Props) {
  const { t } = useTranslation();
  const toggles = <N extends keyof typeof POLICIES | keyof typeof SCRAP | keyof typeof FLOOR>(
    table: Record<N, (typeof POLICIES & typeof SCRAP & typeof FLOOR)[N]>,
  ) =>
    namesOf(table).map((name) => (
      <ToggleRow
        key={name}
        title={t(`mobile.mfg4.settings.${table[name]}`)}
        value={form[name]}
        onChange={(on) => set({ [name]: on })}
      />
    ));
  return (
    <>
      <FormSection
        icon="power"
        title={t('mobile.mfg4.settings.enable')}
        subtitle={t('mobile.mfg4.settings.enable_hint')}
      >
        <ToggleRow
          title={t('mobile.mfg4.settings.enable')}
          value={form.enabled}
          onChange={(enabled) => set({ enabled })}
        />
      </FormSection>
      <Places form={form} set={set} />
      <FormSection icon="clipboard-check-outline" title={t('mobile.mfg4.settings.policies')}>
        {toggles(POLICIES)}
      </FormSection>
      <FormSection icon="cash" title={t('mobile.mfg4.settings.costing')}>
        <Chips label={t('mobile.mfg4.settings.costing_method')}>
          <ChoiceChips
            options={COSTING_METHODS}
            selected={form.costing_method}
            onSelect={(costing_method) => set({ costing_method })}
            labelOf={(method) => t(`mobile.mfg4.settings.costing_m.${method}`)}
          />
        </Chips>
        {toggles(SCRAP)}
        <Chips label={t('mobile.mfg4.settings.rejected_policy')}>
          <ChoiceChips
            options={['spread', 'expense'] as const}
            selected={form.rejected_cost_policy}
            onSelect={(rejected_cost_policy) => set({ rejected_cost_policy })}
            labelOf={(policy) => t(`mobile.mfg4.settings.rejected_${policy}`)}
          />
          <Text style={kit.muted}>{t(`mobile.mfg4.settings.rejected_${form.rejected_cost_policy}_hint`)}</Text>
        </Chips>
        {(['overhead_pct', 'overhead_per_hour'] as const).map((name) => (
          <DecimalField
            key={name}
            label={t(`mobile.mfg4.settings.${name}`)}
            helper={t(`mobile.mfg4.settings.${name}_hint`)}
            value={form[name]}
            onChange={(text) => set({ [name]: text })}
          />
        ))}
        <DecimalField
          label={t('mobile.mfg4.settings.oee_target')}
          value={form.oee_target_pct}
          onChange={(oee_target_pct) => set({ oee_target_pct })}
        />
      </FormSection>
      <FormSection
        icon="book-open-variant"
        title={t('mobile.mfg4.settings.accounts')}
        subtitle={t('mobile.mfg4.settings.accounts_hint')}
      >
        {ACCOUNTS.map((name) => (
          <Field
            key={name}
            autoCapitalize="none"
            autoCorrect={false}
            maxLength={20}
            label={t(`mobile.mfg4.settings.${name}`)}
            value={form[name]}
            onChangeText={(text) => set({ [name]: text })}
          />
        ))}
      </FormSection>
      <FormSection icon="tablet" title={t('mobile.mfg4.settings.shopfloor')}>
        {toggles(FLOOR)}
      </FormSection>
    </>
  );
}

function Places({ form, set }: Props) {
  const { t } = useTranslation();
  const places = useFresh(() => fetchLocations(), { focus: false, errorText: mfgErr });
  return (
    <FormSection icon="warehouse" title={t('mobile.mfg4.settings.warehouses')}>
      {namesOf(PLACES).map((name) => (
        <ListField
          key={name}
          list={places}
          captioned
          icon="warehouse"
          title={t(`mobile.mfg4.settings.${PLACES[name]}`)}
          placeholder="—"
          options={[
            { id: null, label: '—' },
            ...(places.data ?? [])
              .filter((place) => place.active !== false || place.id === form[name])
              .map(({ id, name }) => ({ id, label: name })),
          ]}
          selectedId={form[name]}
          onSelect={(id) => set({ [name]: id })}
        />
      ))}
    </FormSection>
  );
}

const Chips = ({ label, children }: { label: string; children: ReactNode }) => (
  <View style={{ gap: 6 }}>
    <FieldLabel>{label}</FieldLabel>
    {children}
  </View>
);
