import { ManageStack } from '@/ui/header';

const TITLES = {
  index: 'nav.purchase_orders',
  '[id]/index': 'mobile.purchasing.po_detail',
  '[id]/edit': 'mobile.pur2.po.edit_title',
  '[id]/pay': 'mobile.pur2.pay.title',
  '[id]/events': 'mobile.pur2.po.history',
  '[id]/receive': 'mobile.pur2.rcv.title',
  '[id]/extra-costs': 'mobile.pur2.po.extra_costs',
} as const;

export default function PurchaseOrdersLayout() {
  return <ManageStack titles={TITLES} />;
}
