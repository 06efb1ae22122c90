import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Button } from '@/ui/button';
import { joined } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { ProductPick } from '../form/goods';
import { useDeliveryText } from '../text';
import type { WholesaleRow } from '../wholesale';

type Props = {
  row: WholesaleRow;
  /** Sale prices follow the list. */
  updates: boolean;
  skipped: boolean;
  onToggle: () => void;
  linking: boolean;
  onLinkStart: () => void;
  onLinkCancel: () => void;
  onPick: (product: string) => void;
  busy: boolean;
};

const plain = (qty: string) => String(Number(qty) || 0);
const old = (value: string | null) => (value == null ? '' : ` (${value})`);

/** One row of a wholesaler's file, with what it changes. */
export function RowCard({ row, updates, skipped, linking, busy, ...p }: Props) {
  const { t } = useTranslation();
  const { dl } = useDeliveryText();
  const known = !!row.product_id;
  const on = updates && row.apply_sale_price && !skipped;
  return (
    <Panel fill={known ? undefined : 'red'} gap={6}>
      <Text style={kit.strong}>{joined(row.code, row.name)}</Text>
      {known && (
        <Text style={kit.text}>
          {`${dl('our_product')}: ${row.product_name || '—'}`}
          {row.match && <Text style={kit.muted}>{` (${dl(`match_${row.match}`, { defaultValue: row.match })})`}</Text>}
        </Text>
      )}
      {!known && linking && (
        <>
          <ProductPick onPick={(id) => !busy && p.onPick(id)} />
          <Button look="soft" label={t('common.cancel')} busy={busy} onPress={p.onLinkCancel} />
        </>
      )}
      {!known && !linking && (
        <Button look="soft" icon="link-variant" label={dl('pick_product')} onPress={p.onLinkStart} />
      )}
      <Pair
        label={dl('qty')}
        value={plain(row.qty) + old(row.old_qty == null ? null : plain(row.old_qty))}
        none="hide"
      />
      <Pair
        label={dl('wh_price')}
        value={(row.price || '—') + (row.price_changed ? old(row.old_price) : '')}
        none="hide"
      />
      <Pair label={dl('sale_price_now')} value={row.current_sale_price ?? '—'} none="hide" />
      {row.proposed_sale_price == null ? (
        <Pair label={dl('sale_price_new')} value="—" />
      ) : (
        <Tap role="checkbox" on={on} disabled={!updates || !known || busy} onPress={p.onToggle} style={kit.row}>
          <Icon
            name={on ? 'checkbox-marked' : 'checkbox-blank-outline'}
            size={24}
            color={updates ? colors.primary : colors.textMuted}
          />
          <Text style={[kit.text, kit.fill]}>
            {`${dl('sale_price_new')}: `}
            <Text style={row.sale_price_changes && kit.strong}>{row.proposed_sale_price}</Text>
            <Text style={kit.muted}>{`  +${row.markup_pct ?? 0}%`}</Text>
          </Text>
        </Tap>
      )}
    </Panel>
  );
}
