import type { Href } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import type { HomeActivityItem } from '@/core/features';
import { codeText } from '@/i18n/codeText';
import { money } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { MenuGroup } from '@/ui/rows';
import { Tap } from '@/ui/tap';
import { colors, fonts } from '@/ui/theme';
import { useLink } from '@/ui/useLink';
import { activityGlyph } from './modules';

function ActivityRow({ item, first }: { item: HomeActivityItem; first: boolean }) {
  const open = useLink()(item.route as Href);
  const amount = item.amount === null || item.amount === '' || Number(item.amount) === 0 ? null : item.amount;
  return (
    <Tap style={[styles.row, !first && styles.divided]} onPress={open}>
      <View style={styles.tile}>
        <Icon name={activityGlyph(item.type)} size={20} color={colors.primary} />
      </View>
      <View style={styles.texts}>
        <Text style={styles.title} numberOfLines={1}>
          {item.doc_no || codeText('mobile.home.activity_type.', item.type)}
        </Text>
        {item.title ? (
          <Text style={styles.sub} numberOfLines={1}>
            {item.title}
          </Text>
        ) : null}
      </View>
      {amount !== null && <Text style={styles.amount}>{money(amount)}</Text>}
      {open && <Icon name="chevron-right" size={20} color={colors.textMuted} />}
    </Tap>
  );
}

export function RecentActivity({ items }: { items: HomeActivityItem[] }) {
  const { t } = useTranslation();
  return (
    <View style={styles.panel}>
      <Text style={styles.head} accessibilityRole="header">
        {t('mobile.home.recent_activity')}
      </Text>
      <MenuGroup>
        {items.map((item, i) => (
          <ActivityRow key={`${item.type}|${item.id}`} item={item} first={i === 0} />
        ))}
      </MenuGroup>
    </View>
  );
}

const styles = StyleSheet.create({
  panel: { gap: 10 },
  head: { ...fonts.bodyBold, fontSize: 17, color: colors.text },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 60,
    paddingHorizontal: 12,
    paddingVertical: 9,
  },
  divided: { borderTopWidth: 1, borderTopColor: colors.border },
  tile: {
    width: 38,
    height: 38,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 11,
    backgroundColor: '#F3F2F0',
  },
  texts: { flex: 1, gap: 1 },
  title: { ...fonts.bodyBold, fontSize: 15.5, color: colors.text },
  sub: { ...fonts.body, fontSize: 13.5, color: colors.textMuted },
  amount: { ...fonts.bodyBold, fontSize: 15, color: colors.text },
});
