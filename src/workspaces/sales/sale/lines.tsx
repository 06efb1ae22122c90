import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { decimal, joined, money, NONE, unbroken, uom } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import type { SaleLineRecord } from '@/workspaces/pos/till';
import { lineProfit } from './figures';

type Props = { lines: readonly SaleLineRecord[] /** The user may see costs. */; costs: boolean };

export const SaleLines = ({ lines, costs }: Props) => (
  <Panel>
    {lines.map((line, i) => (
      <View key={line.id} style={[s.line, i > 0 && kit.divided]}>
        <View style={kit.fill}>
          <Text style={kit.strong}>{`${line.is_gift ? '🎁 ' : ''}${line.product_name || NONE}`}</Text>
          <Sold line={line} />
          {costs && <Earned line={line} />}
        </View>
        <Text style={kit.amount}>{money(line.line_total)}</Text>
      </View>
    ))}
  </Panel>
);

function Sold({ line: { qty, unit, unit_price, line_discount, vat_rate } }: { line: SaleLineRecord }) {
  const { t } = useTranslation();
  const [discount, vat] = [numberOf(line_discount), numberOf(vat_rate)];
  const amount = decimal(numberOf(qty)) + (unit ? ` ${uom(unit)}` : '');
  return (
    <Text style={kit.muted}>
      {unbroken(
        joined(
          `${amount} × ${money(unit_price)}`,
          discount > 0 && `${t('mobile.sales2.discount')} ${money(discount)}`,
          vat > 0 && `${t('mobile.sales2.vat')} ${decimal(vat)}%`,
        ),
      )}
    </Text>
  );
}

function Earned({ line }: { line: SaleLineRecord }) {
  const { t } = useTranslation();
  const profit = lineProfit(line);
  const cost = numberOf(line.unit_cost);
  return (
    <Text style={kit.muted}>
      {unbroken(`${t('mobile.sales2.cost_price')}: ${cost === 0 ? NONE : money(cost)} · `)}
      <Text style={{ color: profitColor(profit) }}>{unbroken(`${t('mobile.sales2.profit')}: ${money(profit)}`)}</Text>
    </Text>
  );
}

export const profitColor = (profit: number) => (profit < 0 ? colors.danger : TINT.green.fg);

const s = StyleSheet.create({ line: { flexDirection: 'row', gap: 12, paddingVertical: 8 } });
