import { useFocusEffect, useRouter } from 'expo-router';
import { useCallback } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useFeatureAllowed } from '@/core/features';
import { useOrderControlStore } from '@/core/push';
import { hasPerm, useAuthStore } from '@/core/session';
import { FitText } from '@/ui/fitText';
import { Icon } from '@/ui/icon';
import { Tap } from '@/ui/tap';
import { colors, fonts } from '@/ui/theme';
import { useApprovalsStore } from './approvals';

const TABS = [
  { key: 'figures', icon: 'chart-box-outline', route: '/manager' },
  { key: 'approvals', icon: 'check-decagram-outline', route: '/manager/approvals' },
  { key: 'map', icon: 'map-marker-radius-outline', route: '/manager/map' },
  { key: 'reorder', icon: 'calendar-clock', route: '/order-control', perm: 'customers.reorder.view' },
] as const;

type Props = {
  active: 'figures' | 'approvals' | 'map';
  /** How many approvals wait, where the screen knows it. */
  count?: number;
};

/** The manager's screens side by side, with what waits there. */
export function ManagerTabs({ active, count }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const claims = useAuthStore((s) => s.claims);
  const allowed = useFeatureAllowed();
  const pending = useApprovalsStore((s) => s.pending);
  const late = useOrderControlStore((s) => s.late);
  const shown = TABS.filter((tab) => allowed(tab.route) && (!('perm' in tab) || hasPerm(claims, tab.perm)));

  const asksApprovals = count === undefined && shown.some(({ key }) => key === 'approvals');
  const asksLate = shown.some(({ key }) => key === 'reorder');
  useFocusEffect(
    useCallback(() => {
      if (asksApprovals) useApprovalsStore.getState().refresh();
      if (asksLate) useOrderControlStore.getState().refreshLate();
    }, [asksApprovals, asksLate]),
  );

  const waiting = { figures: 0, map: 0, approvals: count ?? pending, reorder: late };
  return (
    <View accessibilityRole="tablist" style={s.tabs}>
      {shown.map(({ key, icon, route }) => {
        const on = key === active;
        const n = waiting[key];
        const label = t(`mobile.mgr.tab_${key}`);
        const open = () => {
          if (on) return;
          if (key === 'reorder') router.navigate(route);
          else router.replace(route);
        };
        return (
          <Tap
            key={key}
            role="tab"
            name={n > 0 ? `${label}, ${n}` : label}
            on={on}
            onPress={open}
            style={[s.tab, on && s.on]}
          >
            <Icon name={icon} size={18} color={on ? colors.primaryText : colors.textMuted} />
            <FitText style={[s.label, on && s.labelOn]}>{label}</FitText>
            {n > 0 && (
              <View style={[s.badge, on && s.badgeOn]}>
                <Text style={[s.count, on && s.countOn]} maxFontSizeMultiplier={1.2}>
                  {n > 99 ? '99+' : n}
                </Text>
              </View>
            )}
          </Tap>
        );
      })}
    </View>
  );
}

const s = StyleSheet.create({
  tabs: { flexDirection: 'row', gap: 6 },
  tab: {
    flex: 1,
    minHeight: 52,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 3,
    paddingHorizontal: 4,
    borderRadius: 12,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.surface,
  },
  on: { borderColor: colors.primary, backgroundColor: colors.primary },
  label: { ...fonts.bodyMedium, fontSize: 12.5, color: colors.textMuted },
  labelOn: { ...fonts.bodyBold, color: colors.primaryText },
  badge: {
    position: 'absolute',
    top: 2,
    right: 1,
    minWidth: 18,
    height: 18,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 4,
    borderRadius: 9,
    backgroundColor: colors.danger,
  },
  badgeOn: { backgroundColor: colors.surface },
  count: { ...fonts.bodyBold, fontSize: 10.5, color: colors.primaryText },
  countOn: { color: colors.danger },
});
