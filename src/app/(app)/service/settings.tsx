import { useRouter } from 'expo-router';
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator } from 'react-native';
import { fetchActivePlaces } from '@/core/company/places';
import { ErrorLine } from '@/ui/errorLine';
import { ChoiceChips, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { ListField } from '@/ui/listField';
import { DecimalField, MoneyField } from '@/ui/numberField';
import { dec, isBadNumber } from '@/ui/numbers';
import { MenuGroup, MenuRow } from '@/ui/rows';
import { colors } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useForm } from '@/ui/useRecord';
import { BookingRow, useBooksOnline } from '@/workspaces/service/bookingRow';
import { svcErr } from '@/workspaces/service/errors';
import {
  type FieldServiceSettings,
  fetchServiceSettings,
  type ServiceProfile,
  setServiceProfile,
  updateServiceSettings,
} from '@/workspaces/service/settings';
import { typedDec } from '@/workspaces/service/texts';

const PROFILES: readonly ServiceProfile[] = ['general', 'avto'];
const MOST_MARKUP = 1000; // per cent

const RATES = ['default_hourly_cost', 'default_billing_rate', 'default_material_markup_pct'] as const;
const ratesOf = (settings: FieldServiceSettings) => ({
  default_hourly_cost: dec(settings.default_hourly_cost),
  default_billing_rate: dec(settings.default_billing_rate),
  default_material_markup_pct: dec(settings.default_material_markup_pct),
});
const formOf = (settings: FieldServiceSettings) => ({
  ...ratesOf(settings),
  enabled: settings.enabled,
  default_source_location_id: settings.default_source_location_id,
  require_time_approval: settings.require_time_approval,
  require_expense_approval: settings.require_expense_approval,
  enable_accounting_posting: settings.enable_accounting_posting,
});
const START: ReturnType<typeof formOf> = {
  ...{ default_hourly_cost: '', default_billing_rate: '', default_material_markup_pct: '' },
  ...{ enabled: false, default_source_location_id: null },
  ...{ require_time_approval: false, require_expense_approval: false, enable_accounting_posting: false },
};

/** How the company runs its service: what an hour costs, where materials come from, what is approved. */
export default function ServiceSettings() {
  const { t } = useTranslation();
  const router = useRouter();
  const close = useClose('/service');
  const books = useBooksOnline();
  const places = useFresh(fetchActivePlaces, { errorText: svcErr });
  const record = useForm(fetchServiceSettings, formOf, START, { errorText: svcErr, focus: true });
  const { data, form, set, refuse } = record;
  // biome-ignore lint/correctness/useExhaustiveDependencies: when the settings arrive again, not while they are typed
  useEffect(() => {
    if (data) set((now) => (RATES.some((name) => now[name].trim()) ? {} : ratesOf(data)));
  }, [data]);

  const save = () => {
    const default_hourly_cost = typedDec(form.default_hourly_cost);
    const default_billing_rate = typedDec(form.default_billing_rate);
    const default_material_markup_pct = typedDec(form.default_material_markup_pct, { isBad: isBadNumber });
    if (!default_hourly_cost || !default_billing_rate || !default_material_markup_pct)
      return refuse(t('mobile.svc2.settings.err_number'));
    if (Number(default_material_markup_pct) > MOST_MARKUP) return refuse(t('mobile.svc2.settings.err_markup'));
    const rates = { default_hourly_cost, default_billing_rate, default_material_markup_pct };
    return record.act('save', ({ profile: _, ...now }) => updateServiceSettings({ ...now, ...form, ...rates }), close);
  };
  const options = (places.data ?? []).map(({ id, name }) => ({ id, label: name }));
  const source = form.default_source_location_id;
  const known = options.some(({ id }) => id === source) ? source : null;
  const toggle = (name: 'require_time_approval' | 'require_expense_approval' | 'enable_accounting_posting') => ({
    value: form[name],
    onChange: (on: boolean) => set({ [name]: on }),
  });
  return (
    <FormScreen record={record} saveLabel={t('mobile.svc2.save')} onSave={async () => save()}>
      {data && <Profile chosen={data.profile} onChange={(profile) => record.setData({ ...data, profile })} />}
      <FormSection icon="toggle-switch-outline" title={t('mobile.svc2.settings.module')}>
        <ToggleRow
          title={t('mobile.svc2.settings.enable')}
          subtitle={t('mobile.svc2.settings.enable_hint')}
          value={form.enabled}
          onChange={(enabled) => set({ enabled })}
        />
      </FormSection>
      <FormSection icon="cash-clock" title={t('mobile.svc2.settings.rates')}>
        <MoneyField
          label={t('mobile.svc2.settings.hourly_cost')}
          value={form.default_hourly_cost}
          onChange={(default_hourly_cost) => set({ default_hourly_cost })}
        />
        <MoneyField
          label={t('mobile.svc2.settings.billing_rate')}
          value={form.default_billing_rate}
          onChange={(default_billing_rate) => set({ default_billing_rate })}
        />
        <DecimalField
          label={t('mobile.svc2.settings.markup_pct')}
          value={form.default_material_markup_pct}
          onChange={(default_material_markup_pct) => set({ default_material_markup_pct })}
        />
        <ListField
          list={places}
          captioned
          icon="warehouse"
          title={t('mobile.svc2.settings.source_location')}
          options={[{ id: null, label: t('mobile.svc2.settings.source_location_none') }, ...options]}
          selectedId={places.data ? known : undefined}
          onSelect={(id) => set({ default_source_location_id: id })}
        />
      </FormSection>
      <FormSection icon="shield-check-outline" title={t('mobile.svc2.settings.policies')}>
        <ToggleRow title={t('mobile.svc2.settings.require_time_approval')} {...toggle('require_time_approval')} />
        <ToggleRow title={t('mobile.svc2.settings.require_expense_approval')} {...toggle('require_expense_approval')} />
        <ToggleRow title={t('mobile.svc2.settings.acct_posting')} {...toggle('enable_accounting_posting')} />
      </FormSection>
      <MenuGroup>
        <MenuRow
          first
          icon="format-list-checks"
          tint="teal"
          title={t('mobile.svc2.tpl.title')}
          subtitle={t('mobile.svc2.tpl.sub')}
          subLines={2}
          onPress={() => router.navigate('/service/templates')}
        />
        {books && <BookingRow />}
      </MenuGroup>
    </FormScreen>
  );
}

type ProfileProps = { chosen: ServiceProfile; onChange: (profile: ServiceProfile) => void };

/** Is switched at once, whatever else is typed. */
function Profile({ chosen, onChange }: ProfileProps) {
  const { t } = useTranslation();
  const { busy, error, run } = useAction(svcErr);
  const choose = async (profile: ServiceProfile) => {
    if (profile !== chosen) await run('profile', async () => onChange((await setServiceProfile(profile)).profile));
  };
  return (
    <FormSection
      icon="wrench-outline"
      title={t('mobile.svc2.settings.profile_title')}
      subtitle={t('mobile.svc2.settings.profile_hint')}
    >
      <ChoiceChips
        options={PROFILES}
        selected={chosen}
        onSelect={choose}
        labelOf={(profile) => t(`mobile.svc2.settings.profile_${profile}`)}
      />
      {busy && <ActivityIndicator size="small" color={colors.primary} />}
      {error && <ErrorLine text={error} />}
    </FormSection>
  );
}
