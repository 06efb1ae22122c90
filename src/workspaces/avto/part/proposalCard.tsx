import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { joined, money, serverQty, unbroken } from '@/ui/format';
import { QtyField } from '@/ui/numberField';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, type Tone } from '@/ui/theme';
import { TickBox } from '@/ui/tickBox';
import type { ProposalRow } from '../parts';
import { pickOf, toggled, usePicks } from './proposal';

const REASON_TONE: Record<string, Tone> = { special: 'red', below_min: 'orange', enough: 'green' };

/** A part that may be ordered. A keystroke redraws this card alone. */
export function ProposalCard({ row }: { row: ProposalRow }) {
  const { t } = useTranslation();
  const router = useRouter();
  const pick = usePicks((picks) => pickOf(row, picks));
  const { product_id: id, name, supplier_id, reason } = row;
  const put = (qty: string | null) => usePicks.setState({ [id]: qty });
  const isOn = pick !== null;
  return (
    <Panel edge={isOn ? colors.primary : undefined}>
      <View style={[kit.row, s.top]}>
        <Tap
          role="checkbox"
          name={name}
          on={isOn}
          disabled={!supplier_id}
          onPress={() => put(toggled(row, usePicks.getState()))}
          style={[s.tick, !supplier_id && s.off]}
        >
          <TickBox on={isOn} />
        </Tap>
        <Tap onPress={() => router.navigate(`/avto/parts/${encodeURIComponent(id)}`)} style={kit.fill}>
          <Text style={kit.title}>{name}</Text>
          <Text style={kit.muted}>{joined(row.number, row.supplier_name ?? t('mobile.avto.no_supplier'))}</Text>
        </Tap>
      </View>
      <Pill label={codeText('partsA.r_', reason)} tone={REASON_TONE[reason] ?? 'grey'} />
      <Text style={kit.muted}>
        {joined(
          `${t('partsA.stock')} ${serverQty(row.stock)}`,
          `${t('partsA.reserved')} ${serverQty(row.reserved)}`,
          `${t('partsA.on_order')} ${serverQty(row.on_order)}`,
          `${t('partsA.min_max')} ${serverQty(row.min_qty)} / ${serverQty(row.max_qty)}`,
        )}
      </Text>
      {row.work_orders.length > 0 && <Text style={kit.error}>{row.work_orders.join(', ')}</Text>}
      <View style={kit.row}>
        <Text style={[kit.muted, kit.fill]}>{unbroken(`${t('partsA.last_cost')}: ${money(row.last_cost)}`)}</Text>
        {isOn ? (
          <View style={s.qty}>
            <QtyField terse accessibilityLabel={`${name}: ${t('partsA.proposal')}`} value={pick} onChange={put} />
          </View>
        ) : (
          <Text style={kit.amount}>{serverQty(row.proposal)}</Text>
        )}
      </View>
    </Panel>
  );
}

const s = StyleSheet.create({
  top: { alignItems: 'flex-start', gap: 4 },
  tick: { width: 44, minHeight: 44, marginLeft: -10, marginTop: -8, alignItems: 'center', justifyContent: 'center' },
  off: { opacity: 0.4 },
  qty: { width: 96 },
});
