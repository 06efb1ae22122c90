import { type Href, useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useFeatureAllowed } from '@/core/features';
import { useAuthStore } from '@/core/session';
import { ChipSet } from '@/ui/chipSet';
import { FitText } from '@/ui/fitText';
import { Icon } from '@/ui/icon';
import { Tap } from '@/ui/tap';
import { colors, fonts } from '@/ui/theme';
import { AVTO_ROLES, type AvtoRole, type AvtoTabKey, avtoRoleHome, avtoTabs } from './roles';

type Props = {
  active: AvtoTabKey;
  /** How many approvals wait. */
  pending?: number;
  /** How many parts lie in the counter's basket. */
  basket?: number;
};

/** The top of a main screen: the user's roles in the dealership, and the tabs of this one. */
export function AvtoTabs({ active, pending = 0, basket = 0 }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const claims = useAuthStore((s) => s.claims);
  const { role, roles, tabs } = avtoTabs(active, claims, useFeatureAllowed());
  const counts: Partial<Record<AvtoTabKey, number>> = { approvals: pending, p_counter: basket };
  const go = (route: string) => router.replace(route as Href);
  const rowOf = (one: AvtoRole) => AVTO_ROLES.find((row) => row.role === one) ?? AVTO_ROLES[0];
  if (roles.length < 2 && tabs.length < 2) return null;
  return (
    <View style={s.top}>
      {roles.length > 1 && (
        <ChipSet
          scroll
          look="tint"
          options={roles.map((row) => row.role)}
          value={role}
          onChange={(next) => {
            if (next !== role) go(avtoRoleHome(next));
          }}
          labelOf={(one) => t(rowOf(one).label)}
          iconOf={(one) => rowOf(one).icon}
        />
      )}
      {tabs.length > 1 && (
        <View accessibilityRole="tablist" style={s.bar}>
          {tabs.map(({ key, icon, label, route }) => {
            const on = key === active;
            const count = counts[key] ?? 0;
            const badge = count > 99 ? '99+' : String(count);
            return (
              <Tap
                key={key}
                role="tab"
                on={on}
                plain
                name={count > 0 ? `${t(label)}: ${badge}` : t(label)}
                onPress={() => {
                  if (!on) go(route);
                }}
                style={[s.tab, on && s.on]}
              >
                <Icon name={icon} size={20} color={on ? colors.primary : colors.textMuted} />
                {count > 0 ? (
                  <Text style={s.badge}>{badge}</Text>
                ) : (
                  <FitText style={[s.label, on && s.labelOn]}>{t(label)}</FitText>
                )}
              </Tap>
            );
          })}
        </View>
      )}
    </View>
  );
}

const s = StyleSheet.create({
  top: { gap: 8 },
  bar: { flexDirection: 'row', gap: 4, padding: 4, borderRadius: 12, backgroundColor: colors.chip },
  tab: {
    flex: 1,
    minHeight: 46,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 2,
    paddingHorizontal: 3,
    borderRadius: 9,
  },
  on: { backgroundColor: colors.surface, boxShadow: '0px 1px 3px rgba(11,11,31,0.12)' },
  label: { ...fonts.bodyMedium, maxWidth: '100%', fontSize: 12.5, color: colors.textMuted },
  labelOn: { ...fonts.bodyBold, color: colors.primary },
  badge: {
    ...fonts.bodyBold,
    overflow: 'hidden',
    paddingHorizontal: 6,
    borderRadius: 8,
    fontSize: 11,
    lineHeight: 16,
    color: colors.primaryText,
    backgroundColor: colors.danger,
  },
});
