import { useTranslation } from 'react-i18next';
import { fetchCategories, fetchPickProducts } from '@/core/catalog';
import { decimal, money, NONE } from '@/ui/format';
import { useFresh } from '@/ui/useFresh';
import type { Promotion } from '@/workspaces/pos/till';
import { productsOf } from './promotions';

type Names = ReadonlyMap<string, string>;
const ONCE = { focus: false };

/** What promotions are about. Names that have not come, or did not, are shown as missing. */
export function usePromoLookups() {
  const products = useFresh(fetchPickProducts, ONCE).data ?? [];
  const categories = useFresh(fetchCategories, ONCE).data ?? [];
  return {
    products,
    categories,
    productName: new Map(products.map(({ id, name_az }) => [id, name_az])) as Names,
    categoryName: new Map(categories.map(({ id, name }) => [id, name])) as Names,
  };
}

/** Gives what a promotion applies to, and what the buyer gets. */
export function usePromoText(productName: Names, categoryName: Names) {
  const { t } = useTranslation();
  const product = (id?: string | null) => (id && productName.get(id)) || NONE;
  const category = (id?: string | null) => (id && categoryName.get(id)) || NONE;
  const products = (promotion: Promotion) => {
    const ids = productsOf(promotion);
    return ids.length > 1 ? t('mobile.sales2.promo.n_products', { count: ids.length }) : product(ids[0]);
  };
  const target = (promotion: Promotion): string => {
    switch (promotion.promo_type) {
      case 'product':
        return products(promotion);
      case 'category':
        return category(promotion.category_id);
      case 'coupon':
        return promotion.code || NONE;
      case 'bogo':
        return promotion.category_id ? category(promotion.category_id) : products(promotion);
      case 'spend_free':
        return `≥ ${money(promotion.spend_threshold)} → ${product(promotion.free_product_id)}`;
      default:
        return NONE;
    }
  };
  const benefit = ({ promo_type, bogo_buy_qty, bogo_get_qty, free_product_qty, discount_pct }: Promotion): string => {
    if (promo_type === 'bogo') {
      return t('mobile.sales2.promo.bogo_label', { buy: bogo_buy_qty ?? '?', get: bogo_get_qty ?? '?' });
    }
    if (promo_type === 'spend_free') return t('mobile.sales2.promo.free_item', { count: free_product_qty ?? 1 });
    return discount_pct == null ? NONE : `${decimal(Number(discount_pct))}%`;
  };
  return { target, benefit };
}
