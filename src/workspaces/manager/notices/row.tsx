import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import type { UserNotification } from '@/core/push';
import { fmtDateTime } from '@/ui/format';
import type { IconName } from '@/ui/icon';
import { IconTile } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { type Press, Tap } from '@/ui/tap';
import { colors, fonts } from '@/ui/theme';

const ICON: Partial<Record<string, IconName>> = {
  reorder_late: 'bell-alert-outline',
  reorder_summary: 'weather-sunset-up',
  reorder_task: 'clipboard-account-outline',
  reorder_task_opened: 'eye-check-outline',
  reorder_order_arrived: 'cart-check',
  sales_order: 'clipboard-list-outline',
  tax_deadline: 'calendar-alert',
};

export function NoticeRow({ notice, onPress }: { notice: UserNotification; onPress: Press }) {
  const { t } = useTranslation();
  const { kind, category, title, body, created_at, read_at } = notice;
  return (
    <Tap onPress={onPress} style={[kit.card, s.row, !read_at && s.unread]}>
      <IconTile icon={ICON[kind] ?? 'bell-outline'} tint={category === 'order_control' ? 'purple' : 'grey'} size={40} />
      <View style={s.texts}>
        <View style={s.head}>
          <Text style={[kit.text, kit.fill, !read_at && s.strong]} numberOfLines={2}>
            {title}
          </Text>
          {!read_at && <View accessible accessibilityLabel={t('mobile.oc.n_unread_mark')} style={s.dot} />}
        </View>
        {body ? (
          <Text style={s.body} numberOfLines={3}>
            {body}
          </Text>
        ) : null}
        <Text style={s.time}>{fmtDateTime(created_at)}</Text>
      </View>
    </Tap>
  );
}

const s = StyleSheet.create({
  row: { flexDirection: 'row', gap: 12, padding: 12, borderRadius: 14 },
  unread: { borderColor: '#CFC6F8', backgroundColor: '#F7F5FF' },
  texts: { flex: 1, gap: 2 },
  head: { flexDirection: 'row', alignItems: 'flex-start', gap: 8 },
  strong: fonts.bodyBold,
  dot: { width: 9, height: 9, marginTop: 6, borderRadius: 4.5, backgroundColor: colors.primary },
  body: { ...fonts.body, fontSize: 14.5, lineHeight: 20, color: colors.caption },
  time: { ...fonts.body, fontSize: 13, color: colors.textMuted },
});
