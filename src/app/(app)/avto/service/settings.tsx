import { useTranslation } from 'react-i18next';
import { Field, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { DecimalField } from '@/ui/numberField';
import { useClose } from '@/ui/useClose';
import { useForm } from '@/ui/useRecord';
import { avtoErr } from '@/workspaces/avto/errors';
import { KmField } from '@/workspaces/avto/numbers';
import { isUnreadable, NO_RULES, rulesOf, serviceForm } from '@/workspaces/avto/service/settingsForms';
import { fetchAvtoSettings, saveAvtoSettings } from '@/workspaces/avto/settings';

/** What an hour costs, what counts as a comeback, when customers are reminded, and the checklist of an inspection. */
export default function ServiceSettings() {
  const { t } = useTranslation();
  const close = useClose('/avto/service/setup');
  const settings = useForm(fetchAvtoSettings, serviceForm, NO_RULES, { errorText: avtoErr });
  const { form, set } = settings;
  const save = async () => {
    if (isUnreadable(form)) return settings.refuse(t('mobile.crm2.bad_number'));
    await settings.act('save', (now) => saveAvtoSettings(rulesOf(form, now)), close);
  };
  const whole = (label: string, name: 'comeback' | 'km' | 'lead') => (
    <KmField label={label} value={form[name]} onChange={(typed) => set({ [name]: typed })} keyboardType="number-pad" />
  );
  return (
    <FormScreen record={settings} saveLabel={t('avto.save')} onSave={save}>
      <FormSection icon="cog-outline" title={t('svcA.settings_title')}>
        <DecimalField label={t('svcA.set_labour_rate')} value={form.rate} onChange={(rate) => set({ rate })} />
        {whole(t('svcA.set_comeback_days'), 'comeback')}
        {whole(t('svcA.set_km_per_day'), 'km')}
        {whole(t('svcA.set_lead_days'), 'lead')}
      </FormSection>
      <FormSection
        icon="clipboard-check-outline"
        title={t('svcA.set_inspection')}
        subtitle={t('mobile.avto2.one_per_line')}
      >
        <Field
          multiline
          accessibilityLabel={t('svcA.set_inspection')}
          value={form.inspection}
          onChangeText={(inspection) => set({ inspection })}
          autoCapitalize="sentences"
        />
      </FormSection>
    </FormScreen>
  );
}
