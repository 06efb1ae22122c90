import type { ParseKeys } from 'i18next';
import { ManageStack } from '@/ui/header';

/** What each screen is called until it knows better. */
const TITLES: Record<string, ParseKeys> = {
  index: 'mobile.rest2.dash.title',
  dashboard: 'mobile.rest2.dash.title',
  'pos/index': 'mobile.rest2.pos.title',
  'pos/new': 'mobile.rest2.pos.new_order',
  'pos/[id]': 'mobile.rest2.pos.order',
  'pos/menu': 'mobile.rest2.pos.add_items',
  'pos/pay': 'mobile.rest2.pos.pay',
  kds: 'mobile.rest2.kds.title',
  'menu-items': 'mobile.rest2.menu.title',
  'menu-item/[id]': 'mobile.rest2.mi.edit',
  'menu-categories': 'mobile.rest2.cat.title',
  'modifiers/index': 'mobile.rest2.mod.title',
  'modifiers/[id]': 'mobile.rest2.mod.edit',
  'recipes/index': 'mobile.rest2.rec.title',
  'recipes/[id]': 'mobile.rest2.rec.edit',
  'restaurants/index': 'mobile.rest2.adm.title',
  'restaurants/[id]': 'mobile.rest2.adm.edit',
  'floor/[id]': 'mobile.rest2.floor.title',
  delivery: 'mobile.rest2.del.title',
  stock: 'mobile.rest2.stock.title',
  waste: 'mobile.rest2.waste.title',
  'counts/index': 'mobile.rest2.count.title',
  'counts/[id]': 'mobile.rest2.count.one',
  'requisitions/index': 'mobile.rest2.req.title',
  'requisitions/new': 'mobile.rest2.req.new',
  'transfers/index': 'mobile.rest2.tr.title',
  'transfers/new': 'mobile.rest2.tr.new',
  tips: 'mobile.rest2.tips.title',
  'menu-engineering': 'mobile.rest2.me.title',
  'reservations/index': 'mobile.rest2.res.title',
  'reservations/new': 'mobile.rest2.res.new',
  'day-close': 'mobile.rest2.day.title',
  sync: 'mobile.rest2.sync.title',
};

export default function RestaurantLayout() {
  return <ManageStack titles={TITLES} />;
}
