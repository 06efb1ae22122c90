import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { RemoteImage } from '@/platform/remoteImage';
import { Button } from '@/ui/button';
import { ErrorLine } from '@/ui/errorLine';
import { Field, FieldLabel, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { DecimalField, DigitField } from '@/ui/numberField';
import { oneMark } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useForm } from '@/ui/useRecord';
import { crmErr } from '@/workspaces/crm/errors';
import { fetchDealsMeta, type OFFER_TEXTS, saveOfferSettings } from '@/workspaces/crm/meta';
import { pickLogo } from '@/workspaces/crm/offer/logo';
import {
  canSave,
  isBadDays,
  isBadPercent,
  NO_SETTINGS,
  type SettingsForm,
  settingsBody,
  settingsForm,
} from '@/workspaces/crm/offer/settingsForm';

const loadSettings = async () => (await fetchDealsMeta()).offer_settings;

/** What is printed on every offer, and how prices are worked out there. */
export default function CrmOfferSettings() {
  const { t } = useTranslation();
  const [saved, setSaved] = useState(false);
  const record = useForm(loadSettings, settingsForm, NO_SETTINGS, { errorText: crmErr });
  const { data, form } = record;
  const set = (change: Partial<SettingsForm>) => {
    setSaved(false);
    record.set(change);
  };
  const save = () =>
    record.act(
      'save',
      (there) => saveOfferSettings(settingsBody(form, there)),
      () => setSaved(true),
    );
  const text = (name: (typeof OFFER_TEXTS)[number], label: string, standard = data?.defaults[name]) => (
    <Field
      label={label}
      value={form[name]}
      onChangeText={(text) => set({ [name]: text })}
      placeholder={standard ?? undefined}
      multiline={name !== 'offer_subtitle' && name !== 'offer_deployment'}
    />
  );
  const percent = (name: 'vat' | 'yearly', label: string) => (
    <DecimalField
      label={label}
      value={form[name]}
      onChange={(text) => set({ [name]: oneMark(text) })}
      fault={isBadPercent(form[name]) ? t('mobile.crm2.bad_pct') : null}
      maxLength={6}
    />
  );
  return (
    <FormScreen record={record} saveLabel={t('crm.save')} onSave={save} disabled={!canSave(form)}>
      <FormSection icon="file-document-edit-outline" title={t('crm.deal.offer_set.title')}>
        <DigitField
          label={t('crm.deal.offer_set.valid_days')}
          value={form.days}
          onChange={(days) => set({ days })}
          fault={isBadDays(form.days) ? t('mobile.crm2.bad_number') : null}
          maxLength={4}
        />
        {percent('vat', t('crm.deal.offer_set.vat'))}
        <ToggleRow title={t('crm.offer2.with_vat')} value={form.with_vat} onChange={(with_vat) => set({ with_vat })} />
        {percent('yearly', t('crm.offer2.yearly_disc'))}
      </FormSection>
      <FormSection icon="image-outline" title={t('mobile.crm2.offer.template')}>
        <Logo value={form.logo} onChange={(logo) => set({ logo })} />
        {text('offer_subtitle', t('crm.offer2.subtitle'), 'Web ERP + Mobil ERP')}
        {text('offer_deployment', t('crm.offer2.deployment'))}
      </FormSection>
      <FormSection icon="text-box-outline" title={t('mobile.crm2.offer.texts')} subtitle={t('crm.offer2.placeholders')}>
        {text('offer_intro', t('crm.deal.offer_set.intro'))}
        {text('offer_services', t('crm.offer2.services_set'))}
        {text('offer_terms', t('crm.deal.offer_set.terms'))}
        {text('offer_highlight', t('crm.offer2.highlight'))}
        {text('offer_contacts', t('crm.deal.offer_set.contacts'))}
      </FormSection>
      {saved && <Notice tone="green" icon="check" text={t('common.saved')} />}
    </FormScreen>
  );
}

type LogoProps = { value: string | null; onChange: (logo: string | null) => void };

function Logo({ value, onChange }: LogoProps) {
  const { t } = useTranslation();
  const { busy, error, run } = useAction();
  const pick = async () => {
    await run('logo', async () => {
      const logo = await pickLogo();
      if (logo) onChange(logo);
    });
  };
  return (
    <>
      <FieldLabel>{t('crm.offer2.logo')}</FieldLabel>
      {value ? (
        <View style={s.logo}>
          <RemoteImage uri={value} contain />
        </View>
      ) : (
        <Text style={kit.muted}>{t('crm.offer2.no_logo')}</Text>
      )}
      <View style={kit.row}>
        <Button
          look="soft"
          icon="image-plus"
          label={t('crm.offer2.upload')}
          busy={busy !== null}
          onPress={pick}
          style={kit.fill}
        />
        {value && <Button look="line" tone="red" label={t('common.delete')} onPress={() => onChange(null)} />}
      </View>
      {error && <ErrorLine text={error} />}
    </>
  );
}

const s = StyleSheet.create({
  logo: {
    height: 90,
    padding: 8,
    borderWidth: 1,
    borderColor: colors.border,
    borderRadius: 12,
    backgroundColor: colors.surface,
  },
});
