import { useFocusEffect, useRouter } from 'expo-router';
import { useCallback, useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import {
  fetchActivity,
  type HomeActivityItem,
  type HomePayload,
  keptHome,
  loadHome,
  useFeatureAllowed,
} from '@/core/features';
import { canOrderControl, useOrderControlStore } from '@/core/push';
import { canManage, useAuthStore } from '@/core/session';
import { useUiLayoutStore } from '@/core/uiLayout';
import { textOf } from '@/i18n/i18n';
import { NotificationsBell } from '@/ui/bell';
import { Button } from '@/ui/button';
import { ownText } from '@/ui/errors';
import { FitText } from '@/ui/fitText';
import { SearchBox } from '@/ui/form';
import { lower } from '@/ui/format';
import { Icon, type IconName } from '@/ui/icon';
import { Mark } from '@/ui/mark';
import { PageScroll } from '@/ui/pageScroll';
import { MenuGroup, MenuRow } from '@/ui/rows';
import { Tap } from '@/ui/tap';
import { colors, fonts, spacing } from '@/ui/theme';
import { RecentActivity } from '@/workspaces/home/activity';
import { LeftByOthers } from '@/workspaces/home/leftWork';
import { ModuleLayout } from '@/workspaces/home/moduleCards';
import { COMPACT_FROM, homeCards } from '@/workspaces/home/modules';
import { useApprovalsStore } from '@/workspaces/manager/approvals';

function useHome() {
  const { language } = useTranslation().i18n;
  const [home, setHome] = useState<HomePayload | null>(null);
  const [activity, setActivity] = useState<HomeActivityItem[]>([]);
  const [error, setError] = useState<string | null>(null);

  const load = useCallback(async () => {
    setError(null);
    try {
      setHome(await loadHome());
    } catch (e) {
      setError(ownText(e));
      return;
    }
    setActivity(
      await fetchActivity().then(
        (a) => a.items ?? [],
        () => [],
      ),
    );
  }, []);

  useEffect(() => {
    keptHome().then((copy) => setHome((now) => now ?? copy)); // the workspaces that work offline wait for no answer
  }, []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the server answers in the user's language
  useEffect(() => {
    load();
  }, [load, language]);

  return { home, activity, error, load };
}

/** The whole screen in place of the workspaces: an icon, what is the matter, and a way on. */
function Message({
  icon,
  title,
  body,
  onRetry,
}: {
  icon: IconName;
  title: string;
  body: string;
  onRetry?: () => void;
}) {
  const { t } = useTranslation();
  return (
    <View style={styles.message}>
      <Icon name={icon} size={44} color={colors.textMuted} />
      <Text style={styles.messageTitle}>{title}</Text>
      <Text style={styles.messageBody}>{body}</Text>
      {onRetry && <Button label={t('mobile.home.retry')} icon="refresh" onPress={onRetry} size="l" />}
    </View>
  );
}

function Head({ home }: { home: HomePayload }) {
  const { t } = useTranslation();
  const router = useRouter();
  const name = home.user?.name?.trim() ?? '';
  return (
    <>
      <View style={styles.line}>
        <Mark size={34} />
        <Text style={styles.brand} maxFontSizeMultiplier={1.3} numberOfLines={1}>
          {t('app.name_first')}
          <Text style={{ color: colors.primary }}>{t('app.name_second')}</Text>
        </Text>
        <NotificationsBell />
        <Tap name={t('mobile.home.account')} style={styles.avatar} onPress={() => router.navigate('/account')}>
          <Text style={styles.avatarText} maxFontSizeMultiplier={1.2}>
            {name.charAt(0).toUpperCase() || '?'}
          </Text>
        </Tap>
      </View>
      <View style={styles.line}>
        <View style={styles.greeting}>
          <Text style={styles.welcome}>{t('mobile.home.welcome_back')}</Text>
          <FitText style={styles.name}>{name}</FitText>
        </View>
        <View style={styles.company}>
          <Icon name="office-building-outline" size={20} color={colors.primary} />
          <View style={styles.companyTexts}>
            <Text style={styles.tenant} numberOfLines={1}>
              {home.tenant.name}
            </Text>
            {home.branch && (
              <Text style={styles.branch} numberOfLines={1}>
                {home.branch.name}
              </Text>
            )}
          </View>
        </View>
      </View>
    </>
  );
}

export default function Home() {
  const { t } = useTranslation();
  const router = useRouter();
  const { home, activity, error, load } = useHome();
  const [refreshing, setRefreshing] = useState(false);
  const [query, setQuery] = useState('');
  const claims = useAuthStore((s) => s.claims);
  const featureAllowed = useFeatureAllowed();

  const orderControl = canOrderControl(claims) && featureAllowed('/order-control');
  const approves = (home?.modules.some((m) => m.code === 'manager') ?? false) && featureAllowed('/manager/approvals');
  useFocusEffect(
    useCallback(() => {
      if (approves) useApprovalsStore.getState().refresh();
    }, [approves]),
  );
  useFocusEffect(
    useCallback(() => {
      if (orderControl) useOrderControlStore.getState().refreshLate();
    }, [orderControl]),
  );

  const refresh = async () => {
    setRefreshing(true);
    await Promise.all([load(), useUiLayoutStore.getState().refresh()]);
    setRefreshing(false);
  };

  if (error !== null) {
    return (
      <SafeAreaView style={styles.page}>
        <Message icon="cloud-off-outline" title={t('mobile.home.load_error')} body={error} onRetry={load} />
      </SafeAreaView>
    );
  }
  if (!home) {
    return (
      <SafeAreaView style={[styles.page, styles.message]}>
        <ActivityIndicator size="large" color={colors.primary} />
        <Text style={styles.messageBody}>{t('mobile.home.loading')}</Text>
      </SafeAreaView>
    );
  }

  const cards = homeCards(home.modules, orderControl);
  const compact = cards.length >= COMPACT_FROM;
  const wanted = lower(query.trim());
  const shown = wanted ? cards.filter((m) => lower(textOf(m.name_key)).includes(wanted)) : cards;

  return (
    <SafeAreaView style={styles.page} edges={['top', 'left', 'right']}>
      <PageScroll refreshing={refreshing} onRefresh={refresh} gap={18}>
        <Head home={home} />
        <LeftByOthers />
        {compact && <SearchBox placeholder={t('mobile.home.search_modules')} value={query} onChangeText={setQuery} />}
        {canManage(claims) && !wanted && (
          <MenuGroup>
            <MenuRow
              first
              icon="view-dashboard-outline"
              tint="purple"
              title={t('mobile.dashboard.title')}
              subtitle={t('mobile.home.dashboard_desc')}
              onPress={() => router.navigate('/manage')}
            />
          </MenuGroup>
        )}
        {cards.length > 0 ? (
          <ModuleLayout modules={shown} total={cards.length} compact={compact} />
        ) : (
          <Message
            icon="lock-outline"
            title={t('mobile.home.no_modules_title')}
            body={t('mobile.home.no_modules_body')}
          />
        )}
        {activity.length > 0 && <RecentActivity items={activity} />}
      </PageScroll>
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: colors.bg },
  line: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  brand: { ...fonts.display, flex: 1, fontSize: 20, color: colors.text },
  avatar: {
    width: 42,
    height: 42,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 21,
    backgroundColor: colors.primary,
  },
  avatarText: { ...fonts.bodyBold, fontSize: 18, color: colors.primaryText },
  greeting: { flex: 1 },
  welcome: { ...fonts.body, fontSize: 15, color: colors.textMuted },
  name: { ...fonts.display, fontSize: 25, color: colors.text },
  company: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    maxWidth: '50%',
    paddingHorizontal: 12,
    paddingVertical: 8,
    borderRadius: 14,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.surface,
  },
  companyTexts: { flexShrink: 1 },
  tenant: { ...fonts.bodyBold, fontSize: 14, color: colors.text },
  branch: { ...fonts.body, fontSize: 13, color: colors.textMuted },
  message: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', gap: 12, padding: spacing.lg },
  messageTitle: { ...fonts.display, fontSize: 19, color: colors.text, textAlign: 'center' },
  messageBody: { ...fonts.body, fontSize: 15.5, lineHeight: 22, color: colors.textMuted, textAlign: 'center' },
});
