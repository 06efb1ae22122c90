import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { fmtDate, joined, money, NONE, serverQty, unbroken } from '@/ui/format';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import type { Subcontract } from '../subcontracts';

/** What one piece costs. */
export function UnitCost({ order }: { order: Subcontract }) {
  const { t } = useTranslation();
  const { material_lines, materials, service, total } = order.cost_per_unit;
  return (
    <Panel title={t('mobile.mfg2.ctl.sc.cost_per_unit')}>
      {material_lines.map(({ name, qty_per_unit, cost }, i) => (
        <Pair key={`${i} ${name}`} label={`${name || NONE} × ${serverQty(qty_per_unit)}`} value={money(cost)} />
      ))}
      <Pair label={t('mobile.mfg2.ctl.sc.materials_total')} value={money(materials)} />
      <Pair label={t('mobile.mfg2.ctl.sc.service')} value={money(service)} />
      <Pair bold="both" label={t('mobile.mfg2.ctl.sc.total')} value={money(total)} />
    </Panel>
  );
}

export function Details({ order }: { order: Subcontract }) {
  const { t } = useTranslation();
  const router = useRouter();
  const opensBoms = useAuthStore(({ claims }) => hasPerm(claims, 'bom.view'));
  const { bom_id } = order;
  const received = `${t('mobile.mfg2.ctl.sc.received_qty')}: ${serverQty(order.received_qty)}`;
  return (
    <Panel title={t('mobile.mfg2.ctl.sc.details')}>
      <Pair label={t('mobile.mfg2.ctl.sc.supplier')} value={order.supplier_name || NONE} />
      <Pair label={t('mobile.mfg2.ctl.qty')} value={`${serverQty(order.qty)} (${received})`} />
      <Pair label={t('mobile.mfg2.ctl.sc.service_price')} value={money(order.service_unit_price)} />
      <Pair label={t('mobile.mfg2.ctl.sc.due_date')} value={fmtDate(order.due_date)} />
      <Pair label={t('mobile.mfg2.ctl.sc.source_location')} value={order.source_location_name || NONE} />
      <Pair label={t('mobile.mfg2.ctl.sc.vendor_location')} value={order.vendor_location_name || NONE} />
      <Pair label={t('mobile.mfg2.ctl.sc.fg_location')} value={order.fg_location_name || NONE} />
      <Pair bold="both" label={t('mobile.mfg2.ctl.sc.total_cost')} value={money(order.total_cost)} />
      {order.notes && <Pair stacked label={t('mobile.mfg2.ctl.sc.notes')} value={order.notes} />}
      {bom_id && opensBoms && (
        <Button
          look="soft"
          tone="grey"
          icon="file-tree-outline"
          label={t('mobile.mfg2.ctl.sc.open_bom')}
          onPress={() => router.navigate({ pathname: '/manufacturing/boms/[id]', params: { id: bom_id } })}
        />
      )}
    </Panel>
  );
}

/** A material of the company's, and where it is. */
export function Material({ line }: { line: Subcontract['lines'][number] }) {
  const { t } = useTranslation();
  return (
    <View style={[kit.divided, { gap: 4, paddingVertical: 10 }]}>
      <Text style={kit.strong}>{line.product_name || NONE}</Text>
      <Text style={kit.muted}>
        {unbroken(
          joined(
            `${t('mobile.mfg2.ctl.sc.required')} ${serverQty(line.required_qty)}`,
            `${t('mobile.mfg2.ctl.sc.sent')} ${serverQty(line.sent_qty)}`,
            `${t('mobile.mfg2.ctl.sc.consumed')} ${serverQty(line.consumed_qty)}`,
            `${t('mobile.mfg2.ctl.sc.returned')} ${serverQty(line.returned_qty)}`,
            `${t('mobile.mfg2.ctl.sc.at_vendor')} ${serverQty(line.at_vendor)}`,
          ),
        )}
      </Text>
    </View>
  );
}
