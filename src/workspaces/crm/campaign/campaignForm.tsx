import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { ErrorLine } from '@/ui/errorLine';
import { Across, ChoiceChips, Field, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { useClose, useLeave } from '@/ui/useClose';
import { useForm } from '@/ui/useRecord';
import { CAMPAIGN_CHANNELS, CAMPAIGN_STATUSES, fetchCampaign, saveCampaign } from '../campaigns';
import { crmErr } from '../errors';
import { campaignTitle, channelText, statusText, useManagesCampaigns } from './facts';
import { bodyOf, canSave, formOf, isBadBudget, isReversed, NEW_CAMPAIGN } from './form';
import { OpenDay } from './period';

const CURRENCIES = ['AZN', 'USD', 'EUR'] as const;

/** Makes a campaign, or changes the one with this id. */
export function CampaignForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const close = useClose('/crm/campaigns');
  const manages = useManagesCampaigns();
  const record = useForm(id ? () => fetchCampaign(id) : null, formOf, NEW_CAMPAIGN, { errorText: crmErr });
  const { data, form, set } = record;
  const save = () =>
    record.act(
      'save',
      () => saveCampaign(id, bodyOf(form)),
      (saved) => (id ? close() : leave(() => router.replace(`/crm/campaigns/${encodeURIComponent(saved.id)}`))),
    );
  return (
    <FormScreen saveLabel={t('crm.save')} onSave={save} record={record} disabled={!manages || !canSave(form)}>
      <FormSection icon="bullhorn-variant-outline" title={data ? campaignTitle(data) : t('mobile.crm2.camp.new')}>
        <Field
          required
          label={t('mobile.crm2.camp.name')}
          maxLength={200}
          value={form.name}
          onChangeText={(name) => set({ name })}
        />
        <ChoiceChips
          label={t('mobile.crm2.camp.channel')}
          options={CAMPAIGN_CHANNELS}
          selected={form.channel}
          onSelect={(channel) => set({ channel })}
          labelOf={channelText}
        />
        <ChoiceChips
          label={t('mobile.crm2.camp.status')}
          options={CAMPAIGN_STATUSES}
          selected={form.status}
          onSelect={(status) => set({ status })}
          labelOf={statusText}
        />
      </FormSection>
      <FormSection icon="calendar-range" title={t('mobile.crm2.camp.period')}>
        <Across>
          <OpenDay label={t('mobile.crm2.camp.start_date')} value={form.start} onChange={(start) => set({ start })} />
          <OpenDay label={t('mobile.crm2.camp.end_date')} value={form.end} onChange={(end) => set({ end })} />
        </Across>
        {isReversed(form.start, form.end) && <ErrorLine text={t('mobile.crm2.camp.err_dates')} />}
      </FormSection>
      <FormSection icon="cash" title={t('mobile.crm2.camp.budget')} subtitle={t('mobile.crm2.camp.currency_hint')}>
        <Field
          label={t('mobile.crm2.camp.budget')}
          keyboardType="decimal-pad"
          maxLength={16}
          value={form.budget}
          onChangeText={(budget) => set({ budget })}
          fault={isBadBudget(form.budget) ? t('mobile.crm2.bad_number') : null}
        />
        <ChoiceChips
          label={t('mobile.crm2.camp.currency')}
          options={CURRENCIES}
          selected={form.currency}
          onSelect={(currency) => set({ currency })}
        />
      </FormSection>
      <FormSection icon="text" title={t('mobile.crm2.camp.description')}>
        <Field
          multiline
          accessibilityLabel={t('mobile.crm2.camp.description')}
          maxLength={4000}
          value={form.description}
          onChangeText={(description) => set({ description })}
        />
      </FormSection>
    </FormScreen>
  );
}
