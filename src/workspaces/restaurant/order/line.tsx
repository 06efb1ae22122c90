import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { money, serverQty } from '@/ui/format';
import { Icon, type IconName } from '@/ui/icon';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts } from '@/ui/theme';
import { useWorking } from '@/ui/working';
import type { RestaurantOrderLine } from '../orders';
import { lineStatusText } from '../texts';

export type LineAction = 'remove' | 'comp' | 'void';
const LOOK: Record<LineAction, [icon: IconName, color: string]> = {
  remove: ['trash-can-outline', colors.danger],
  comp: ['gift-outline', colors.primary],
  void: ['close-circle-outline', colors.danger],
};

type Props = {
  line: RestaurantOrderLine;
  first: boolean;
  actions: readonly LineAction[];
  onAct: (action: LineAction, line: RestaurantOrderLine) => void | Promise<unknown>;
};

/** A dish on an order, and what may be done with it. */
export function OrderLine({ line, first, actions, onAct }: Props) {
  const { t } = useTranslation();
  const working = useWorking();
  const { name, qty, modifiers, comped, status, line_total } = line;
  const isOff = comped || status === 'voided' || status === 'cancelled';
  return (
    <View style={[s.line, !first && kit.divided]}>
      <View style={s.top}>
        <Text style={[kit.title, kit.fill, isOff && s.off]}>
          {serverQty(qty)} × {name}
        </Text>
        <Text style={[kit.amount, isOff && s.off]}>{money(comped ? 0 : line_total)}</Text>
      </View>
      <View style={s.bottom}>
        <View style={kit.fill}>
          {modifiers.length > 0 && <Text style={kit.muted}>{modifiers.map((one) => one.name).join(', ')}</Text>}
          <Text style={s.status}>{comped ? t('mobile.rest2.pos.comped') : lineStatusText(status)}</Text>
        </View>
        {actions.map((action) => (
          <Tap
            key={action}
            name={`${t(`mobile.rest2.pos.${action}`)}: ${name}`}
            disabled={working}
            onPress={() => onAct(action, line)}
            style={[s.icon, working && s.waits]}
          >
            <Icon name={LOOK[action][0]} size={23} color={LOOK[action][1]} />
          </Tap>
        ))}
      </View>
    </View>
  );
}

const s = StyleSheet.create({
  line: { gap: 2, paddingVertical: 8 },
  top: { flexDirection: 'row', alignItems: 'flex-start', gap: 10 },
  bottom: { flexDirection: 'row', alignItems: 'center', gap: 4, marginRight: -10 }, // the last icon ends below the amount
  off: { color: colors.textMuted, textDecorationLine: 'line-through' },
  status: { ...fonts.bodyMedium, fontSize: 13, color: colors.textMuted },
  icon: { width: 44, height: 44, marginVertical: -6, alignItems: 'center', justifyContent: 'center' },
  waits: { opacity: 0.5 },
});
