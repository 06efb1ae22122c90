/*
 * Builds the company's locations, its money nodes and the stock rows that tie products to
 * locations. People with a car or a kassa add rows of their own to the fixed ones. Money nodes and
 * stock rows pick fixed locations by their position in the array, so `makePlaces` must run first
 * and its order must hold.
 */
import { ibanOf } from '../finance/iban';
import { dec, dice, type Row, uuid } from '../kit';
import { PEOPLE } from '../people';

const place = (key: string, name: string, location_type: string, lat: number, lng: number, more: object = {}): Row => ({
  id: uuid(`location ${key}`),
  name,
  code: key.toUpperCase(),
  location_type,
  active: true,
  is_damaged_bucket: false,
  latitude: dec(lat, 6),
  longitude: dec(lng, 6),
  ...more,
});

/**
 * An empty car is left out too, which is what makes the cast to string in `makePlaces` hold.
 */
const withCars = PEOPLE.filter((person) => person.car);
/**
 * Compared with undefined, so that a kassa holding 0 still gets its money node.
 */
const withKassa = PEOPLE.filter((person) => person.kassa !== undefined);

/** Where goods lie and where money lies. The car of an agent is a place like a warehouse, his kassa one like a safe. */
export function makePlaces() {
  // The order is a contract: 0 is the main warehouse, 1 and 2 are the stores, 3 the northern
  // warehouse. `node` and `makeGoodsInPlaces` use these numbers, so new places belong after the
  // fixed ones; cars are found by type instead.
  const locations = [
    place('main', 'Mərkəzi anbar', 'warehouse', 40.4215, 49.9472),
    place('narim', 'Nərimanov mağazası', 'store', 40.4032, 49.8706),
    place('yasam', 'Yasamal mağazası', 'store', 40.3846, 49.8147),
    place('north', 'Xırdalan anbarı', 'warehouse', 40.4489, 49.7556),
    place('damag', 'Zədəli mallar', 'warehouse', 40.4215, 49.9472, { is_damaged_bucket: true }),
    place('bayil', 'Köhnə Bayıl anbarı', 'warehouse', 40.3401, 49.8305, { active: false }),
    ...withCars.map(({ id, key, car }) => place(key, car as string, 'car', 40.4215, 49.9472, { user_id: id })),
  ];
  // `shop` is an index into `locations`, or null for money that belongs to no shop. `more` is
  // spread last and so can replace a default, as the dollar account does with its currency.
  const node = (
    ...[key, name, kind, shop, opening, more]: [string, string, string, number | null, number, object?]
  ): Row => ({
    id: uuid(`money ${key}`),
    name,
    kind,
    opening,
    currency_code: 'AZN',
    shop_location_id: shop === null ? null : locations[shop].id,
    active: true,
    ...more,
  });
  const own = (code: string) => ({ account_id: uuid(`account ${code}`) });
  const at = (bank_name: string, swift: string, n: number) => ({
    bank_name,
    swift,
    iban: ibanOf(swift.slice(0, 4), n),
  });
  const moneyNodes = [
    node('narim', 'Nərimanov kassası', 'drawer', 1, 100, own('1010.1')),
    node('yasam', 'Yasamal kassası', 'drawer', 2, 100),
    node('safe', 'Nərimanov seyfi', 'safe', 1, 2400, { ...own('1010.2'), cash_limit: '2000.00' }),
    node('bank', 'Əsas bank hesabı', 'bank', null, 48_350.6, at('Xəzər Bank', 'XZRBAZ22', 1)),
    node('cards', 'Kart ödənişləri hesabı', 'bank', null, 6_120.45, {
      ...at('Xəzər Bank', 'XZRBAZ22', 2),
      pays: 'card',
    }),
    node('petty', 'Ofisin xırda xərcləri', 'petty_cash', 1, 164.3),
    node('usd', 'Dollar hesabı', 'bank', null, 3400, {
      ...at('Abşeron Bank', 'ABSRAZ22', 3),
      ...own('1020.1'),
      currency_code: 'USD',
      fx_rate: 1.7,
    }),
    node('credit', 'Kredit xətti', 'bank', null, -1250, { ...at('Abşeron Bank', 'ABSRAZ22', 4), may_owe: true }),
    node('founder', 'Təsisçinin götürdükləri', 'owner_drawings', null, 1500, { ...own('1090.1'), pays: 'other' }),
    node('old', 'Yasamal, köhnə kassa', 'drawer', 2, 0, { active: false }),
    node('unused', 'Yasamalın xırda xərcləri', 'petty_cash', 2, 0),
    ...withKassa.map(
      ({ id, key, name, kassa = 0 }): Row => ({ ...node(key, `${name} (kassa)`, 'other', null, kassa), user_id: id }),
    ),
  ];
  return { locations, moneyNodes };
}

/** How much of each product lies where. Shops hold a part of the goods; a few have run out. */
export function makeGoodsInPlaces(products: Row[], locations: Row[]): Row[] {
  const roll = dice(5);
  // Products alternate between the two stores, and every fifth also lies in the northern
  // warehouse: product 5 lies in 0, 2 and 3, product 6 in 0 and 1. The quantity is 0 everywhere
  // for products 7, 30 and 53, and -2 for 3, 100 and 197.
  const lying = products.flatMap((product, i) =>
    [0, 1 + (i % 2), 3].slice(0, i % 5 ? 2 : 3).map((where) => ({
      id: `${product.id}.${locations[where].id}`,
      product_id: product.id,
      location_id: locations[where].id,
      qty_on_hand: i % 23 === 7 ? 0 : i % 97 === 3 ? -2 : roll(where ? 40 : 300),
    })),
  );
  const cars = locations.filter((one) => one.location_type === 'car');
  const loaded = cars.flatMap((car, n) =>
    products.slice(0, 60).flatMap((product, i) => {
      // Car 0 carries every third of the first 60 products, car 1 every fourth, so the load thins
      // out with `n`.
      if (i % (n + 3)) return [];
      // Pieces run from 6 to 35: product 4 gives 6 + 28 = 34, product 5 gives 6 + 5 = 11.
      const qty_on_hand = product.unit === 'kg' ? 12.5 : 6 + ((i * 7) % 30);
      return { id: `${product.id}.${car.id}`, product_id: product.id, location_id: car.id, qty_on_hand };
    }),
  );
  return [...lying, ...loaded];
}
