import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { FitText } from '@/ui/fitText';
import { ChoiceChips, ToggleRow } from '@/ui/form';
import { decimal, joined, money, NONE } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { QtyField } from '@/ui/numberField';
import { kit } from '@/ui/styles';
import { type Press, Tap } from '@/ui/tap';
import { colors, TINT } from '@/ui/theme';
import { RETURN_REASONS, type SaleLineRecord } from '../till';
import { CONDITIONS, type Entry, lineFigures, stepped } from './rules';

type Props = {
  line: SaleLineRecord;
  /** How much of it has come back before. */
  back: number;
  entry: Entry;
  details: boolean;
  /** Whether it is known what the customer gets for it. */
  priced: boolean;
  set: (change: Partial<Entry>) => void;
};

const REASONS = ['none', ...RETURN_REASONS] as const;

/** One line of the sale and how much of it comes back. */
export function LineBlock({ line, back, entry, details, priced, set }: Props) {
  const { t } = useTranslation();
  const { sold, left, net, taken, over } = lineFigures(line, back, entry.qty);
  const name = line.product_name || NONE;
  const off = left === 0;
  return (
    <View style={s.block}>
      <View style={s.head}>
        {line.is_gift && <Icon name="gift-outline" size={20} color={TINT.pink.fg} />}
        <Text style={[kit.title, kit.fill]} numberOfLines={2}>
          {name}
        </Text>
        <Text style={kit.amount}>{money(line.line_total)}</Text>
      </View>
      <Text style={kit.muted}>
        {joined(
          t('mobile.pos2.returns.sold', { qty: decimal(sold) }),
          back > 0 && t('mobile.pos2.returns.already', { qty: decimal(back) }),
        )}
      </Text>
      <View style={s.entry}>
        <Step icon="minus" name={`− ${name}`} off={off} onPress={() => set({ qty: stepped(entry.qty, -1, left) })} />
        <QtyField
          accessibilityLabel={name}
          comma="first"
          terse
          fault={over ? '' : undefined}
          value={entry.qty}
          onChange={(qty) => set({ qty })}
          placeholder={`0 / ${decimal(left)}`}
          editable={!off}
          style={[s.qty, off && s.off]}
        />
        <Step icon="plus" name={`+ ${name}`} off={off} onPress={() => set({ qty: stepped(entry.qty, 1, left) })} />
        {!off && (
          <Tap name={`${t('mobile.pos2.returns.all')}: ${name}`} onPress={() => set({ qty: String(left) })}>
            <Text style={kit.link}>{t('mobile.pos2.returns.all')}</Text>
          </Tap>
        )}
        {priced && taken > 0 && <FitText style={s.refund}>{money(net * taken)}</FitText>}
      </View>
      {over && <Text style={kit.error}>{t('mobile.pos2.returns.err_over_return')}</Text>}
      {details && taken > 0 && (
        <>
          <ChoiceChips
            options={CONDITIONS}
            selected={entry.condition}
            onSelect={(condition) => set({ condition })}
            labelOf={(one) => t(`mobile.pos2.returns.cond_${one}`)}
          />
          <ChoiceChips
            options={REASONS}
            selected={entry.reason ?? 'none'}
            onSelect={(reason) => set({ reason: reason === 'none' ? null : reason })}
            labelOf={(one) => t(`mobile.pos2.returns.reason_${one}`)}
          />
          <ToggleRow
            title={t('mobile.pos2.returns.to_stock')}
            value={entry.toStock ?? true}
            onChange={(toStock) => set({ toStock })}
          />
        </>
      )}
    </View>
  );
}

type StepProps = { icon: 'minus' | 'plus'; name: string; off: boolean; onPress: Press };

const Step = ({ icon, name, off, onPress }: StepProps) => (
  <Tap name={name} disabled={off} onPress={onPress} style={[s.step, off && s.off]}>
    <Icon name={icon} size={22} color={colors.primary} />
  </Tap>
);

const s = StyleSheet.create({
  block: { ...kit.divided, gap: 8, paddingTop: 12 },
  head: { flexDirection: 'row', alignItems: 'flex-start', gap: 8 },
  entry: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  step: {
    width: 42,
    height: 44,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.headerPill,
  },
  qty: { ...kit.amount, width: 70, paddingHorizontal: 4, textAlign: 'center' },
  off: { opacity: 0.45 },
  refund: { ...kit.amount, flex: 1, minWidth: 0, textAlign: 'right', color: colors.primary },
});
