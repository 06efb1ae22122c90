import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { tell } from '@/ui/dialog';
import { FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { PageState } from '@/ui/pageState';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useRecord } from '@/ui/useRecord';
import {
  fetchAccountingSettings,
  offeredFor,
  ROLE_GROUPS,
  saveAccountingSettings,
} from '@/workspaces/accounting/accountRoles';
import { accountOptions } from '@/workspaces/finance/options';

/** To which account the server posts each kind of amount. */
export default function AccountRoles() {
  const { t } = useTranslation();
  const writes = useAuthStore(({ claims }) => hasPerm(claims, 'accounting.post'));
  const [picks, setPicks] = useState<Record<string, string>>({});
  const record = useRecord(fetchAccountingSettings, {
    terms: ({ settings }) => settings.filter(({ role }) => role in picks),
  });
  const { data, error, refusal, setData } = record;
  if (!data) return <PageState error={error} onRetry={record.reload} />;

  const picked = Object.keys(picks).length > 0;
  const save = () =>
    record.act(
      'save',
      () => saveAccountingSettings(picks),
      () => {
        const saved = Object.entries(picks).map(([role, account_id]) => ({ role, account_id }));
        setData({ ...data, settings: [...data.settings, ...saved] }); // the last one of a role counts
        setPicks({});
        tell(t('common.saved'));
      },
    );
  const current = new Map(data.settings.map(({ role, account_id }) => [role, account_id]));
  return (
    <FormScreen
      saveLabel={t('common.save')}
      onSave={save}
      record={record}
      disabled={!writes || !picked}
      secondaryLabel={t('common.cancel')}
      onSecondary={picked ? () => setPicks({}) : undefined}
      error={refusal ?? error}
    >
      <Text style={kit.muted}>{t('mobile.acc3.acc.settings_intro')}</Text>
      {ROLE_GROUPS.map(({ title, family, types, roles }) => {
        const options = accountOptions(offeredFor(types, data.accounts));
        return (
          <FormSection key={title} title={t(title)}>
            {roles.map((role) => (
              <View key={role} style={{ gap: 4 }}>
                <SelectField
                  captioned
                  title={codeText(`mobile.acc3.${family}.role_`, role)}
                  options={options}
                  selectedId={picks[role] ?? current.get(role) ?? undefined}
                  onSelect={(id) => writes && id && setPicks((all) => ({ ...all, [role]: id }))}
                  placeholder={t('mobile.acc3.acc.settings_pick_account')}
                />
                <Text style={kit.muted}>{codeText(`mobile.acc3.${family}.role_`, `${role}_desc`)}</Text>
              </View>
            ))}
          </FormSection>
        );
      })}
      <Text style={kit.muted}>{t('mobile.acc3.acc.settings_history_note')}</Text>
    </FormScreen>
  );
}
