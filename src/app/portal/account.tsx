import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { usePortalStore } from '@/core/portal';
import { displayHost, useServerStore } from '@/core/server';
import { codeText } from '@/i18n/codeText';
import { LangSwitcher } from '@/ui/langSwitcher';
import { PageScroll } from '@/ui/pageScroll';
import { Panel } from '@/ui/panel';
import { Avatar, MenuGroup, MenuRow, Pill, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { signOut } from '@/workspaces/portal/signOut';

export default function PortalAccount() {
  const { t } = useTranslation();
  const router = useRouter();
  const server = useServerStore((s) => s.baseUrl);
  const me = usePortalStore((s) => s.me);
  return (
    <PageScroll>
      <Panel>
        <View style={kit.row}>
          <Avatar name={me?.name || me?.phone || '?'} size={52} />
          <View style={kit.fill}>
            <Text style={kit.heading}>{me?.name || me?.phone || '—'}</Text>
            {!!me?.name && <Text style={kit.muted}>{me.phone}</Text>}
            <Pill tone="purple" label={codeText('portal.role_', me?.portal_role ?? 'viewer')} />
          </View>
        </View>
      </Panel>
      <SectionLabel>{t('mobile.mgmt.settings')}</SectionLabel>
      <MenuGroup>
        <MenuRow
          first
          icon="lock-outline"
          tint="purple"
          title={t('portal.set_secret_title')}
          subtitle={t('mobile.portal.password_desc')}
          onPress={() => router.navigate('/portal/password')}
        />
        <MenuRow
          icon="logout"
          tint="red"
          title={t('portal.sign_out')}
          subtitle={server ? displayHost(server) : undefined}
          onPress={signOut}
        />
      </MenuGroup>
      <SectionLabel>{t('mobile.portal.language')}</SectionLabel>
      <LangSwitcher />
    </PageScroll>
  );
}
