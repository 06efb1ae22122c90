import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { serverQty, uom } from '@/ui/format';
import { dec, numberOf } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { QtyLine } from '@/ui/qtyLine';
import { kit } from '@/ui/styles';
import type { StockRow } from '@/workspaces/catalog/stock';

type Props = { row: StockRow; value: string; onChange: (product: string, text: string) => void; disabled: boolean };

/** One product on the shelf, and how much of it goes. */
export function MovedRow({ row, value, onChange, disabled }: Props) {
  const { t } = useTranslation();
  const { product_id, product_name, qty_on_hand, unit } = row;
  const set = (text: string) => onChange(product_id, text);
  return (
    <Panel pad={0} style={{ paddingHorizontal: 14 }}>
      <QtyLine
        first
        name={product_name}
        value={value}
        onChange={set}
        placeholder="0"
        on={numberOf(value) > 0}
        wrong={numberOf(value) > numberOf(qty_on_hand)}
        disabled={disabled}
      >
        <View style={kit.row}>
          <Text style={[kit.muted, kit.fill]}>
            {t('mobile.mgmt.on_hand', { qty: `${serverQty(qty_on_hand)} ${uom(unit)}`.trim() })}
          </Text>
          <Button
            label={t('mobile.dist.all')}
            look="soft"
            size="s"
            disabled={disabled}
            onPress={() => set(dec(qty_on_hand))}
          />
        </View>
      </QtyLine>
    </Panel>
  );
}
