import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useStore } from 'zustand';
import { joined, unbroken } from '@/ui/format';
import { MoneyField } from '@/ui/numberField';
import { isBadCost, numberOf } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts, TINT } from '@/ui/theme';
import { useLink } from '@/ui/useLink';
import type { CostDocKind, CostDocLine } from '../costing';
import { cfmt, costNumber, cqty } from '../format';
import { lineDiff, type Prices } from './prices';

type Props = {
  line: CostDocLine;
  kind: CostDocKind;
  /** The document sets standard prices, so they are what its lines hold. */
  priced: boolean;
  /** For a draft whose prices are typed. */
  prices: Prices | null;
};

/** One product of a cost document: what it costs before and after. */
export function DocLine({ line, kind, priced, prices }: Props) {
  const { t } = useTranslation();
  const link = useLink();
  const { product_id, product, qty, old_cost, last_purchase } = line;
  const standard = kind === 'standard';
  const label = standard
    ? t('mobile.inv2.cost.col.new_std')
    : t(priced ? 'mobile.inv2.cost.col.std_price' : 'mobile.inv2.cost.col.new_cost');
  const before = t(standard ? 'mobile.inv2.cost.col.old_std' : 'mobile.inv2.cost.col.old_cost');
  const bought = standard && last_purchase !== null && last_purchase !== undefined;
  return (
    <View style={s.card}>
      <Tap role="link" onPress={link({ pathname: '/manage/inventory/catalog/cost/[id]', params: { id: product_id } })}>
        <Text style={kit.title} numberOfLines={2}>
          {product || '—'}
        </Text>
      </Tap>
      <Text style={kit.muted}>
        {unbroken(
          joined(
            `${t('mobile.inv2.cost.col.qty')}: ${cqty(qty)}`,
            `${before}: ${cfmt(old_cost, 4)}`,
            bought && `${t('mobile.inv2.cost.col.last_purchase')}: ${cfmt(last_purchase, 4)}`,
          ),
        )}
      </Text>
      {prices ? (
        <Typed line={line} label={label} prices={prices} />
      ) : (
        <View style={s.values}>
          <Label text={label} />
          <Text style={kit.amount}>{cfmt(line.new_cost, 4)}</Text>
          <Diff value={lineDiff(line, costNumber(line.new_cost))} />
        </View>
      )}
    </View>
  );
}

function Typed({ line, label, prices }: { line: CostDocLine; label: string; prices: Prices }) {
  const { t } = useTranslation();
  const text = useStore(prices.store, () => prices.textOf(line.product_id));
  return (
    <>
      <View style={s.values}>
        <Label text={label} />
        <MoneyField
          accessibilityLabel={`${line.product ?? ''}: ${label}`}
          style={s.input}
          terse
          isBad={isBadCost}
          value={text}
          onChange={(next) => prices.type(line.product_id, next)}
        />
        <Diff value={lineDiff(line, numberOf(text))} />
      </View>
      {isBadCost(text) && <Text style={kit.error}>{t('mobile.crm2.bad_number')}</Text>}
    </>
  );
}

/** With large type the difference goes below, in place of breaking a word. */
function Label({ text }: { text: string }) {
  const { fontScale } = useWindowDimensions();
  return <Text style={[kit.text, s.label, { flexBasis: 92 * fontScale }]}>{text}</Text>;
}

function Diff({ value }: { value: number }) {
  const color = value > 0 ? TINT.green.fg : value < 0 ? colors.danger : colors.textMuted;
  return (
    <Text style={[s.diff, { color }]}>
      {value > 0 ? '+' : ''}
      {unbroken(cfmt(value))}
    </Text>
  );
}

const s = StyleSheet.create({
  card: { ...kit.card, gap: 4, paddingHorizontal: 12, paddingVertical: 10 },
  values: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  label: { flexGrow: 1, flexShrink: 1 },
  diff: { ...kit.amount, minWidth: 64, marginLeft: 'auto', textAlign: 'right' },
  input: { ...fonts.bodyBold, width: 84, paddingHorizontal: 6, textAlign: 'center' },
});
