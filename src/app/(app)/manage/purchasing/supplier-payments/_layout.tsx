import { ManageStack } from '@/ui/header';

const TITLES = {
  index: 'mobile.pur2.sp.title',
  new: 'mobile.pur2.sp.new_title',
  '[id]': 'mobile.pur2.sp.title',
  'cancel/[id]': 'apc.cancel_title_short',
  'edit/[id]': 'apc.edit_title_short',
} as const;

export default function SupplierPaymentsLayout() {
  return <ManageStack titles={TITLES} />;
}
