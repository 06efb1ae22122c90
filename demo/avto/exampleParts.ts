/*
 * Fills the catalogue with car parts and gives them opening stock. tellParts makes one list of
 * general goods, parts per car model, cheaper copies and a used lamp. For each entry it pushes a
 * product, books the stock and returns the parts row under the same id, and afterwards it links
 * related parts by their position in that list. The products, locations, suppliers and categories
 * tables must be there beforehand, since rows are taken from them by index.
 */
import type { Company } from '../company';
import { at, dec, dice, type Row, uuid } from '../kit';
import { ean13 } from '../story/goods';

/** The makes that the workshop sees most, with their models. */
export const MAKES = { Tufan: ['T5', 'T7 Cross'], Kəpəz: ['K2', 'K4'], Şimşək: ['S300', 'Express'] };
const CARS = Object.entries(MAKES).flatMap(([make, models]) => models.map((model) => ({ make, model })));

// Azerbaijani name | Russian name | unit | price | maker
const KINDS = `
Yağ filtri|Фильтр масляный|pcs|9.5|Süzgəc
Hava filtri|Фильтр воздушный|pcs|14|Süzgəc
Salon filtri|Фильтр салона|pcs|16|Süzgəc
Ön əyləc bəndi|Колодки тормозные передние|set|48|Dayanat
Arxa əyləc bəndi|Колодки тормозные задние|set|39|Dayanat
Ön əyləc diski|Диск тормозной передний|pcs|72|Dayanat
Alışdırma şamı|Свеча зажигания|pcs|11.5|Qığılcım
Vaxt kəməri|Ремень ГРМ|pcs|64|Kəmərsaz
Ön amortizator|Амортизатор передний|pcs|118|Yumşaq Yol
Arxa amortizator|Амортизатор задний|pcs|96|Yumşaq Yol
Su nasosu|Насос водяной|pcs|83|Kəmərsaz
Termostat|Термостат|pcs|27|Kəmərsaz
Ön lampa|Фара передняя|pcs|215|İşıqlı
Şüşəsilən|Щётка стеклоочистителя|set|19|İşıqlı`
  .trim()
  .split('\n')
  .map((line) => line.split('|'));
/**
 * The fields stand in the same order as in KINDS, with the price as text too, because tellParts
 * unpacks both with one pattern.
 */
const UNIVERSAL = [
  ['Mühərrik yağı 5W-30', 'Масло моторное 5W-30', 'l', '13.5', 'Axar'],
  ['Mühərrik yağı 10W-40', 'Масло моторное 10W-40', 'l', '9.8', 'Axar'],
  ['Antifriz', 'Антифриз', 'l', '4.2', 'Axar'],
  ['Akkumulyator 60 Ah', 'Аккумулятор 60 А·ч', 'pcs', '165', 'Qığılcım'],
];

/** Of these there is only what work orders wait for, and less. */
const SCARCE: Record<number, number> = { 28: 1, 33: 1 };
/**
 * i is the position in the list that tellParts builds. A new entry anywhere but at the end changes
 * the ids after it and the parts that SCARCE means.
 */
export const partId = (i: number) => uuid(`avto part ${i}`);

/**
 * Adds the parts to the catalogue and lays them into the warehouse. What only the parts counter knows of them stands in
 * `tables.avtoParts` under the same id: numbers, cars, links, bins and limits.
 */
export function tellParts({ tables, books }: Company) {
  const { products, locations, suppliers, categories } = tables;
  const category: Row = { id: uuid('category avto'), name: 'Avtomobil hissələri', parent_id: null };
  categories.push(category);
  const roll = dice(31);
  // The order is relied on below. Positions 0 to 3 are the universal goods, 4 to 87 the 14 kinds
  // for 6 cars each, 88 to 95 the cheaper copies for the first car, and 96 the used lamp.
  const all = [
    ...UNIVERSAL.map((kind) => ({ kind, car: null })),
    ...KINDS.flatMap((kind) => CARS.map((car) => ({ kind, car }))),
    // Next to the maker's own part another one for less, and a used one.
    ...KINDS.slice(0, 8).map((kind) => ({
      kind: [...kind.slice(0, 3), dec(Number(kind[3]) * 0.7), 'Sərfəli'],
      car: CARS[0],
    })),
    { kind: ['Ön lampa, işlənmiş', 'Фара передняя, б/у', 'pcs', '90', 'İşıqlı'], car: CARS[0] },
  ];
  tables.avtoParts = all.map(({ kind: [az, ru, unit, price, brand], car }, i): Row => {
    const id = partId(i);
    const isOther = brand === 'Sərfəli';
    const of = (name: string) => [name, car && `${car.make} ${car.model}`, isOther && brand].filter(Boolean).join(' ');
    const cost = Number(price) * 0.68;
    // The first product serves as a pattern for fields not set here. The lists are given anew, so
    // that no two products share one array.
    products.push({
      ...products[0],
      ...{ id, name_az: of(az), name_ru: of(ru), unit, category_id: category.id, brand_id: null },
      ...{ barcode: i % 6 === 5 ? null : ean13(`476990${String(i).padStart(6, '0')}`), extra_barcodes: [] },
      ...{ plu_code: null, scale_product_code: null, vat_rate: 18, active: true, is_favorite: false },
      ...{ sale_price: dec(price), cost_price: dec(cost, 4), location_prices: [] },
      ...{ promo_price: null, promo_from: null, promo_until: null, image_url: null },
      ...{ sold_by_weight: false, active_for_scale: false, track_batches: false, shelf_life_days: null },
      ...{ reorder_threshold: null, reorder_qty: null, preferred_supplier_id: null },
      ...{ created_at: at(-300), updated_at: at(-20) },
    });
    // Every ninth part, from position 4 on, has no stock. The others get 1 to 80 litres or 1 to 14
    // pieces or sets, unless SCARCE fixes the amount; then no roll is taken.
    const delta = SCARCE[i] ?? (i % 9 === 4 ? 0 : 1 + roll(unit === 'l' ? 80 : 14));
    // An amount of zero books no movement at all. where is an index into locations, so this data
    // needs at least four of them.
    const lay = (where: number, much: number) =>
      much > 0 &&
      books.stock.move({
        ...{ product_id: id, location_id: locations[where].id, delta: much, reason: 'opening' },
        ts: at(-90, '10:00'),
      });
    lay(0, delta);
    if (i % 7 === 2) lay(3, 3);
    const number = `${brand.slice(0, 2).toUpperCase()}-${4000 + i * 37}`;
    // Made of the make's first letter, the kind and the car: the front brake disc (kind 5) for a
    // K4 (car 3) is K91503. A cheaper copy has the same name as its original in KINDS and so gets
    // the same number.
    const oem =
      car && `${car.make.slice(0, 1)}${91_000 + KINDS.findIndex((one) => one[0] === az) * 100 + CARS.indexOf(car)}`;
    return {
      id,
      part_brand: brand,
      part_kind: az.includes('işlənmiş') ? 'used' : isOther || !car ? 'aftermarket' : 'oem',
      numbers: [
        { id: uuid(`number ${i}`), number, kind: 'manufacturer', brand },
        ...(oem ? [{ id: uuid(`number ${i} oem`), number: oem, kind: 'oem', brand: car.make }] : []),
      ],
      fitment: car
        ? [{ id: uuid(`fit ${i}`), ...car, year_from: 2015, year_to: i % 5 ? null : 2021, engine: null }]
        : [],
      bins: i % 4 === 3 ? {} : { [locations[0].id]: `${'ABCD'[i % 4]}-${1 + (i % 12)}-${1 + (i % 5)}` },
      min_qty: i % 3 ? dec(unit === 'l' ? 40 : 4, 0) : null,
      max_qty: i % 3 ? dec(unit === 'l' ? 120 : 12, 0) : null,
      supplier_id: i % 8 === 6 ? null : suppliers[4 + (i % 3)].id,
      service_price: i % 4 ? null : dec(Number(price) * 0.95),
      wholesale_price: i % 4 ? null : dec(Number(price) * 0.85),
      note: i === 0 ? 'Kanistrdən litrlə satılır.' : null,
      /** Ids of other parts. `replaces` is the older one. */
      analogues: [],
      replaces: null,
    };
  });

  const parts = tables.avtoParts;
  const own = UNIVERSAL.length;
  // Links the first eight kinds for the first car with their cheaper copies, in both directions.
  // For i = 2 these are positions 4 + 2 * 6 = 16 and 4 + 14 * 6 + 2 = 90. The 8 must match the
  // slice above.
  for (let i = 0; i < 8; i++) {
    const [maker, other] = [parts[own + i * CARS.length], parts[own + KINDS.length * CARS.length + i]];
    maker.analogues.push(other.id);
    other.analogues.push(maker.id);
  }
  // Position 23 replaces position 24: front brake pads for the second and the third car.
  parts[own + 3 * CARS.length + 1].replaces = parts[own + 3 * CARS.length + 2].id;
}
