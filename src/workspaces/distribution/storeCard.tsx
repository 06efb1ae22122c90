import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { fmtDate, joined, money, qty, serverQty, uom } from '@/ui/format';
import type { IconName } from '@/ui/icon';
import { ListRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, type Tone } from '@/ui/theme';
import type { ConsignmentPlacement, ConsignmentSettlement } from './settlements';
import { settlementBadge, useOpenSettlement } from './status';
import type { ConsignmentTransfer, ShelfLine, StoreMovement } from './stores';

export function ShelfRow({ line, unit }: { line: ShelfLine; unit: string }) {
  return (
    <View style={[kit.row, { paddingVertical: 8 }]}>
      <View style={kit.fill}>
        <Text style={kit.text} numberOfLines={2}>
          {line.product_name || '—'}
        </Text>
        <Text style={kit.muted}>{`${serverQty(line.qty)} ${uom(unit)} × ${money(line.price)}`}</Text>
      </View>
      <Text style={kit.amount}>{money(line.value)}</Text>
    </View>
  );
}

export function ComingRow({ placement, customerId }: { placement: ConsignmentPlacement; customerId: string | null }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { doc_no, placement_date, source_location_name, total_qty, total_value } = placement;
  const units = Number(total_qty);
  return (
    <ListRow
      icon="truck-outline"
      tint="purple"
      title={doc_no || t('mobile.dist.deposit_out')}
      subtitle={joined(
        placement_date && fmtDate(placement_date),
        source_location_name,
        t('mobile.dist.units', { count: units, qty: qty(units) }),
      )}
      badge={{ label: t('mobile.dist.in_transit'), tone: 'blue' }}
      value={money(total_value)}
      onPress={
        customerId
          ? () => router.navigate({ pathname: '/manage/distribution/deliver', params: { customer: customerId } })
          : undefined
      }
    />
  );
}

export function SettlementRow({ settlement }: { settlement: ConsignmentSettlement }) {
  const { t } = useTranslation();
  const open = useOpenSettlement();
  const { doc_no, status, reject_reason, settlement_date, sold_total } = settlement;
  return (
    <ListRow
      icon="clipboard-check-outline"
      tint="blue"
      title={doc_no || t('mobile.dist.settlement')}
      subtitle={
        status === 'rejected' && reject_reason
          ? t('mobile.dist.reject_reason', { reason: reject_reason })
          : fmtDate(settlement_date)
      }
      badge={settlementBadge(status)}
      value={status === 'draft' ? undefined : money(sold_total)}
      onPress={() => open(settlement)}
    />
  );
}

const KINDS: Record<StoreMovement['kind'], { icon: IconName; tint: Tone }> = {
  deposit: { icon: 'tray-arrow-down', tint: 'purple' },
  count: { icon: 'clipboard-check-outline', tint: 'blue' },
  return: { icon: 'tray-arrow-up', tint: 'orange' },
};

/** `status` is that of the count behind the movement. */
export function MovementRow({ movement, status }: { movement: StoreMovement; status: string }) {
  const { t } = useTranslation();
  const open = useOpenSettlement();
  const kind = movement.kind in KINDS ? movement.kind : 'deposit';
  const change = Number(movement.change);
  return (
    <ListRow
      {...KINDS[kind]}
      title={[movement.doc_no || '—', movement.so_no].filter(Boolean).join(' → ')}
      subtitle={joined(t(`mobile.dist.mv_${kind}`), fmtDate(movement.at))}
      badge={
        movement.status === 'in_transit'
          ? { label: t('mobile.dist.in_transit'), tone: 'blue' }
          : { label: t('mobile.dist.balance', { amount: money(movement.balance) }), tone: 'grey' }
      }
      value={`${change > 0 ? '+' : ''}${money(change)}`}
      valueColor={change < 0 ? colors.danger : colors.greenDeep}
      onPress={movement.kind === 'count' ? () => open({ id: movement.doc_id, status }) : undefined}
    />
  );
}

export function TransferRow({ transfer, storeId }: { transfer: ConsignmentTransfer; storeId: string }) {
  const coming = transfer.from_location_id !== storeId;
  const goods = transfer.lines.map((line) => `${serverQty(line.qty)}× ${line.product_name || '—'}`).join(', ');
  return (
    <ListRow
      icon={coming ? 'arrow-down' : 'arrow-up'}
      tint={coming ? 'blue' : 'orange'}
      title={`${transfer.from_location_name || '?'} → ${transfer.to_location_name || '?'}`}
      subtitle={joined(transfer.doc_no, fmtDate(transfer.transfer_date), goods)}
      subLines={4}
    />
  );
}
