import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { errorIn } from '@/ui/errors';
import { ChoiceChips, Field, FormSection, ToggleRow } from '@/ui/form';
import { fmtDateTime } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useFill } from '@/ui/useFill';
import { useFresh } from '@/ui/useFresh';
import { useStay } from '@/ui/useStay';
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
const saveError = errorIn('mobile.admin_extra.fiscal_err');

export default function FiscalSettings() {
  const { t } = useTranslation();
  const config = useFresh(fetchFiscalConfig, { focus: false });
  const { form, set } = useFill(config.data, toForm, EMPTY);
  const [savedAt, setSavedAt] = useState(0);
  const { busy, error, run } = useAction(saveError);
  useStay(busy !== null);
  useEffect(() => {
    if (savedAt === 0) return;
    const timer = setTimeout(() => setSavedAt(0), 3000);
    return () => clearTimeout(timer);
  }, [savedAt]);
  const stored = config.data;
  if (!stored) return <PageState error={config.error} onRetry={config.reload} />;

  const off = busy !== null;
  const save = () =>
    run('save', async () => {
      const answer = await saveFiscalConfig({
        mode: form.mode,
        terminal_id: form.terminal.trim() || null,
        api_url: form.url.trim() || null,
        api_key: form.key || null,
        block_on_failure: form.block,
      });
      config.setData(answer);
      set(toForm(answer));
      setSavedAt(Date.now());
    });
  const typed = { autoCapitalize: 'none', autoCorrect: false, autoComplete: 'off', editable: !off } as const;
  return (
    <FormScreen
      saveLabel={savedAt ? t('mobile.admin_extra.fiscal_saved') : t('mobile.admin_extra.save')}
      onSave={save}
      saving={off}
      error={error}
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
          disabled={off}
        />
        <Field
          label={t('mobile.admin_extra.fiscal_terminal')}
          placeholder="TERM-001"
          helper={t('mobile.admin_extra.fiscal_terminal_hint')}
          autoCapitalize="characters"
          autoCorrect={false}
          value={form.terminal}
          onChangeText={(terminal) => set({ terminal })}
          editable={!off}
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
          disabled={off}
        />
      </FormSection>
      <FormSection icon="information-outline" title={t('mobile.admin_extra.fiscal_current')}>
        <Text style={kit.muted}>{t('mobile.admin_extra.fiscal_mode')}</Text>
        <Text style={[kit.heading, { color: INK[stored.mode] }]}>
          {t(`mobile.admin_extra.fiscal_mode_${stored.mode}`)}
        </Text>
        {stored.updated_at && (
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
