import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { ownName } from '@/i18n/ownName';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { FormSection } from '@/ui/form';
import { joined } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { Icon } from '@/ui/icon';
import { InnerRow } from '@/ui/innerRow';
import { Notice } from '@/ui/notice';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useForm } from '@/ui/useRecord';
import { mfgErr } from '@/workspaces/manufacturing/errors';
import { fetchDowntimeReasons } from '@/workspaces/manufacturing/reasons';
import { demoSeed, fetchMfgSettings, type MfgSettings, updateMfgSettings } from '@/workspaces/manufacturing/settings';
import { faultOf, type SettingsForm, toForm, toSettings } from '@/workspaces/manufacturing/settingsForm/form';
import { SettingsSections } from '@/workspaces/manufacturing/settingsForm/sections';

/** How the company produces, and why its operations may stand still. */
export default function MfgSettingsScreen() {
  const { t } = useTranslation();
  const record = useForm(fetchMfgSettings, toForm, toForm({}), {
    errorText: mfgErr,
    terms: (now, action) => (action === 'samples' ? undefined : toForm(now)),
  });
  const { form, busy } = record;
  const [success, setSuccess] = useState<string | null>(null);
  const set = (change: Partial<SettingsForm>) => {
    setSuccess(null);
    record.set(change);
  };
  const save = () => {
    setSuccess(null);
    const fault = faultOf(form);
    if (fault) return record.refuse(t(`mobile.mfg4.settings.${fault}`));
    return record.act(
      'save',
      async (now): Promise<MfgSettings> => {
        const sent = toSettings(form, now);
        return { ...sent, ...(await updateMfgSettings(sent)) };
      },
      (saved) => {
        record.setData(saved);
        record.reset();
        setSuccess(t('common.saved'));
      },
    );
  };
  const makeSamples = async () => {
    const agreed = await ask({
      title: t('mobile.mfg4.settings.demo'),
      message: t('mobile.mfg4.settings.demo_confirm'),
      yes: t('mobile.mfg4.settings.demo_yes'),
    });
    if (!agreed) return;
    setSuccess(null);
    await record.act('samples', demoSeed, ({ products, work_centers, orders }) =>
      setSuccess(t('mobile.mfg4.settings.demo_done', { products, wcs: work_centers, orders })),
    );
  };
  return (
    <FormScreen record={record} saveLabel={t('common.save')} onSave={save} showAt={success ? 0 : null}>
      {success && <Notice tone="green" text={success} onClose={() => setSuccess(null)} />}
      <SettingsSections form={form} set={set} />
      <Reasons />
      <FormSection
        icon="database-import-outline"
        title={t('mobile.mfg4.settings.demo')}
        subtitle={t('mobile.mfg4.settings.demo_hint')}
      >
        <Button
          look="soft"
          tone="grey"
          label={t('mobile.mfg4.settings.demo_button')}
          busy={busy === 'samples'}
          onPress={makeSamples}
        />
      </FormSection>
    </FormScreen>
  );
}

/** Those that every company has; their codes tell nobody anything. */
const BUILT_IN = [
  'breakdown',
  'no_material',
  'changeover',
  'cleaning',
  'no_operator',
  'quality',
  'power',
  'maintenance',
];

function Reasons() {
  const { t, i18n } = useTranslation();
  const router = useRouter();
  const { data, error, reload } = useFresh(() => fetchDowntimeReasons(), { errorText: mfgErr });
  const open = (id: string) => router.navigate({ pathname: '/manufacturing/downtime-reasons/[id]', params: { id } });
  return (
    <FormSection
      icon="pause-circle-outline"
      title={t('mobile.mfg4.settings.reasons')}
      subtitle={t('mobile.mfg4.settings.reasons_hint')}
    >
      {!data && <PageState inline error={error} onRetry={() => reload()} />}
      {data?.length === 0 && <Text style={kit.muted}>{t('mobile.mfg4.settings.reasons_empty')}</Text>}
      {data?.map(({ id, code, planned, active, name_az, name_ru, name_en }, i) => (
        <InnerRow
          key={id}
          first={i === 0}
          title={ownName(i18n.language, name_az, name_ru, name_en)}
          sub={joined(
            !BUILT_IN.includes(code) && code,
            planned && t('mobile.mfg4.settings.reason_planned'),
            !active && t('mobile.mfg4.settings.inactive'),
          )}
          right={<Icon name="chevron-right" size={22} color={colors.textMuted} />}
          onPress={() => open(id)}
        />
      ))}
      <Button
        look="soft"
        tone="grey"
        icon="plus"
        leads
        label={t('mobile.mfg4.settings.reason_add')}
        onPress={() => open('new')}
      />
    </FormSection>
  );
}
