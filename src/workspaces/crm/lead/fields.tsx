import { useTranslation } from 'react-i18next';
import { fetchCampaignOptions } from '@/core/company/campaigns';
import { Across, Field, type FieldProps, FormSection } from '@/ui/form';
import { ListField } from '@/ui/listField';
import { DecimalField, DigitField } from '@/ui/numberField';
import { withOwn } from '@/ui/picker';
import { useShared } from '@/ui/sharedAnswer';
import { useFresh } from '@/ui/useFresh';
import { campaignTitle } from '../campaign/facts';
import { isBadBudget } from '../campaign/form';
import { crmErr } from '../errors';
import { activeOf } from '../meta';
import type { CrmLead } from '../records';
import { crmMeta } from '../setup';
import { isBadCount, type LeadForm } from './form';

type Props = {
  form: LeadForm;
  set: (change: Partial<LeadForm>) => void;
  /** The stored lead: its source and its campaign stay to choose when they are no longer in use. */
  of?: CrmLead | null;
};

const NONE = { id: null, label: '—' };

/** Who a lead is, where it came from and what it needs. */
export function LeadFields({ form, set, of }: Props) {
  const { t } = useTranslation();
  const meta = useShared(crmMeta, { errorText: crmErr });
  const campaigns = useFresh(fetchCampaignOptions, { focus: false, errorText: crmErr });
  const field = (name: keyof LeadForm, maxLength: number, more?: FieldProps) => (
    <Field
      label={t(`crm.f.${name as 'name'}`)}
      value={form[name]}
      onChangeText={(text) => set({ [name]: text })}
      maxLength={maxLength}
      {...more}
    />
  );
  const count = (name: 'users_count' | 'branches_count') => (
    <DigitField
      label={t(`crm.f.${name}`)}
      value={form[name]}
      onChange={(text) => set({ [name]: text })}
      fault={isBadCount(form[name]) ? t('mobile.crm2.bad_number') : null}
      maxLength={6}
    />
  );
  const phone = { keyboardType: 'phone-pad', placeholder: '+994 50 123 45 67' } as const;
  const code = { autoCapitalize: 'none', autoCorrect: false } as const;
  return (
    <>
      <FormSection icon="account-outline" title={t('crm.sec_contact')}>
        {field('name', 200, { required: true })}
        {field('company', 200)}
        {field('phone', 30, phone)}
        {field('whatsapp', 30, { keyboardType: 'phone-pad' })}
        {field('email', 200, { keyboardType: 'email-address', ...code })}
        {field('voen', 10, { keyboardType: 'number-pad' })}
        {field('city', 80)}
      </FormSection>
      <FormSection icon="bullhorn-outline" title={t('crm.sec_origin')}>
        <ListField
          captioned
          list={meta}
          icon="source-branch"
          title={t('crm.f.source')}
          options={withOwn(
            [NONE, ...activeOf(meta.data?.sources ?? []).map(({ id, name }) => ({ id, label: name }))],
            form.source_id,
            of?.source_name,
          )}
          selectedId={form.source_id || null}
          onSelect={(id) => set({ source_id: id ?? '' })}
        />
        {(campaigns.error || !!campaigns.data?.length || !!form.campaign_id) && (
          <ListField
            captioned
            list={campaigns}
            icon="bullhorn-variant-outline"
            title={t('crm.f.campaign')}
            options={withOwn(
              [NONE, ...(campaigns.data ?? []).map((one) => ({ id: one.id, label: campaignTitle(one) }))],
              form.campaign_id,
              of?.campaign,
            )}
            selectedId={form.campaign_id || null}
            onSelect={(id) => set({ campaign_id: id ?? '' })}
          />
        )}
        {field('ad_name', 200)}
      </FormSection>
      <FormSection icon="clipboard-text-outline" title={t('crm.sec_need')}>
        {field('product', 120)}
        {field('modules', 300)}
        <DecimalField
          label={t('crm.f.budget')}
          value={form.budget}
          onChange={(budget) => set({ budget })}
          isBad={isBadBudget}
          maxLength={14}
        />
        <Across>
          {count('users_count')}
          {count('branches_count')}
        </Across>
        {field('tags', 400, { label: `${t('crm.f.tags')} (${t('crm.f.tags_hint')})`, autoCapitalize: 'none' })}
        {field('note', 4000, { multiline: true })}
      </FormSection>
    </>
  );
}
