import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import type { Amount } from '@/core/amount';
import { codeText } from '@/i18n/codeText';
import { fmtDate, joined, NONE, unbroken } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { type Press, Tap } from '@/ui/tap';
import { colors, TINT } from '@/ui/theme';
import { cfmt, costNumber, cqty } from '@/workspaces/costing/format';
import { reasonText } from '@/workspaces/inventory/ledger';
import {
  type CostLayer,
  type CostMovementRow,
  type CostVariance,
  layerLetter,
  layerSourceOf,
  sourceOf,
} from '../costing';
import { useOpenDocument } from '../openDocument';

const Line = ({ children }: { children: string }) =>
  children ? <Text style={kit.muted}>{unbroken(children)}</Text> : null;

/** A document on a card that leads elsewhere itself. */
const DocumentLine = ({ text, onPress }: { text: string; onPress?: Press }) =>
  onPress ? (
    <Tap onPress={onPress} role="link" style={s.link}>
      <Text style={kit.link}>{text}</Text>
    </Tap>
  ) : (
    <Line>{text}</Line>
  );

/** One movement of a product, and what was there after it. A pressed card opens its document. */
export function MoveCard({ of }: { of: CostMovementRow }) {
  const { t } = useTranslation();
  const open = useOpenDocument();
  const part = (text: string, value: Amount | null | undefined, write: (value: Amount) => string) =>
    costNumber(value) !== 0 && `${text} ${write(value as Amount)}`;
  const moved = joined(
    part(t('mobile.misc4.cr.qty_in'), of.qty_in, cqty),
    part(t('mobile.misc4.cr.qty_out'), of.qty_out, cqty),
  );
  return (
    <Panel
      title={reasonText(of.reason)}
      right={<Text style={kit.muted}>{fmtDate(of.date)}</Text>}
      fill={of.kind === 'movement' ? undefined : 'orange'}
      dim={of.internal}
      gap={3}
      onPress={open(...sourceOf(of))}
    >
      <Line>{of.doc ?? ''}</Line>
      <Line>{moved + (of.unit_cost == null ? '' : ` × ${cfmt(of.unit_cost)}`)}</Line>
      <Line>
        {joined(
          part(t('mobile.misc4.cr.value_in'), of.value_in, cfmt),
          part(t('mobile.misc4.cr.value_out'), of.value_out, cfmt),
        )}
      </Line>
      <View style={kit.row}>
        <Text style={[kit.text, kit.fill]}>{`${t('mobile.misc4.cr.run_qty')}: ${cqty(of.run_qty)}`}</Text>
        <Text style={[kit.amount, costNumber(of.run_value) < 0 && s.bad]}>{unbroken(`${cfmt(of.run_value)} ₼`)}</Text>
      </View>
    </Panel>
  );
}

/** What is left of one receipt. `at`: its place in the list, for one without a number. */
export function LayerCard({ of, at }: { of: CostLayer; at: number }) {
  const { t } = useTranslation();
  const open = useOpenDocument();
  const kind = codeText('mobile.misc4.cr.layer_kind.', of.kind);
  const letter = layerLetter(of.seq ?? 0) || layerLetter((at % 26) + 1);
  const covered = costNumber(of.neg_covered);
  return (
    <Panel
      title={joined(letter, of.product || NONE)}
      right={<Text style={kit.amount}>{of.closed ? t('mobile.misc4.cr.closed') : unbroken(cfmt(of.value))}</Text>}
      dim={of.closed}
      gap={3}
      onPress={open('product_cost', of.product_id)}
    >
      <DocumentLine text={of.doc_no ? `${of.doc_no} (${kind})` : kind} onPress={open(...layerSourceOf(of))} />
      <Line>
        {joined(
          fmtDate(of.layer_date),
          `${t('mobile.inv2.cost.col.qty_in')} ${cqty(of.qty_in)}`,
          `${t('mobile.inv2.cost.col.qty_left')} ${cqty(of.qty_left)} × ${cfmt(of.unit_cost)}`,
          !of.closed && t('mobile.misc4.cr.age_days', { count: of.age_days }),
        )}
      </Line>
      {covered > 0 && <Text style={s.covered}>{t('mobile.misc4.cr.neg_closed', { n: cqty(covered) })}</Text>}
    </Panel>
  );
}

export const signed = (amount: number) => (amount > 0 ? '+' : '') + cfmt(amount);
/** What was bought above the standard price is red. */
export const varianceInk = (amount: number) => (amount > 0 ? colors.danger : TINT.green.fg);

export function VarianceCard({ of }: { of: CostVariance }) {
  const { t } = useTranslation();
  const open = useOpenDocument();
  const amount = costNumber(of.amount);
  const papers = [of.po_doc_no, of.grn_no].filter(Boolean).join(' / ') || 'PO';
  return (
    <Panel
      title={of.product || NONE}
      right={<Text style={[kit.amount, { color: varianceInk(amount) }]}>{unbroken(signed(amount))}</Text>}
      gap={3}
      onPress={open('product_cost', of.product_id)}
    >
      <Line>{joined(of.supplier || NONE, `${t('mobile.misc4.cr.qty_received')} ${cqty(of.qty)}`)}</Line>
      {of.po_id && (
        <DocumentLine
          text={papers + (of.count > 1 ? ` × ${of.count}` : '')}
          onPress={open('purchase_order', of.po_id)}
        />
      )}
    </Panel>
  );
}

const s = StyleSheet.create({
  link: { alignSelf: 'flex-start' },
  bad: { color: colors.danger },
  covered: { ...kit.muted, color: colors.warning },
});
