import { useTranslation } from 'react-i18next';
import { fetchLocations } from '@/core/company/places';
import { Across, FieldLabel, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { ListField } from '@/ui/listField';
import { DecimalField } from '@/ui/numberField';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useForm } from '@/ui/useRecord';
import { avtoErr } from '@/workspaces/avto/errors';
import { fetchAvtoSettings, saveAvtoSettings } from '@/workspaces/avto/settings';
import { NO_SETTINGS, settingsForm, settingsOf } from '@/workspaces/avto/settingsForm';
import type { PartTier } from '@/workspaces/avto/stages';

const fetchActive = async () => (await fetchLocations()).filter((place) => place.active);

/** What counts as late and as old among the cars, and how parts are priced. */
export default function DealershipSettings() {
  const { t } = useTranslation();
  const close = useClose('/avto');
  const places = useFresh(fetchActive, { focus: false, errorText: avtoErr });
  const settings = useForm(fetchAvtoSettings, settingsForm, NO_SETTINGS, { errorText: avtoErr });
  const { form, set } = settings;
  const save = async () => {
    const body = settingsOf(form);
    if (typeof body === 'string') return settings.refuse(t(body));
    await settings.act('save', () => saveAvtoSettings(body), close);
  };
  const days = (label: string, name: 'customs' | 'aged' | 'dead') => (
    <DecimalField
      required={name !== 'dead'}
      label={label}
      value={form[name]}
      onChange={(typed) => set({ [name]: typed })}
      keyboardType="number-pad"
    />
  );
  const percent = (label: string, name: 'markup' | 'wholesale' | PartTier) => (
    <DecimalField
      label={label}
      value={form[name]}
      onChange={(typed) => set({ [name]: typed })}
      placeholder={name === 'markup' || name === 'wholesale' ? undefined : '0'}
    />
  );
  return (
    <FormScreen record={settings} saveLabel={t('avto.save')} onSave={save}>
      <FormSection icon="car-cog" title={t('avto.settings_title')}>
        {days(t('avto.set_customs_alert_days'), 'customs')}
        {days(t('avto.set_aged_stock_days'), 'aged')}
        <DecimalField
          required
          label={t('avto.set_default_usd_rate')}
          value={form.rate}
          onChange={(rate) => set({ rate })}
        />
      </FormSection>
      <FormSection icon="cog-box" title={t('partsA.settings_title')}>
        <ListField
          captioned
          list={places}
          title={t('partsA.set_location')}
          placeholder="—"
          options={[{ id: null, label: '—' }, ...(places.data ?? []).map(({ id, name }) => ({ id, label: name }))]}
          selectedId={form.place}
          onSelect={(place) => set({ place })}
        />
        {days(t('partsA.set_dead_days'), 'dead')}
        {percent(t('partsA.set_service_markup'), 'markup')}
        {percent(t('partsA.set_wholesale_disc'), 'wholesale')}
        <FieldLabel>{t('partsA.set_tier_discounts')}</FieldLabel>
        <Across>
          {percent(t('mobile.avto2.tier_bronze'), 'bronze')}
          {percent(t('mobile.avto2.tier_silver'), 'silver')}
        </Across>
        <Across>
          {percent(t('mobile.avto2.tier_gold'), 'gold')}
          {percent(t('mobile.avto2.tier_platinum'), 'platinum')}
        </Across>
      </FormSection>
    </FormScreen>
  );
}
