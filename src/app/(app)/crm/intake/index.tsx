import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { fmtDateTime, joined } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { ListRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { kindText, ownersText } from '@/workspaces/crm/channel/facts';
import { fetchChannels } from '@/workspaces/crm/channels';
import { crmErr } from '@/workspaces/crm/errors';

/** Where leads come in by themselves. */
export default function Channels() {
  const { t } = useTranslation();
  const router = useRouter();
  const { data, error, refreshing, reload } = useFresh(fetchChannels, { errorText: crmErr });
  return (
    <ListFrame
      items={data}
      keyOf={(one) => one.id}
      row={(one) => (
        <ListRow
          title={one.name}
          subtitle={joined(
            kindText(one.kind),
            one.source_name,
            ownersText(one),
            one.last_received_at
              ? t('crm.intake.last', { at: fmtDateTime(one.last_received_at) })
              : t('crm.intake.never'),
            !one.is_active && t('crm.intake.inactive'),
          )}
          subLines={6}
          value={String(one.received_count)}
          onPress={() => router.navigate({ pathname: '/crm/intake/[id]', params: { id: one.id } })}
        />
      )}
      head={
        <>
          <AddButton label={t('crm.intake.new')} to="/crm/intake/form" />
          <Text style={kit.muted}>{t('crm.intake.sub')}</Text>
        </>
      }
      error={error}
      errorAbove
      empty={t('crm.intake.empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}
