import type { ParseKeys } from 'i18next';
import { ManageStack } from '@/ui/header';

/** What each screen is called until it knows better. */
const TITLES: Record<string, ParseKeys> = {
  index: 'mobile.mfg2.hub.title',
  'production/index': 'mobile.mfg2.po.title',
  'production/new': 'mobile.mfg2.po.new',
  'production/[id]': 'mobile.mfg2.po.order',
  'boms/index': 'mobile.mfg2.bom.title',
  'boms/new': 'mobile.mfg2.m1.bom.new',
  'boms/[id]': 'mobile.mfg2.bom.one',
  'routings/index': 'mobile.mfg2.w3.routings',
  'routings/[id]': 'mobile.mfg2.pln.routing.new',
  'work-centers/index': 'mobile.mfg2.core.wc.title',
  'work-centers/[id]': 'mobile.mfg2.core.wc.new',
  'quality/index': 'mobile.mfg2.hub.quality',
  'quality/checks/new': 'mobile.mfg2.qual.new_check_title',
  'quality/checks/[id]': 'mobile.mfg2.qual.tab_checks',
  'quality/points/[id]': 'mobile.mfg2.qual.point',
  'quality/ncr/[id]': 'mobile.mfg2.qual.tab_ncr',
  'maintenance/index': 'mobile.mfg2.hub.maintenance',
  'maintenance/[id]': 'mobile.mfg2.qual.maint.new_request_title',
  'maintenance/equipment/[id]': 'mobile.mfg2.qual.maint.equipment',
  'eco/index': 'mobile.mfg2.hub.eco',
  'eco/new': 'mobile.mfg2.pln.eco.new_title',
  'eco/[id]': 'mobile.mfg2.hub.eco',
  'repacking/index': 'mobile.mfg2.rp.title',
  'repacking/new': 'mobile.mfg2.rp.new',
  'disassembly/index': 'mobile.mfg2.da.title',
  'disassembly/new': 'mobile.mfg2.da.new',
  'subcontracting/index': 'mobile.mfg2.hub.subcontracting',
  'subcontracting/new': 'mobile.mfg2.ctl.sc.new_title',
  'subcontracting/[id]': 'mobile.mfg2.hub.subcontracting',
  'mrp/index': 'mobile.mfg2.hub.mrp',
  'mrp/rule': 'mobile.mfg2.m1.mrp.rules',
  'mrp/run': 'mobile.mfg2.pln.mrp.title',
  'labels/[receiptId]': 'mobile.mfg2.ord.label.title',
  trace: 'mobile.mfg4.hub.trace',
  scrap: 'mobile.mfg4.hub.scrap',
  planning: 'mobile.mfg4.hub.planning',
  'shopfloor/index': 'mobile.mfg2.floor.title',
  'shopfloor/[woId]': 'mobile.mfg2.floor.operation',
  'shopfloor/live': 'mobile.mfg2.floor3.live.title',
  mps: 'mobile.mfg4.hub.mps',
  reports: 'mobile.mfg4.hub.reports',
  settings: 'mobile.mfg4.hub.settings',
  'downtime-reasons/[id]': 'mobile.mfg4.settings.reasons',
};

export default function ManufacturingLayout() {
  return <ManageStack titles={TITLES} />;
}
