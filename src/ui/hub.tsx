import { type Href, useRouter } from 'expo-router';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useMenuAllowed } from '@/core/access';
import { hasPerm, useAuthStore } from '@/core/session';
import { Figures } from './figure';
import { Icon, type IconName } from './icon';
import { Notice } from './notice';
import { PageScroll } from './pageScroll';
import { SectionLabel } from './rows';
import { type Press, Tap } from './tap';
import { colors, fonts, type Tone } from './theme';
import { useLink } from './useLink';
import { WholeWords } from './wholeWords';

type Path = Extract<Href, string>;

export type HubItem = {
  /** The route that the tile opens; each stands once in a hub. */
  href: Path;
  icon: IconName;
  title: string;
  short?: string;
  subtitle?: string;
  tint?: Tone;
  /** Any one of them is enough. */
  perms?: readonly string[];
  badge?: number | string;
};

export type UrgentItem = { to: Path; text: string; icon: IconName; tint: Tone };

type UrgentRowsProps = { items: readonly UrgentItem[] | null | undefined; noneText?: string };

/** What must be done now; nothing while the counts are still loading. */
export function UrgentRows({ items, noneText }: UrgentRowsProps) {
  const { t } = useTranslation();
  const link = useLink();
  if (!items) return null;
  if (items.length === 0)
    return <Notice tone="green" icon="check-circle-outline" text={noneText ?? t('mobile.field.u_none')} />;
  return (
    <View style={s.urgent}>
      {items.map(({ to, text, icon, tint }) => (
        <Notice key={`${to} ${text}`} tone={tint} icon={icon} text={text} lines={2} onPress={link(to)} />
      ))}
    </View>
  );
}

export const ActionGrid = ({ children }: { children: ReactNode }) => <Figures across={3}>{children}</Figures>;

type ActionTileProps = {
  icon: IconName;
  label: string;
  to?: Href;
  onPress?: Press;
  badge?: number | string;
  /** What it does is under way. */
  busy?: boolean;
};

export function ActionTile({ icon, label, to, onPress, badge, busy }: ActionTileProps) {
  const router = useRouter();
  return (
    <Tap
      name={label}
      onPress={onPress ?? (to && (() => router.navigate(to)))}
      busy={busy}
      disabled={busy}
      style={[s.tile, busy && s.busy]}
    >
      <Icon name={icon} size={30} color={colors.primary} />
      <WholeWords style={s.label} numberOfLines={3}>
        {label}
      </WholeWords>
      {!!badge && (
        <View style={s.badge}>
          <Text style={s.count}>{badge}</Text>
        </View>
      )}
    </Tap>
  );
}

type HubProps = {
  items: readonly HubItem[];
  label?: string;
  children?: ReactNode;
  urgent?: readonly UrgentItem[] | null;
  refreshing?: boolean;
  onRefresh?: () => void;
};

/** The page on which a workspace opens: urgent work, then a tile for every screen that the user may open. */
export function Hub({ items, label, children, urgent, refreshing, onRefresh }: HubProps) {
  const allowed = useMenuAllowed();
  const claims = useAuthStore((session) => session.claims);
  const shown = items.filter(({ href, perms = [] }) => allowed(href) && hasPerm(claims, ...perms));
  return (
    <PageScroll refreshing={refreshing} onRefresh={onRefresh}>
      <UrgentRows items={urgent} />
      {children}
      {label && <SectionLabel>{label}</SectionLabel>}
      <ActionGrid>
        {shown.map(({ href, icon, title, short, badge }) => (
          <ActionTile key={href} icon={icon} label={short ?? title} to={href} badge={badge} />
        ))}
      </ActionGrid>
    </PageScroll>
  );
}

const s = StyleSheet.create({
  urgent: { gap: 6 },
  tile: {
    width: '100%',
    minHeight: 96,
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 4,
    paddingTop: 17, // the icons of a row stand on one line
    paddingBottom: 8,
    backgroundColor: colors.surface,
    borderWidth: 1,
    borderColor: colors.border,
    borderRadius: 16,
  },
  busy: { opacity: 0.5 },
  label: { ...fonts.bodyMedium, fontSize: 13.5, textAlign: 'center', color: colors.text },
  badge: {
    position: 'absolute',
    top: 6,
    right: 6,
    minWidth: 20,
    height: 20,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 6,
    backgroundColor: colors.danger,
    borderRadius: 10,
  },
  count: { ...fonts.bodyBold, fontSize: 12, color: colors.primaryText },
});
