/*
 * Defines the goods the company makes or uses, and enters them as products with opening stock.
 * addGoods turns each tuple into a catalogue row first and then into stock movements, under an id
 * that madeId can work out again from the key, so recipes need no lookup table. numberAfter stands
 * apart: it reads the digits behind the first dash, counts unreadable ones as 0 and starts at 1001
 * when there are no rows.
 */
import type { Company } from '../company';
import { at, day as dayFrom, dec, type Row, uuid } from '../kit';

// The company makes sweets of its own. What they consist of and what they become are products like all others.
// Azerbaijani name | Russian name | unit | cost | price | how much lies in the main warehouse, and in the one of Xırdalan
const GOODS = {
  paxlava: ['Paxlava «Xəzər» 1 kq', 'Пахлава «Хазар» 1 кг', 'pcs', 11.4, 23, 18, 4],
  sekerbura: ['Şəkərbura «Xəzər» 500 q', 'Шекербура «Хазар» 500 г', 'pcs', 5.1, 9.5, 26, 0],
  gift: ['Novruz xonçası «Xəzər»', 'Новруз-хонча «Хазар»', 'pcs', 24.5, 49, 3, 0],
  bun: ['Kərəli bulka «Xəzər» 80 q', 'Булочка с маслом «Хазар» 80 г', 'pcs', 0.34, 0.8, 0, 0],
  dough: ['Kərəli xəmir (yarımfabrikat)', 'Тесто на масле (полуфабрикат)', 'kg', 4.6, 0, 12, 0],
  syrup: ['Zəfəran şərbəti (yarımfabrikat)', 'Сироп с шафраном (полуфабрикат)', 'l', 1.9, 0, 6, 0],
  flour: ['Buğda unu, sex üçün', 'Мука пшеничная для цеха', 'kg', 0.92, 0, 340, 0],
  butter: ['Kərə yağı, blok', 'Масло сливочное, блок', 'kg', 13.6, 0, 45, 0],
  sugar: ['Şəkər tozu, sex üçün', 'Сахар для цеха', 'kg', 1.35, 0, 22, 160],
  yeast: ['Quru maya', 'Дрожжи сухие', 'kg', 16.8, 0, 1.75, 0],
  walnut: ['Qoz ləpəsi', 'Ядро грецкого ореха', 'kg', 17.2, 0, 9, 0],
  saffron: ['Zəfəran', 'Шафран', 'g', 6.5, 0, 40, 0],
  box: ['Karton qutu 1 kq', 'Коробка картонная 1 кг', 'pcs', 0.45, 0, 420, 0],
  basket: ['Toxunma xonça', 'Поднос плетёный', 'pcs', 3.8, 0, 0, 0],
  bearing: ['Mikser yastığı 6204', 'Подшипник миксера 6204', 'pcs', 7.4, 0, 6, 0],
} as const;
export type Made = keyof typeof GOODS;
/**
 * Must use the same text as the id in addGoods, or recipes would no longer find their products.
 */
export const madeId = (key: Made) => uuid(`product ${key}`);

/**
 * Readonly because the rows of GOODS are declared `as const`; a plain tuple type would refuse
 * them.
 */
type Good = readonly [az: string, ru: string, unit: string, cost: number, price: number, main: number, north: number];

/** Adds goods to the catalogue and lays them into the warehouses. */
export function addGoods({ tables, books }: Company, goods: Record<string, Good>, category: string) {
  const { products, locations, categories } = tables;
  // An unknown category name falls back to the first category, so at least one must exist.
  const among = categories.find((one) => one.name === category) ?? categories[0];
  for (const [key, [name_az, name_ru, unit, cost, price, main, north]] of Object.entries(goods)) {
    const id = uuid(`product ${key}`);
    // Starts from a copy of the first product so that the row has every field of the catalogue;
    // fields not set below keep that product's values. Goods with a price get 30 days of shelf
    // life, while those at price 0, such as dough, get null.
    products.push({
      ...products[0],
      ...{ id, name_az, name_ru, unit },
      ...{ barcode: null, extra_barcodes: [], plu_code: null, scale_product_code: null },
      ...{ category_id: among.id, brand_id: null, vat_rate: 18, active: true, is_favorite: false },
      ...{ sale_price: dec(price), cost_price: dec(cost, 4), location_prices: [] },
      ...{ promo_price: null, promo_from: null, promo_until: null, image_url: null },
      ...{ sold_by_weight: false, active_for_scale: false, track_batches: false },
      ...{ reorder_threshold: null, reorder_qty: null, preferred_supplier_id: null },
      shelf_life_days: price > 0 ? 30 : null,
      created_at: at(-200),
      updated_at: at(-40),
    });
    // The second number is an index into locations, so that table needs at least four entries in a
    // fixed order.
    for (const [delta, place] of [
      [main, 0],
      [north, 3],
    ]) {
      const move = { product_id: id, location_id: locations[place].id, delta, reason: 'opening' };
      // Zero amounts make no movement: sugar gets two, of 22 and 160, and basket none, though it
      // is still a product.
      if (delta > 0) books.stock.move({ ...move, ts: `${dayFrom(-60)}T06:00:00.000Z` });
    }
  }
}

export const addMadeGoods = (company: Company) => addGoods(company, GOODS, 'Milli şirniyyat');

/** The number after the highest: "IS-2014" after "IS-2013". */
export const numberAfter = (rows: readonly Row[], field: string, prefix: string, from = 1000) =>
  `${prefix}-${1 + rows.reduce((top, row) => Math.max(top, Number(String(row[field]).split('-')[1]) || 0), from)}`;
