import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { ErrorLine } from '@/ui/errorLine';
import { decimal, fmtDate, money, uom } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { QtyField } from '@/ui/numberField';
import { numberOf } from '@/ui/numbers';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import type { BasketEntry, BasketRow } from './basket';
import { docOf } from './rules';

type Props = { row: BasketRow; onChange: (change: Partial<BasketEntry>) => void; onRemove: () => void };

/** One product that comes back, with the sales that take it. */
export function BasketBlock({ row, onChange, onRemove }: Props) {
  const { t } = useTranslation();
  const { product, entry, allocs, short, broken, refund } = row;
  const unit = product.unit ? uom(product.unit) : '';
  const fault = short > 0 ? t('retl.too_much', { qty: decimal(short) }) : broken ? t('retl.whole_only') : null;
  return (
    <View style={s.block}>
      <View style={kit.row}>
        <Text style={[kit.title, kit.fill]}>{product.name}</Text>
        <Tap name={`${product.name}: ${t('retl.remove')}`} onPress={onRemove}>
          <Icon name="close" size={22} color={colors.textMuted} />
        </Tap>
      </View>
      <View style={kit.row}>
        <View style={kit.fill}>
          <QtyField
            accessibilityLabel={`${product.name}: ${t('retl.qty')}`}
            comma="first"
            keyboardType={product.lines.some((line) => line.whole_only) ? 'number-pad' : 'decimal-pad'}
            placeholder={`0 / ${decimal(product.left)}`}
            value={entry.qty}
            onChange={(qty) => onChange({ qty })}
          />
        </View>
        <Text style={kit.muted}>{unit}</Text>
        <Tap onPress={() => onChange({ qty: String(product.left) })}>
          <Text style={kit.link}>{t('mobile.pos2.returns.all')}</Text>
        </Tap>
        {allocs.length > 0 && refund !== null && <Text style={kit.amount}>{money(refund)}</Text>}
      </View>
      {fault && <ErrorLine text={fault} />}
      {product.sales > 1 && (
        <SelectField
          title={t('retl.from_sale', { count: product.sales })}
          options={[
            { id: null, label: t('retl.newest_first') },
            ...product.lines.map((line) => ({
              id: line.sale_line_id,
              label: `${docOf(line)} · ${fmtDate(line.sale_ts)}`,
              sub: [
                t('retl.left_short', { qty: decimal(numberOf(line.remaining)) }),
                money(line.unit_refund),
                line.is_gift && '🎁',
              ]
                .filter(Boolean)
                .join(' · '),
            })),
          ]}
          selectedId={entry.start}
          onSelect={(start) => onChange({ start })}
        />
      )}
      {allocs.map(({ line, qty }) => (
        <Text key={line.sale_line_id} style={kit.muted}>
          {[docOf(line), fmtDate(line.sale_ts), `${decimal(qty)} ${unit}`.trim()].join(' · ')}
        </Text>
      ))}
    </View>
  );
}

const s = StyleSheet.create({ block: { gap: 8, paddingVertical: 8 } });
