import { type Href, useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { courierKey, type HomeModule, useFeaturesStore } from '@/core/features';
import { useOrderControlStore } from '@/core/push';
import { textOf } from '@/i18n/i18n';
import { FitText } from '@/ui/fitText';
import { Icon } from '@/ui/icon';
import { Tap } from '@/ui/tap';
import { colors, fonts } from '@/ui/theme';
import { useApprovalsStore } from '@/workspaces/manager/approvals';
import { moduleVisual } from './modules';

type Size = 'hero' | 'wide' | 'grid' | 'compact';

function Badge({ count }: { count: number }) {
  if (count <= 0) return null;
  return (
    <View style={styles.badge}>
      <Text style={styles.badgeText} maxFontSizeMultiplier={1.2}>
        {count > 99 ? '99+' : count}
      </Text>
    </View>
  );
}

function useBadge(code: string) {
  const approvals = useApprovalsStore((s) => (code === 'manager' ? s.pending : 0));
  const late = useOrderControlStore((s) => (code === 'order_control' ? s.late : 0));
  return approvals + late;
}

export function ModuleCard({ module, size }: { module: HomeModule; size: Size }) {
  useTranslation(); // the card's texts follow the language
  const router = useRouter();
  const label = useFeaturesStore((s) => s.courierLabel);
  const badge = useBadge(module.code);
  const { glyph, tint, wash } = moduleVisual(module.icon, module.code);
  const inRow = size === 'hero' || size === 'wide';
  const side = size === 'hero' ? 64 : size === 'wide' ? 52 : 44;
  const title = textOf(courierKey(module.name_key, label));

  return (
    <Tap
      name={badge > 0 ? `${title}, ${badge}` : title}
      style={[styles.card, inRow ? styles.row : styles.column]}
      onPress={() => router.navigate(module.route as Href)}
    >
      <View style={[styles.tile, { width: side, height: side, borderRadius: side * 0.28, backgroundColor: wash }]}>
        <Icon name={glyph} size={side / 2} color={tint} />
        <Badge count={badge} />
      </View>
      <View style={inRow ? styles.texts : styles.textsBelow}>
        <FitText style={[styles.title, size === 'hero' && styles.heroTitle]}>{title}</FitText>
        {size !== 'compact' && (
          <Text style={styles.description} numberOfLines={2}>
            {textOf(courierKey(module.desc_key, label))}
          </Text>
        )}
      </View>
      <View style={!inRow && styles.corner}>
        <Icon name="chevron-right" size={22} color={colors.textMuted} />
      </View>
    </Tap>
  );
}

export function ModuleLayout({ modules, total, compact }: { modules: HomeModule[]; total: number; compact: boolean }) {
  const inRow = total <= 2;
  const size: Size = total === 1 ? 'hero' : total === 2 ? 'wide' : compact ? 'compact' : 'grid';
  return (
    <View style={inRow ? styles.stack : styles.grid}>
      {modules.map((module) => (
        <View key={module.code} style={!inRow && styles.half}>
          <ModuleCard module={module} size={size} />
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  stack: { gap: 12 },
  grid: { flexDirection: 'row', flexWrap: 'wrap', margin: -6 },
  half: { width: '50%', padding: 6 },
  card: {
    borderRadius: 18,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.surface,
    padding: 14,
    gap: 12,
  },
  row: { flexDirection: 'row', alignItems: 'center', gap: 14 },
  column: { flexGrow: 1 },
  corner: { position: 'absolute', top: 12, right: 8 },
  tile: { alignItems: 'center', justifyContent: 'center' },
  texts: { flex: 1, gap: 3 },
  textsBelow: { gap: 3 },
  title: { ...fonts.bodyBold, fontSize: 16.5, color: colors.text },
  heroTitle: { fontSize: 20 },
  description: { ...fonts.body, fontSize: 13.5, lineHeight: 18, color: colors.textMuted },
  badge: {
    position: 'absolute',
    top: -7,
    right: -9,
    minWidth: 22,
    height: 22,
    paddingHorizontal: 5,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 11,
    borderWidth: 2,
    borderColor: colors.surface,
    backgroundColor: colors.danger,
  },
  badgeText: { ...fonts.bodyBold, fontSize: 11.5, color: colors.primaryText },
});
