import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { DecimalField, DigitField } from '@/ui/numberField';
import { isBadNumber } from '@/ui/numbers';
import { useForm } from '@/ui/useRecord';
import { type CreditSettings, fetchCreditSettings, saveCreditSettings } from '@/workspaces/credit/calls';
import { creditErr } from '@/workspaces/credit/errors';

const typed = (settings: CreditSettings) => ({
  default_months: String(settings.default_months),
  default_rate_pct: String(Number(settings.default_rate_pct)),
  max_months: String(settings.max_months),
  sms_reminder: settings.sms_reminder,
});
const START = { default_months: '6', default_rate_pct: '0', max_months: '24', sms_reminder: true };

export default function CreditSettingsScreen() {
  const { t } = useTranslation();
  const record = useForm(fetchCreditSettings, typed, START, { errorText: creditErr });
  const { form, set } = record;
  const [saved, setSaved] = useState(false);

  const submit = () => {
    setSaved(false);
    if (isBadNumber(form.default_rate_pct)) return record.refuse(t('mobile.crm2.bad_number'));
    const body = {
      default_months: Number(form.default_months),
      default_rate_pct: form.default_rate_pct || '0',
      max_months: Number(form.max_months),
      sms_reminder: form.sms_reminder,
    };
    return record.act(
      'save',
      () => saveCreditSettings(body),
      () => {
        record.setData(body);
        record.reset();
        setSaved(true);
      },
    );
  };
  return (
    <FormScreen saveLabel={t('mobile.kredit4.save')} onSave={submit} record={record}>
      <FormSection icon="cash-clock" title={t('mobile.kredit4.set.section')} subtitle={t('mobile.kredit4.set.hint')}>
        <DigitField
          label={t('mobile.kredit4.set.default_months')}
          most={2}
          value={form.default_months}
          onChange={(default_months) => set({ default_months })}
        />
        <DecimalField
          label={t('mobile.kredit4.set.default_rate')}
          comma="first"
          decimals={2}
          value={form.default_rate_pct}
          onChange={(default_rate_pct) => set({ default_rate_pct })}
        />
        <DigitField
          label={t('mobile.kredit4.set.max_months')}
          most={2}
          value={form.max_months}
          onChange={(max_months) => set({ max_months })}
        />
        <ToggleRow
          title={t('mobile.kredit4.set.sms')}
          value={form.sms_reminder}
          onChange={(sms_reminder) => set({ sms_reminder })}
        />
      </FormSection>
      {saved && <Notice tone="green" icon="check-circle-outline" text={t('mobile.kredit4.saved')} />}
    </FormScreen>
  );
}
