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
import { useRecord, useRowAction } from '@/ui/useRecord';
import { type ApiKey, createApiKey, deleteApiKey, fetchApiKeys, revokeApiKey } from '@/workspaces/admin/apiKeys';

function KeyRow({ apiKey, reload }: { apiKey: ApiKey; reload: () => unknown }) {
  const { t } = useTranslation();
  const { id, name, key_preview, last_used_at, revoked_at } = apiKey;
  const { act } = useRowAction(reload, { title: name, row: apiKey });
  const choose = () =>
    alert(name, t('mobile.admin_extra.key_action'), [
      { text: t('mobile.admin_lists.no'), style: 'cancel' },
      ...(revoked_at
        ? []
        : [
            {
              text: t('mobile.admin_extra.revoke'),
              style: 'destructive' as const,
              onPress: () => void act('revoke', () => revokeApiKey(id)),
            },
          ]),
      {
        text: t('mobile.admin_lists.delete'),
        style: 'destructive',
        onPress: () => void act('delete', () => deleteApiKey(id)),
      },
    ]);
  return (
    <ListRow
      title={name}
      subtitle={`${key_preview} · ${
        last_used_at
          ? t('mobile.admin_extra.used', { at: fmtDateTime(last_used_at) })
          : t('mobile.admin_extra.never_used')
      }`}
      subLines={4}
      value={revoked_at ? t('mobile.admin_extra.revoked') : t('mobile.admin_lists.active')}
      valueColor={revoked_at ? colors.textMuted : TINT.green.fg}
      onPress={choose}
    />
  );
}

export default function ApiKeysScreen() {
  const { t } = useTranslation();
  const keys = useRecord(() => fetchApiKeys(), { focus: false });
  const [name, setName] = useState('');
  const [secret, setSecret] = useState<string | null>(null); // kept nowhere else

  const page = useRef<ScrollView>(null);
  const create = () => {
    page.current?.scrollTo({ y: 0 }); // what comes of it shows there
    const wanted = name.trim();
    if (!wanted) return keys.refuse(t('mobile.admin_lists.err_name'));
    return keys.act(
      'create',
      () => createApiKey(wanted),
      ({ plaintext_key }) => {
        setSecret(plaintext_key ?? null);
        if (!plaintext_key) keys.refuse(t('mobile.admin_extra.key_lost'));
        setName('');
      },
    );
  };
  const error = keys.refusal ?? keys.error;
  return (
    <PageScroll
      ref={page}
      refreshing={keys.refreshing}
      onRefresh={() => keys.reload(true)}
      foot={<FooterButton label={t('mobile.admin_extra.key_create')} onPress={create} busy={keys.busy !== null} />}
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
          editable={!keys.sending}
        />
      </FormSection>
      {error && <ErrorLine text={error} />}
      {!keys.data && !keys.error && <PageState inline />}
      {keys.data?.map((key) => (
        <KeyRow key={key.id} apiKey={key} reload={keys.reload} />
      ))}
    </PageScroll>
  );
}
