import { type Href, useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { displayHost, useServerStore } from '@/core/server';
import { hasPerm, useAuthStore } from '@/core/session';
import { logout } from '@/core/signIn';
import { Button } from '@/ui/button';
import { Icon, type IconName } from '@/ui/icon';
import { LangSwitcher } from '@/ui/langSwitcher';
import { MenuGroup } from '@/ui/rows';
import { ScreenHead } from '@/ui/screenHead';
import { Tap } from '@/ui/tap';
import { colors, fonts, spacing } from '@/ui/theme';

type Line = { icon: IconName; label: string; first?: boolean };

function Info({ icon, label, value, first }: Line & { value: string }) {
  return (
    <View style={[styles.row, !first && styles.divided]}>
      <Icon name={icon} size={22} color={colors.textMuted} />
      <Text style={styles.label}>{label}</Text>
      <Text style={styles.value} numberOfLines={1} selectable>
        {value}
      </Text>
    </View>
  );
}

function Link({ icon, label, href, first }: Line & { href: Href }) {
  const router = useRouter();
  return (
    <Tap role="link" name={label} style={[styles.row, !first && styles.divided]} onPress={() => router.navigate(href)}>
      <Icon name={icon} size={22} color={colors.primary} />
      <Text style={[styles.label, styles.link]}>{label}</Text>
      <Icon name="chevron-right" size={22} color={colors.textMuted} />
    </Tap>
  );
}

export default function AccountScreen() {
  const { t } = useTranslation();
  const claims = useAuthStore((s) => s.claims);
  const server = useServerStore((s) => s.baseUrl);
  const [leaving, setLeaving] = useState(false);
  const signOut = () => {
    setLeaving(true); // until the screen goes: a server that does not answer is waited for
    logout().catch(() => setLeaving(false));
  };
  const ordersControlled = hasPerm(claims, 'customers.reorder.view', 'customers.reorder.own');

  return (
    <SafeAreaView style={styles.page}>
      <ScreenHead title={t('mobile.home.account')} />
      <ScrollView contentContainerStyle={styles.content}>
        <MenuGroup>
          <Info first icon="account-circle-outline" label={t('mobile.account.role')} value={claims?.role || '—'} />
          <Info
            icon="server-network-outline"
            label={t('mobile.account.server')}
            value={server ? displayHost(server) : '—'}
          />
        </MenuGroup>
        <MenuGroup>
          <Link first icon="bell-outline" label={t('mobile.oc.notif_title')} href="/notifications" />
          {ordersControlled && (
            <Link icon="bell-cog-outline" label={t('mobile.oc.n_settings')} href="/notifications/settings" />
          )}
        </MenuGroup>
        <MenuGroup>
          <Link first icon="shield-lock-outline" label={t('mobile.admin_extra.hub_security')} href="/security" />
          <Link icon="bug-outline" label={t('mobile.logs.title')} href="/logs" />
          <Link icon="swap-horizontal" label={t('mobile.account.change_server')} href="/connect" />
        </MenuGroup>
        <LangSwitcher style={styles.lang} />
        <Button
          label={t('mobile.common.signout')}
          icon="logout"
          look="line"
          tone="red"
          size="l"
          busy={leaving}
          onPress={signOut}
        />
      </ScrollView>
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: colors.bg },
  content: { padding: spacing.md, gap: spacing.md },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 54,
    paddingHorizontal: 14,
    paddingVertical: 8,
  },
  divided: { borderTopWidth: 1, borderTopColor: colors.border },
  label: { ...fonts.body, flexShrink: 0, fontSize: 16, color: colors.textMuted },
  link: { ...fonts.bodyMedium, flex: 1, color: colors.text },
  value: { ...fonts.bodyBold, flex: 1, fontSize: 16, color: colors.text, textAlign: 'right' },
  lang: { alignSelf: 'center', marginVertical: spacing.xs },
});
