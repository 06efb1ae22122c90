import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { fmtDate, joined, money, qty, unbroken, uom } from '@/ui/format';
import { dec, numberOf } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { QtyLine } from '@/ui/qtyLine';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { TickBox } from '@/ui/tickBox';
import type { ReturnablePO } from '../returns';
import { netUnitCost } from './pick';

type Props = {
  order: ReturnablePO;
  typed: Record<string, string>;
  onType: (line: string, text: string) => void;
};

/** A received order with what of it can go back. */
export function OrderCard({ order, typed, onType }: Props) {
  const { t } = useTranslation();
  return (
    <Panel gap={4}>
      <View style={kit.row}>
        <Text style={[kit.heading, kit.fill]}>{order.doc_no ?? '—'}</Text>
        {order.is_paid && <Pill label={t('mobile.pur2.ret.paid')} tone="orange" />}
      </View>
      <Text style={kit.muted}>
        {joined(
          order.supplier_name,
          order.location_name,
          order.grn_no,
          order.received_at && fmtDate(order.received_at),
        )}
      </Text>
      {order.lines.map((line, i) => {
        const text = typed[line.line_id] ?? '';
        const most = numberOf(line.returnable_qty);
        const on = numberOf(text) > 0;
        const back = numberOf(line.already_returned);
        return (
          <View key={line.line_id} style={kit.row}>
            <Tap
              role="checkbox"
              on={on}
              name={line.product_name}
              onPress={() => onType(line.line_id, on ? '' : dec(line.returnable_qty))}
            >
              <TickBox on={on} />
            </Tap>
            <View style={kit.fill}>
              <QtyLine
                first={i === 0}
                name={line.product_name || '—'}
                sub={unbroken(
                  joined(
                    t('mobile.pur2.ret.returnable', { qty: qty(most), unit: uom(line.unit) }),
                    back > 0 && t('mobile.pur2.ret.already', { qty: qty(back) }),
                    money(netUnitCost(line, order)),
                  ),
                )}
                value={text}
                onChange={(next) => onType(line.line_id, numberOf(next) > most ? dec(line.returnable_qty) : next)}
                placeholder="0"
              />
            </View>
          </View>
        );
      })}
    </Panel>
  );
}
