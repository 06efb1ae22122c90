import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { qty, uom } from '@/ui/format';
import { num } from '@/ui/numbers';
import { QtyLine } from '@/ui/qtyLine';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import type { TransferFormLine } from './form';

/** What lies at the place that the goods leave; null until it is known. */
export type SourceStock = ReadonlyMap<string, number> | null;

type Props = {
  lines: readonly TransferFormLine[];
  onLines: (lines: readonly TransferFormLine[]) => void;
  stock: SourceStock;
  /** False: the one product of a transfer that is there already. */
  removable: boolean;
};

/** The goods to move, each with what is there of it. */
export function TransferLines({ lines, onLines, stock, removable }: Props) {
  const { t } = useTranslation();
  return (
    <View>
      {lines.map((line, i) => {
        const { product_id, name, unit, qty: typed } = line;
        const there = stock?.get(product_id);
        const sub =
          there === undefined ? uom(unit) : t('mobile.inv2.tr.available', { qty: `${qty(there)} ${uom(unit)}`.trim() });
        const short = there !== undefined && there < num(typed);
        return (
          <QtyLine
            key={product_id}
            name={name}
            sub={short ? undefined : sub}
            first={i === 0}
            value={typed}
            onChange={(text) =>
              onLines(lines.map((one) => (one.product_id === product_id ? { ...one, qty: text } : one)))
            }
            wrong={!(num(typed) > 0)}
            onRemove={removable ? () => onLines(lines.filter((one) => one.product_id !== product_id)) : undefined}
            removeLabel={t('mobile.inv2.wo.remove_line')}
          >
            {short && <Text style={s.short}>{sub}</Text>}
          </QtyLine>
        );
      })}
    </View>
  );
}

const s = StyleSheet.create({ short: { ...kit.muted, color: colors.warning } });
