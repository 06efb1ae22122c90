import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type ScrollView, Text } from 'react-native';
import { alert } from '@/platform/alert';
import { shareText } from '@/platform/files';
import { ErrorLine } from '@/ui/errorLine';
import { Field, FormSection } from '@/ui/form';
import { fmtDateTime } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { ListRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts, TINT } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useFresh } from '@/ui/useFresh';
import { useStay } from '@/ui/useStay';
import { type ApiKey, createApiKey, deleteApiKey, fetchApiKeys, revokeApiKey } from '@/workspaces/admin/apiKeys';

export default function ApiKeysScreen() {
  const { t } = useTranslation();
  const keys = useFresh(() => fetchApiKeys(), { focus: false });
  const [name, setName] = useState('');
  const [secret, setSecret] = useState<string | null>(null); // kept nowhere else
  const { busy, error, setError, run } = useAction();
  useStay(busy === 'create');

  const page = useRef<ScrollView>(null);
  const create = () => {
    page.current?.scrollTo({ y: 0 }); // what comes of it shows there
    const wanted = name.trim();
    if (!wanted) return setError(t('mobile.admin_lists.err_name'));
    return run('create', async () => {
      const { plaintext_key } = await createApiKey(wanted);
      setSecret(plaintext_key ?? null);
      if (!plaintext_key) setError(t('mobile.admin_extra.key_lost'));
      setName('');
      await keys.reload();
    });
  };
  const change = (work: (id: string) => Promise<unknown>, id: string) =>
    run('change', async () => {
      await work(id);
      await keys.reload();
    });
  const choose = ({ id, name, revoked_at }: ApiKey) =>
    alert(name, t('mobile.admin_extra.key_action'), [
      { text: t('mobile.admin_lists.no'), style: 'cancel' },
      ...(revoked_at
        ? []
        : [
            {
              text: t('mobile.admin_extra.revoke'),
              style: 'destructive' as const,
              onPress: () => void change(revokeApiKey, id),
            },
          ]),
      { text: t('mobile.admin_lists.delete'), style: 'destructive', onPress: () => void change(deleteApiKey, id) },
    ]);

  const shownError = error ?? keys.error;
  return (
    <PageScroll
      ref={page}
      refreshing={keys.refreshing}
      onRefresh={() => keys.reload(true)}
      foot={
        <FooterButton
          label={t('mobile.admin_extra.key_create')}
          onPress={create}
          busy={busy === 'create'}
          disabled={busy !== null}
        />
      }
    >
      {secret && (
        <Notice tone="green" text={t('mobile.admin_extra.key_created')}>
          <Text selectable style={{ ...fonts.mono, fontSize: 15, color: colors.text }}>
            {secret}
          </Text>
          <Tap onPress={() => shareText(secret)}>
            <Text style={kit.link}>{t('mobile.admin_extra.key_share')}</Text>
          </Tap>
        </Notice>
      )}
      <FormSection
        icon="key-plus"
        title={t('mobile.admin_extra.key_new')}
        subtitle={t('mobile.admin_extra.key_new_sub')}
      >
        <Field
          label={t('mobile.admin_lists.name')}
          placeholder={t('mobile.admin_extra.key_name_ph')}
          value={name}
          onChangeText={setName}
          editable={busy !== 'create'}
        />
      </FormSection>
      {shownError && <ErrorLine text={shownError} />}
      {!keys.data && !keys.error && <PageState inline />}
      {keys.data?.map((key) => (
        <ListRow
          key={key.id}
          title={key.name}
          subtitle={`${key.key_preview} · ${
            key.last_used_at
              ? t('mobile.admin_extra.used', { at: fmtDateTime(key.last_used_at) })
              : t('mobile.admin_extra.never_used')
          }`}
          value={key.revoked_at ? t('mobile.admin_extra.revoked') : t('mobile.admin_lists.active')}
          valueColor={key.revoked_at ? colors.textMuted : TINT.green.fg}
          onPress={busy ? undefined : () => choose(key)}
        />
      ))}
    </PageScroll>
  );
}
