import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Across } from '@/ui/form';
import { joined, money, qty, serverQty } from '@/ui/format';
import { DecimalField, MoneyField } from '@/ui/numberField';
import { numberOf } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { Square } from '@/ui/square';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import type { OpeningCorrectionLine } from '../corrections';
import { type CorrectionLine, lineTotal } from './rules';

type Props = {
  line: CorrectionLine;
  /** The same product in the document as the server has it. */
  stored?: OpeningCorrectionLine;
  /** Not a draft any more. */
  closed: boolean;
  /** Without it the line is only shown. */
  onChange?: (line: CorrectionLine) => void;
  onRemove: () => void;
};

export function LineCard({ line, stored, closed, onChange, onRemove }: Props) {
  const { t } = useTranslation();
  const units = numberOf(line.quantity);
  const color = units < 0 ? colors.danger : TINT.green.fg;
  const shelf = stored && `${t('mobile.dist4.dad.on_shelf')}: ${serverQty(stored.on_shelf_now)}`;
  const cost = closed && stored?.line_cost != null && `${t('mobile.dist4.dad.cost')}: ${money(stored.line_cost)}`;
  return (
    <Panel>
      <View style={kit.row}>
        <View style={kit.fill}>
          <Text style={kit.title} numberOfLines={2}>
            {line.name}
          </Text>
          {shelf && <Text style={kit.muted}>{joined(shelf, cost)}</Text>}
        </View>
        <Text style={kit.amount}>{money(lineTotal(line, stored?.price))}</Text>
        {onChange && (
          <Square
            icon="trash-can-outline"
            name={`${t('mobile.dist4.dad.remove_line')}: ${line.name}`}
            color={colors.danger}
            onPress={onRemove}
          />
        )}
      </View>
      {onChange ? (
        <Across>
          <DecimalField
            label={t('mobile.dist4.dad.qty')}
            comma="first"
            minus
            value={line.quantity}
            onChange={(quantity) => onChange({ ...line, quantity })}
            style={{ color }}
          />
          <MoneyField
            label={t('mobile.dist4.dad.price')}
            comma="first"
            placeholder={t('mobile.dist4.dad.price_shelf')}
            value={line.price}
            onChange={(price) => onChange({ ...line, price })}
          />
        </Across>
      ) : (
        <Text style={kit.text}>
          <Text style={{ color }}>{`${units > 0 ? '+' : ''}${qty(units)}`}</Text>
          {` × ${money(stored?.price ?? 0)}`}
        </Text>
      )}
    </Panel>
  );
}
