import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { tell } from '@/ui/dialog';
import { FormSection } from '@/ui/form';
import { FooterButton } from '@/ui/formScreen';
import { AddButton } from '@/ui/listKit';
import { MoneyField } from '@/ui/numberField';
import { RecordPage } from '@/ui/recordPage';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useForm } from '@/ui/useRecord';
import { Sending } from '@/ui/working';
import { faErr } from '@/workspaces/assets/errors';
import { FaField } from '@/workspaces/assets/kit';
import { fetchFaCategories, fetchFaSettings, saveFaSettings } from '@/workspaces/assets/settings';
import { CategoryCard } from '@/workspaces/assets/setup/categoryCard';
import { Choice } from '@/workspaces/assets/setup/choice';
import { formOf, isBadSettings, NO_SETTINGS, type SettingsForm, settingsOf } from '@/workspaces/assets/setup/settings';
import { FA } from '@/workspaces/assets/texts';

async function load() {
  const [settings, categories] = await Promise.all([fetchFaSettings(), fetchFaCategories()]);
  return { settings, categories };
}

/** How the company depreciates, and the kinds of its assets. */
export default function SettingsScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const edits = useAuthStore(({ claims }) => hasPerm(claims, 'fixed_assets.settings'));
  const record = useForm(load, ({ settings }) => formOf(settings), NO_SETTINGS, {
    focus: true, // a category may have changed
    errorText: faErr,
    title: t('mobile.mgmt.save_failed'),
  });
  const { form, set, sending, busy } = record;
  const save = () => {
    if (isBadSettings(form)) return record.refuse(t('mobile.crm2.bad_number'));
    return record.act(
      'save',
      async ({ settings, categories }) => ({
        settings: await saveFaSettings(settingsOf(settings, form)),
        categories,
      }),
      (saved) => {
        record.setData(saved);
        record.reset(); // what was typed is what it says now
        tell(t('mobile.fa3.m.saved'));
      },
    );
  };
  const category = (id?: string) => () => router.navigate(`${FA}/category${id ? `?id=${encodeURIComponent(id)}` : ''}`);
  return (
    <RecordPage
      record={record}
      foot={() => edits && <FooterButton label={t('common.save')} busy={busy !== null} onPress={save} />}
    >
      {({ categories }) => (
        <>
          <Sending value={sending || !edits}>
            <General form={form} set={set} />
          </Sending>
          <SectionLabel>{t('mobile.fa3.categories')}</SectionLabel>
          {edits && <AddButton label={t('mobile.fa3.new_category')} to={`${FA}/category`} />}
          {categories.map((one) => (
            <CategoryCard key={one.id} category={one} onPress={edits ? category(one.id) : undefined} />
          ))}
          <Text style={kit.muted}>{t('mobile.fa3.accounts_legend')}</Text>
        </>
      )}
    </RecordPage>
  );
}

type GeneralProps = { form: SettingsForm; set: (change: Partial<SettingsForm>) => void };

function General({ form, set }: GeneralProps) {
  const { t } = useTranslation();
  const standard = form.standard ?? 'numss';
  return (
    <FormSection title={t('mobile.fa3.general_settings')}>
      <MoneyField
        label={t('mobile.fa3.threshold')}
        helper={t('mobile.fa3.threshold_hint')}
        value={form.threshold}
        onChange={(threshold) => set({ threshold })}
      />
      <Choice
        title={t('mobile.fa3.start_rule')}
        options={['next_month', 'same_month']}
        labelOf={(rule) => t(`mobile.fa3.rule.${rule}`)}
        value={form.start_rule}
        onChange={(start_rule) => set({ start_rule })}
      />
      <Choice
        title={t('mobile.fa3.disposal_month')}
        options={['yes', 'no']}
        labelOf={(answer) => t(`mobile.fa3.disposal_month_${answer}`)}
        value={form.disposal_month ? 'yes' : 'no'}
        onChange={(answer) => set({ disposal_month: answer === 'yes' })}
      />
      <Choice
        title={t('mobile.fa3.small_coef')}
        options={['', '2', '1.5']}
        labelOf={(value) => value.replace('.', ',') || t('mobile.fa3.none')}
        value={form.coefficient}
        onChange={(coefficient) => set({ coefficient })}
      />
      <MoneyField
        label={t('mobile.fa3.approval_amount')}
        helper={t('mobile.fa3.approval_amount_hint')}
        value={form.approval}
        onChange={(approval) => set({ approval })}
      />
      <Choice
        title={t('mobile.fa3.standard')}
        options={['numss', 'ifrs']}
        labelOf={(one) => t(`mobile.fa3.std.${one}`)}
        value={standard}
        onChange={(chosen) => set({ standard: chosen })}
      />
      <Choice
        title={t('mobile.fa3.tax_disposal_rule')}
        options={['proceeds', 'residual']}
        labelOf={(rule) => codeText('mobile.fa3.tdr.', rule)}
        value={form.tax_rule ?? 'proceeds'}
        onChange={(tax_rule) => set({ tax_rule })}
      />
      {standard === 'ifrs' && (
        <FaField
          from="accounts"
          title={t('mobile.fa3.reserve_account')}
          none={t('mobile.fa3.reserve_default')}
          only={({ type }) => type === 'equity'}
          value={form.reserve}
          onChange={(reserve) => set({ reserve })}
        />
      )}
    </FormSection>
  );
}
