import type { ReactNode } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { Figure } from './figure';
import { unbroken, upper } from './format';
import { Icon, type IconName } from './icon';
import { ONE_LINE } from './styles';
import { type Press, Tap } from './tap';
import { colors, fonts, TINT, type Tone } from './theme';

type PillProps = { label: string; tone: Tone; color?: string | null };

/** `color` is one of the company's own choosing, as #RRGGBB; anything else leaves the tone. */
export function Pill({ label, tone, color }: PillProps) {
  const { fg, bg } = color && /^#[0-9a-f]{6}$/i.test(color) ? { fg: color, bg: `${color}1F` } : TINT[tone];
  return (
    <View style={s.pillLine}>
      <View style={[s.pill, { backgroundColor: bg }]}>
        <View style={[s.dot, { backgroundColor: fg }]} />
        <Text style={[s.pillText, { color: fg }]} numberOfLines={2}>
          {label}
        </Text>
      </View>
    </View>
  );
}

export function IconTile({ icon, tint, size = 44 }: { icon: IconName; tint: Tone; size?: number }) {
  const { fg, bg } = TINT[tint];
  const box = { width: size, height: size, borderRadius: 0.28 * size, backgroundColor: bg };
  return (
    <View style={[s.centred, box]}>
      <Icon name={icon} size={Math.round(0.58 * size)} color={fg} />
    </View>
  );
}

const FACES: Tone[] = ['purple', 'blue', 'green', 'orange', 'pink', 'teal'];

/** The same name always has the same colour. */
export function avatarOf(name: string): { initials: string; tone: Tone } {
  const initials = (name.match(/(?<![\p{L}\p{N}])[\p{L}\p{N}]/gu) ?? []).slice(0, 2).join('').toUpperCase();
  let hash = 0;
  for (let i = 0; i < name.length; i++) hash = (Math.imul(hash, 31) + name.charCodeAt(i)) | 0;
  return { initials: initials || '?', tone: FACES[Math.abs(hash) % FACES.length] };
}

export function Avatar({ name, size = 40 }: { name: string; size?: number }) {
  const { initials, tone } = avatarOf(name);
  const { fg, bg } = TINT[tone];
  return (
    <View style={[s.centred, { width: size, height: size, borderRadius: size / 2, backgroundColor: bg }]}>
      <Text style={[fonts.bodyBold, { fontSize: 0.38 * size, color: fg }]} allowFontScaling={false}>
        {initials}
      </Text>
    </View>
  );
}

export function SectionLabel({ children }: { children: string }) {
  return (
    <Text style={s.section} accessibilityRole="header">
      {upper(children)}
    </Text>
  );
}

export function MenuGroup({ children }: { children: ReactNode }) {
  return <View style={s.group}>{children}</View>;
}

type MenuRowProps = {
  icon: IconName;
  tint: Tone;
  title: string;
  subtitle?: string;
  /** How many lines the title may take, and the subtitle. */
  lines?: 1 | 2;
  subLines?: number;
  right?: ReactNode;
  onPress?: Press;
  first?: boolean;
  disabled?: boolean;
};

export function MenuRow({ icon, tint, title, subtitle, lines = 1, subLines = 1, ...p }: MenuRowProps) {
  const { right, onPress, first, disabled } = p;
  return (
    <Tap onPress={onPress} disabled={disabled} style={[s.menuRow, !first && s.divided, disabled && s.off]}>
      <IconTile icon={icon} tint={tint} size={41} />
      <View style={s.fill}>
        <Text style={s.menuTitle} numberOfLines={Math.max(lines, ONE_LINE)}>
          {title}
        </Text>
        {!!subtitle && (
          <Text style={s.menuSub} numberOfLines={Math.max(subLines, ONE_LINE)}>
            {subtitle}
          </Text>
        )}
      </View>
      {right}
      <Icon name="chevron-right" size={24} color={colors.text} />
    </Tap>
  );
}

const NARROW = 350; // a screen on which the texts of a row need the room of its icon

type ListRowProps = {
  title: string;
  subtitle?: string | null;
  value?: string;
  valueColor?: string;
  valueStruck?: boolean;
  icon?: IconName;
  tint?: Tone;
  avatar?: string;
  badge?: { label: string; tone: Tone } | null;
  /** How many lines the title may take. */
  lines?: 1 | 2 | 3;
  /** How many the subtitle may take: two, unless all of it is needed. */
  subLines?: number;
  onPress?: Press;
  /** Below the texts. */
  children?: ReactNode;
};

export function ListRow(p: ListRowProps) {
  const { title, subtitle, value, valueColor = colors.text, valueStruck, icon, tint = 'purple', avatar, badge } = p;
  const narrow = useWindowDimensions().width < NARROW;
  const more = narrow || value !== undefined ? 2 : 0; // lines, where the texts have little room
  const lines = Math.max(p.lines ?? 2, ONE_LINE) + more;
  return (
    <Tap onPress={p.onPress} style={[s.listRow, narrow && s.close]}>
      {icon && <IconTile icon={icon} tint={tint} size={narrow ? 30 : 40} />}
      {avatar !== undefined && <Avatar name={avatar} size={narrow ? 30 : 40} />}
      <View style={s.fill}>
        <Text style={s.listTitle} numberOfLines={lines}>
          {unbroken(title)}
        </Text>
        {!!subtitle && (
          <Text style={s.listSub} numberOfLines={(p.subLines ?? 2) + more}>
            {unbroken(subtitle)}
          </Text>
        )}
        {badge && <Pill {...badge} />}
        {p.children}
      </View>
      {value !== undefined && (
        <Text style={[s.listValue, { color: valueColor }, valueStruck && s.struck]} numberOfLines={1}>
          {value}
        </Text>
      )}
      {p.onPress && <Icon name="chevron-right" size={22} color={colors.textMuted} />}
    </Tap>
  );
}

type StatCardProps = { icon: IconName; tint: Tone; value: string; label: string; onPress?: Press };

export function StatCard({ icon, tint, value, label, onPress }: StatCardProps) {
  const narrow = useWindowDimensions().width < NARROW;
  return (
    <Figure
      lead={<IconTile icon={icon} tint={tint} size={narrow ? 30 : 44} />}
      value={value}
      label={label}
      valueFirst
      size={20}
      onPress={onPress}
    />
  );
}

const s = StyleSheet.create({
  centred: { alignItems: 'center', justifyContent: 'center' },
  fill: { flex: 1 },
  pillLine: { flexDirection: 'row', marginTop: 3 },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    minHeight: 21,
    flexShrink: 1,
    paddingHorizontal: 8,
    borderRadius: 11,
  },
  dot: { width: 7, height: 7, borderRadius: 3.5 },
  pillText: { ...fonts.bodyMedium, flexShrink: 1, fontSize: 12.5 },
  section: { ...fonts.bodyBold, marginTop: 8, fontSize: 13, letterSpacing: 1.4, color: colors.textMuted },
  group: {
    overflow: 'hidden',
    backgroundColor: colors.surface,
    borderWidth: 1,
    borderColor: colors.border,
    borderRadius: 18,
  },
  menuRow: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 60,
    paddingHorizontal: 14,
    paddingVertical: 9,
  },
  off: { opacity: 0.5 },
  divided: { borderTopWidth: 1, borderTopColor: colors.border },
  menuTitle: { ...fonts.displayMedium, fontSize: 17, color: colors.text },
  menuSub: { ...fonts.body, fontSize: 14.5, color: colors.textMuted },
  listRow: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 60,
    paddingHorizontal: 12,
    paddingVertical: 10,
    backgroundColor: colors.surface,
    borderWidth: 1,
    borderColor: colors.border,
    borderRadius: 14,
  },
  close: { gap: 8 },
  listTitle: { ...fonts.bodyBold, fontSize: 16, color: colors.text },
  listSub: { ...fonts.body, fontSize: 13.5, color: colors.textMuted },
  listValue: { ...fonts.bodyBold, maxWidth: '45%', fontSize: 15.5 },
  struck: { color: colors.textMuted, textDecorationLine: 'line-through' },
});
