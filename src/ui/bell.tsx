import { useFocusEffect, useRouter } from 'expo-router';
import { useCallback } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useOrderControlStore } from '@/core/push';
import { Icon } from './icon';
import { Tap } from './tap';
import { colors, fonts } from './theme';

/** The user's unread notifications, counted anew whenever the screen comes into view. */
export function NotificationsBell({ size = 40 }: { size?: number }) {
  const { t } = useTranslation();
  const router = useRouter();
  const unread = useOrderControlStore((store) => store.unread);
  const refresh = useOrderControlStore((store) => store.refreshUnread);
  useFocusEffect(
    useCallback(() => {
      refresh();
    }, [refresh]),
  );
  const title = t('mobile.oc.notif_title');
  return (
    <Tap
      name={unread > 0 ? `${title}, ${t('mobile.oc.n_unread', { n: unread })}` : title}
      onPress={() => router.navigate('/notifications')}
      style={[s.bell, { width: size, height: size, borderRadius: size / 2 }]}
    >
      <Icon
        name={unread > 0 ? 'bell-badge-outline' : 'bell-outline'}
        size={Math.round(size * 0.55)}
        color={colors.text}
      />
      {unread > 0 && (
        <View style={s.badge}>
          <Text style={s.count} allowFontScaling={false}>
            {unread > 99 ? '99+' : unread}
          </Text>
        </View>
      )}
    </Tap>
  );
}

const s = StyleSheet.create({
  bell: {
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.surface,
    borderWidth: 1,
    borderColor: colors.border,
  },
  badge: {
    position: 'absolute',
    top: -3,
    right: -3,
    minWidth: 18,
    height: 18,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 4,
    backgroundColor: colors.danger,
    borderRadius: 9,
  },
  count: { ...fonts.bodyBold, fontSize: 11, color: colors.primaryText },
});
