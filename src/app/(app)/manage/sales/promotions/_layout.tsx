import { ManageStack } from '@/ui/header';

const TITLES = {
  index: 'nav.promotions',
  new: 'mobile.sales2.promo.new_title',
  '[id]': 'mobile.sales2.promo.edit_title',
  report: 'nav.promo_report',
} as const;

export default function PromotionsLayout() {
  return <ManageStack titles={TITLES} />;
}
