/*
 * Builds fixed sample rows for a trading company: its places, city regions, 64 trade customers and
 * eight suppliers. Everything is computed once, when the module loads, from top to bottom, so the
 * regions and word lists must stand above the customers that read them. Rows are tied together by
 * ids that uuid makes from a text, and by position: a region, its centre and its street share one
 * index.
 */
import { dice, type Row, uuid } from './kit';

/** Places of the company, with where they are. */
export const LOCATIONS: Row[] = [
  { name: 'Mərkəzi anbar', kind: 'warehouse', latitude: '40.4215', longitude: '49.9472' },
  { name: 'Nərimanov mağazası', kind: 'store', latitude: '40.4032', longitude: '49.8706' },
  { name: 'Yasamal mağazası', kind: 'store', latitude: '40.3846', longitude: '49.8147' },
  { name: 'Xırdalan anbarı', kind: 'warehouse', latitude: '40.4489', longitude: '49.7556' },
].map((place) => ({ id: uuid(`location ${place.name}`), active: true, status: 'active', ...place }));

export const REGIONS: Row[] = [
  'Nərimanov',
  'Yasamal',
  'Nəsimi',
  'Xətai',
  'Binəqədi',
  'Sabunçu',
  'Suraxanı',
  'Sumqayıt',
].map((name) => ({ id: uuid(`region ${name}`), name, active: true }));
/**
 * Latitude and longitude of the regions, in the order of REGIONS. A region added there needs a
 * pair here, or the destructuring in CUSTOMERS throws.
 */
const CENTRES = [
  [40.403, 49.871],
  [40.385, 49.812],
  [40.375, 49.841],
  [40.383, 49.879],
  [40.452, 49.822],
  [40.443, 49.948],
  [40.414, 50.005],
  [40.589, 49.669],
];

const SHOPS =
  'Bərəkət,Ulduz,Gənclik,Xəzri,Araz Yolu,Savalan,Nərgiz,Şəfəq,Dostluq,Firuzə,Qızılgül,Səadət,Turan,Mərcan,Sahil,Lalə'.split(
    ',',
  );
const KINDS = 'Market,Mini Market,Ərzaq mağazası,Restoranı'.split(',');
const NAMES =
  'Vüqar Əliyev,Gülnar Məmmədova,İlqar Həsənov,Şəbnəm Quliyeva,Cavid Hüseynov,Ülviyyə Səfərova,Ruslan Kərimov,Ömər Tağıyev,Çinarə Abbasova,Əkrəm Nəsirov'.split(
    ',',
  );
const STREETS =
  'Əhməd Rəcəbli küç.,Şərifzadə küç.,Nizami küç.,Xocalı pr.,Azadlıq pr.,Zığ şossesi,Heydər Əliyev pr.,Sülh küç.'.split(
    ',',
  );

/** The trade customers: shops and restaurants around Baku, each with its own terms and debts. */
export const CUSTOMERS: Row[] = (() => {
  const roll = dice(11);
  // 64 is 16 shop names times 4 kinds, so no name repeats: customer 17 is «Ulduz» Mini Market.
  // With more rows the kinds would run out and the name would read undefined.
  return Array.from({ length: 64 }, (_, i) => {
    const region = i % REGIONS.length;
    const [lat, lng] = CENTRES[region];
    const name = `«${SHOPS[i % SHOPS.length]}» ${KINDS[Math.floor(i / SHOPS.length)]}`;
    const balance = i % 4 === 0 ? 0 : roll(180000) / 100;
    // One customer in thirteen has no position; the others lie within about a hundredth of a
    // degree of their region's centre. Where i divides by 5 the terms are cash and the limit is 0,
    // while customer 7 gets 500 * (1 + 1) = 1000. Number 41 is both inactive and archived.
    return {
      id: uuid(`customer ${i}`),
      name,
      code: `M${String(i + 1).padStart(4, '0')}`,
      phone: `+9945${roll(2) ? 0 : 5}${String(2000000 + roll(7999999))}`,
      contact_name: NAMES[i % NAMES.length],
      address: `${STREETS[region]} ${1 + roll(120)}`,
      region_id: REGIONS[region].id,
      region_name: REGIONS[region].name,
      latitude: i % 13 === 12 ? null : (lat + (roll(200) - 100) / 10000).toFixed(6),
      longitude: i % 13 === 12 ? null : (lng + (roll(200) - 100) / 10000).toFixed(6),
      payment_terms: ['cash', 'credit', '7_days', '15_days', '30_days'][i % 5],
      credit_limit: i % 5 ? String(500 * (1 + (i % 6))) : '0',
      balance: balance.toFixed(2),
      status: i === 9 ? 'blocked' : i === 19 || i === 41 ? 'inactive' : 'active',
      active: i !== 19 && i !== 41,
      archived: i === 41,
    };
  });
})();

export const SUPPLIERS: Row[] = [
  'Abşeron Süd Zavodu',
  'Şirvan Un Kombinatı',
  'Göyçay Şirə',
  'Lənkəran Çay',
  'Kaspi Logistika',
  'Gəncə Konserv',
  'Türk Temizlik A.Ş.',
  'Köhnə Tədarük MMC',
].map((name, i) => ({
  id: uuid(`supplier ${name}`),
  name,
  contact: NAMES[i % NAMES.length],
  phone: `+9941240${String(10000 + i * 371)}`,
  active: i !== 7,
  status: i === 7 ? 'inactive' : 'active',
}));
