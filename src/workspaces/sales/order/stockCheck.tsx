import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { CardTitle, Note } from '@/ui/cards';
import { Field } from '@/ui/form';
import { decimal, joined, uom } from '@/ui/format';
import { dotted, isBadQty, numberOf, oneMark } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { QtyLine } from '@/ui/qtyLine';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import type { SalesOrderLine } from '../orderRecord';
import { proposeChange } from '../orders';
import { defaultNewQty } from './actions';
import type { OrderCard } from './useOrderCard';

type Props = { card: OrderCard; changing: boolean; onClose: () => void };

const isUnread = (qty: string) => qty.trim() === '' || isBadQty(qty);

/** Whether the goods of an order are there; while it is being changed, also how much of them the customer is offered. */
export function StockCheck({ card, changing, onClose }: Props) {
  const { t } = useTranslation();
  const [typed, setTyped] = useState<Record<string, string>>({});
  const [note, setNote] = useState('');
  const { order, busy, act } = card;
  const newQty = (line: SalesOrderLine) => typed[line.id] ?? defaultNewQty(line);
  const unread = order.lines.some((line) => isUnread(newQty(line)));
  const close = () => {
    onClose();
    setTyped({});
  };
  const send = () => {
    const lines = order.lines.map((line) => ({ line_id: line.id, qty: dotted(newQty(line)) }));
    return act(
      'change',
      () => proposeChange(order.id, lines, note.trim()),
      () => {
        close();
        setNote('');
      },
    );
  };
  return (
    <Panel>
      <CardTitle>{t('mobile.sales2.stock_check')}</CardTitle>
      {order.lines.map((line, i) => (
        <StockLine
          key={line.id}
          line={line}
          first={i === 0}
          newQty={changing ? newQty(line) : null}
          onChange={(text) => setTyped((all) => ({ ...all, [line.id]: oneMark(text) }))}
        />
      ))}
      {changing && (
        <>
          <Note>{t('mobile.sales2.change_hint')}</Note>
          <Field
            placeholder={t('mobile.sales2.change_note_ph')}
            accessibilityLabel={t('mobile.sales2.change_note_ph')}
            value={note}
            onChangeText={setNote}
            maxLength={500}
            multiline
          />
          <Button label={t('mobile.sales2.send_change')} disabled={unread} busy={busy === 'change'} onPress={send} />
          <Button look="soft" label={t('common.close')} onPress={close} />
        </>
      )}
    </Panel>
  );
}

type LineProps = {
  line: SalesOrderLine;
  first: boolean;
  /** What is to be proposed; null while nothing is. */
  newQty: string | null;
  onChange: (text: string) => void;
};

function StockLine({ line, first, newQty, onChange }: LineProps) {
  const { t } = useTranslation();
  const { qty, unit, alt_unit, base_qty, base_unit } = line;
  const name = line.product_name || '—';
  const stock = numberOf(line.available_stock);
  const about = joined(
    `${t('mobile.sales2.ordered')}: ${decimal(numberOf(qty))} ${uom(unit)}`,
    `${t('mobile.sales2.in_stock')}: ${decimal(stock)}${alt_unit ? ` ${uom(base_unit)}` : ''}`,
  );
  const pill =
    stock >= numberOf(base_qty ?? qty) ? (
      <Pill tone="green" label={t('mobile.sales2.stock_ok')} />
    ) : stock > 0 ? (
      <Pill tone="orange" label={t('mobile.sales2.stock_only', { n: decimal(stock) })} />
    ) : (
      <Pill tone="red" label={t('mobile.sales2.stock_none')} />
    );
  if (newQty === null) {
    return (
      <View style={[!first && kit.divided, { gap: 4, paddingVertical: 8 }]}>
        <Text style={kit.strong}>{name}</Text>
        <Text style={kit.muted}>{about}</Text>
        {pill}
      </View>
    );
  }
  return (
    <QtyLine
      name={name}
      sub={about}
      first={first}
      label={t('mobile.sales2.new_qty')}
      value={newQty}
      wrong={isUnread(newQty)}
      onChange={onChange}
    >
      {pill}
    </QtyLine>
  );
}
