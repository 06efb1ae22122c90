import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { errorIn } from '@/ui/errors';
import { ChoiceChips, Field, FormSection, noAutofill, ToggleRow } from '@/ui/form';
import { fmtDateTime } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useForm } from '@/ui/useRecord';
import { FISCAL_MODES, type FiscalConfig, fetchFiscalConfig, saveFiscalConfig } from '@/workspaces/admin/fiscal';

const toForm = ({ mode, terminal_id, api_url, block_on_failure }: FiscalConfig) => ({
  mode,
  terminal: terminal_id ?? '',
  url: api_url ?? '',
  block: block_on_failure,
  key: '',
});
const EMPTY = toForm({ mode: 'disabled', terminal_id: null, api_url: null, block_on_failure: false });
const INK = { external: '#1F9D55', local_mock: '#EA8C00', disabled: colors.textMuted };
const configError = errorIn('mobile.admin_extra.fiscal_err');

export default function FiscalSettings() {
  const { t } = useTranslation();
  const record = useForm(fetchFiscalConfig, toForm, EMPTY, { errorText: configError });
  const { data: stored, form, set } = record;
  const [savedAt, setSavedAt] = useState(0);
  useEffect(() => {
    if (savedAt === 0) return;
    const timer = setTimeout(() => setSavedAt(0), 3000);
    return () => clearTimeout(timer);
  }, [savedAt]);

  const save = () => {
    const body = {
      mode: form.mode,
      terminal_id: form.terminal.trim() || null,
      api_url: form.url.trim() || null,
      api_key: form.key || null,
      block_on_failure: form.block,
    };
    return record.act(
      'save',
      () => saveFiscalConfig(body),
      (answer) => {
        record.setData(answer);
        record.reset();
        setSavedAt(Date.now());
      },
    );
  };
  const typed = { autoCapitalize: 'none', autoCorrect: false } as const;
  return (
    <FormScreen
      saveLabel={savedAt ? t('mobile.admin_extra.fiscal_saved') : t('mobile.admin_extra.save')}
      onSave={save}
      record={record}
    >
      <FormSection
        icon="receipt-text-check-outline"
        title={t('mobile.admin_extra.fiscal_mode')}
        subtitle={t('mobile.admin_extra.fiscal_mode_hint')}
      >
        <ChoiceChips
          options={FISCAL_MODES}
          selected={form.mode}
          onSelect={(mode) => set({ mode })}
          labelOf={(mode) => t(`mobile.admin_extra.fiscal_mode_${mode}`)}
        />
        <Field
          label={t('mobile.admin_extra.fiscal_terminal')}
          placeholder="TERM-001"
          helper={t('mobile.admin_extra.fiscal_terminal_hint')}
          autoCapitalize="characters"
          autoCorrect={false}
          value={form.terminal}
          onChangeText={(terminal) => set({ terminal })}
        />
        {form.mode === 'external' && (
          <>
            <Field
              {...typed}
              label={t('mobile.admin_extra.fiscal_api_url')}
              placeholder="https://gateway.example.com"
              keyboardType="url"
              value={form.url}
              onChangeText={(url) => set({ url })}
            />
            <Field
              {...typed}
              {...noAutofill}
              secureTextEntry
              label={t('mobile.admin_extra.fiscal_api_key')}
              placeholder={t('mobile.admin_extra.fiscal_api_key_ph')}
              helper={t('mobile.admin_extra.fiscal_api_key_hint')}
              value={form.key}
              onChangeText={(key) => set({ key })}
            />
          </>
        )}
        <ToggleRow
          title={t('mobile.admin_extra.fiscal_block')}
          subtitle={t('mobile.admin_extra.fiscal_block_hint')}
          value={form.block}
          onChange={(block) => set({ block })}
        />
      </FormSection>
      <FormSection icon="information-outline" title={t('mobile.admin_extra.fiscal_current')}>
        <Text style={kit.muted}>{t('mobile.admin_extra.fiscal_mode')}</Text>
        {stored && (
          <Text style={[kit.heading, { color: INK[stored.mode] }]}>
            {t(`mobile.admin_extra.fiscal_mode_${stored.mode}`)}
          </Text>
        )}
        {stored?.updated_at && (
          <Text style={kit.muted}>
            {t('mobile.admin_extra.fiscal_updated', { at: fmtDateTime(stored.updated_at) })}
          </Text>
        )}
        {FISCAL_MODES.map((mode) => (
          <Text key={mode} style={kit.text}>
            <Text style={kit.strong}>{`${t(`mobile.admin_extra.fiscal_mode_${mode}`)}: `}</Text>
            {t(`mobile.admin_extra.fiscal_help_${mode}`)}
          </Text>
        ))}
        <Text style={kit.muted}>{t('mobile.admin_extra.fiscal_owner_note')}</Text>
      </FormSection>
    </FormScreen>
  );
}
