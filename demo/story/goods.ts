/*
 * Turns a compact text table of goods into category, brand and product rows. makeGoods first reads
 * the table into a flat list of kinds, creating categories on the way, then builds the brands, and
 * last walks the kinds round after round, pairing them with brands until the wanted number of
 * products is reached. Nearly every field follows from the product's number, so gaps such as a
 * missing barcode or cost fall at fixed places; only the price also uses a draw. The small
 * functions above it supply the Russian pack sizes, the barcodes and the promotions.
 */
import { at, dec, dice, type Row, round2, uuid } from '../kit';

// What the company trades in, a shelf a line: its place in the shop | Azerbaijani name | Russian name | unit | kinds with
// their prices. Goods in kg are weighed at the till.
const SHELVES = `
Ərzaq/Süd məhsulları/Süd|Pasterizə olunmuş süd|Молоко пастеризованное|pcs|2,5% 1 l=2.45;3,2% 1 l=2.60;1,5% 0,5 l=1.40
Ərzaq/Süd məhsulları/Qatıq və kefir|Kənd qatığı|Катык деревенский|pcs|400 q=1.60;900 q=3.10
Ərzaq/Süd məhsulları/Qatıq və kefir|Kefir|Кефир|pcs|1% 0,5 l=1.30;2,5% 1 l=2.35
Ərzaq/Süd məhsulları/Qatıq və kefir|Xama|Сметана|pcs|20% 200 q=1.90;20% 400 q=3.50
Ərzaq/Süd məhsulları/Pendir|Ağ pendir|Сыр белый|kg|çəki ilə=12.50
Ərzaq/Süd məhsulları/Pendir|Qaşar pendiri|Сыр кашар|pcs|250 q=5.90;400 q=8.80;1 kq=19.50
Ərzaq/Süd məhsulları/Pendir|Motal pendiri|Сыр мотал|kg|çəki ilə=21.00
Ərzaq/Süd məhsulları/Yağ|Kərə yağı|Масло сливочное|pcs|82% 200 q=4.70;82% 500 q=11.20;1 kq=21.50
Ərzaq/Süd məhsulları/Dondurma|Plombir dondurma|Мороженое пломбир|pcs|80 q=0.90;500 q=4.60
Ərzaq/Çörək və un/Çörək|Təndir çörəyi|Хлеб тандырный|pcs|400 q=0.90;600 q=1.20
Ərzaq/Çörək və un/Çörək|Qara çörək|Хлеб чёрный|pcs|400 q=1.10;500 q=1.35
Ərzaq/Çörək və un/Çörək|Lavaş|Лаваш|pcs|200 q=0.60;400 q=1.00
Ərzaq/Çörək və un/Un|Əla növ buğda unu|Мука пшеничная|pcs|1 kq=1.60;2 kq=3.10;5 kq=7.20;50 kq=58.00
Ərzaq/Çörək və un/Makaron|Spagetti|Спагетти|pcs|400 q=1.50;500 q=1.80;1 kq=3.40
Ərzaq/Çörək və un/Makaron|Şəhriyyə|Вермишель|pcs|400 q=1.30;800 q=2.50
Ərzaq/Quru ərzaq/Düyü|Uzundənli düyü|Рис длиннозёрный|pcs|900 q=3.60;5 kq=18.90;25 kq=89.00
Ərzaq/Quru ərzaq/Düyü|Ənbərbu düyü|Рис амбарбу|kg|çəki ilə=5.40
Ərzaq/Quru ərzaq/Paxlalılar|Qırmızı mərci|Чечевица красная|pcs|500 q=2.10;1 kq=4.00
Ərzaq/Quru ərzaq/Paxlalılar|İri noxud|Нут крупный|pcs|500 q=2.40;1 kq=4.50
Ərzaq/Quru ərzaq/Şəkər və duz|Toz şəkər|Сахар-песок|pcs|1 kq=1.75;5 kq=8.40;50 kq=79.00
Ərzaq/Quru ərzaq/Şəkər və duz|Yodlaşdırılmış duz|Соль йодированная|pcs|500 q=0.45;1 kq=0.80
Ərzaq/Quru ərzaq/Ədviyyat|Acı qırmızı bibər|Перец красный острый|pcs|50 q=1.20;100 q=2.10
Ərzaq/Quru ərzaq/Ədviyyat|Sumaq|Сумах|pcs|50 q=1.10;100 q=1.95
Ərzaq/Quru ərzaq/Bitki yağı|Günəbaxan yağı|Масло подсолнечное|pcs|1 l=3.90;3 l=11.40;5 l=18.50
Ərzaq/Quru ərzaq/Bitki yağı|Zeytun yağı|Масло оливковое|pcs|250 ml=7.80;500 ml=14.90
Ərzaq/Konservlər/Tomat|Tomat pastası|Томатная паста|pcs|370 q=2.60;720 q=4.60;5 kq=27.00
Ərzaq/Konservlər/Tərəvəz|Xiyar turşusu|Огурцы солёные|pcs|680 q=3.40;1,5 l=6.20
Ərzaq/Konservlər/Tərəvəz|Qarğıdalı konservi|Кукуруза консервированная|pcs|340 q=2.20;425 q=2.70
Ərzaq/Konservlər/Balıq|Tuna konservi|Тунец консервированный|pcs|160 q=4.30;3×80 q=6.90
Ərzaq/Konservlər/Bal və mürəbbə|Dağ çiçək balı|Мёд горный|pcs|450 q=13.50;1 kq=27.00
Ərzaq/Konservlər/Bal və mürəbbə|Albalı mürəbbəsi|Варенье вишнёвое|pcs|400 q=4.70;800 q=8.60
Ərzaq/Şirniyyat/Şokolad|Südlü şokolad|Шоколад молочный|pcs|80 q=2.10;200 q=4.90
Ərzaq/Şirniyyat/Konfet|Fındıqlı konfet|Конфеты с фундуком|kg|çəki ilə=14.80
Ərzaq/Şirniyyat/Peçenye|Südlü peçenye|Печенье молочное|pcs|180 q=1.60;400 q=3.20
Ərzaq/Şirniyyat/Milli şirniyyat|Şəkərbura|Шекербура|pcs|500 q=9.50;1 kq=18.00
Ərzaq/Şirniyyat/Milli şirniyyat|Paxlava|Пахлава|pcs|500 q=12.00;1 kq=23.00
Ərzaq/Meyvə və tərəvəz/Meyvə|Qırmızı alma|Яблоки красные|kg|çəki ilə=2.30
Ərzaq/Meyvə və tərəvəz/Meyvə|Nar|Гранаты|kg|çəki ilə=3.20
Ərzaq/Meyvə və tərəvəz/Meyvə|Xurma|Хурма|kg|çəki ilə=2.60
Ərzaq/Meyvə və tərəvəz/Tərəvəz|Pomidor|Помидоры|kg|çəki ilə=3.40
Ərzaq/Meyvə və tərəvəz/Tərəvəz|Kartof|Картофель|kg|çəki ilə=1.20
Ərzaq/Ət və balıq/Ət|Sümüksüz mal əti|Говядина без кости|kg|çəki ilə=18.90
Ərzaq/Ət və balıq/Ət|Quzu əti|Баранина|kg|çəki ilə=19.50
Ərzaq/Ət və balıq/Toyuq|Toyuq filesi|Филе куриное|kg|çəki ilə=9.80
Ərzaq/Ət və balıq/Kolbasa|Hisə verilmiş kolbasa|Колбаса копчёная|pcs|300 q=6.40;500 q=10.20
İçkilər/Su/Qazsız su|Qazsız bulaq suyu|Вода родниковая|pcs|0,5 l=0.50;1,5 l=0.90;5 l=2.10;19 l=5.00
İçkilər/Su/Qazlı su|Qazlı mineral su|Вода минеральная газированная|pcs|0,5 l=0.80;1 l=1.20
İçkilər/Şirələr/Şirə|Nar şirəsi|Сок гранатовый|pcs|0,33 l=2.20;1 l=5.60
İçkilər/Şirələr/Şirə|Portağal şirəsi|Сок апельсиновый|pcs|0,2 l=0.70;1 l=2.60
İçkilər/Şirələr/Kompot|Feyxoa kompotu|Компот из фейхоа|pcs|0,5 l=1.90;1 l=3.20
İçkilər/Çay və qəhvə/Qara çay|Qara məxməri çay|Чай чёрный бархатный|pcs|100 q=2.60;250 q=5.90;25 paket=2.20;100 paket=7.40
İçkilər/Çay və qəhvə/Yaşıl çay|Yaşıl çay|Чай зелёный|pcs|100 q=3.10;25 paket=2.50
İçkilər/Çay və qəhvə/Qəhvə|Üyüdülmüş qəhvə|Кофе молотый|pcs|100 q=5.20;250 q=11.90;1 kq=44.00
Ev təsərrüfatı/Yuyucu vasitələr/Paltar üçün|Paltar tozu|Порошок стиральный|pcs|1,5 kq=7.90;3 kq=14.50;6 kq=27.00
Ev təsərrüfatı/Yuyucu vasitələr/Paltar üçün|Yumşaldıcı|Кондиционер для белья|pcs|1 l=4.80;2 l=8.70
Ev təsərrüfatı/Yuyucu vasitələr/Qab üçün|Qabyuyan maye|Средство для посуды|pcs|500 ml=2.20;900 ml=3.60;5 l=14.00
Ev təsərrüfatı/Yuyucu vasitələr/Döşəmə üçün|Döşəmə təmizləyicisi|Средство для пола|pcs|1 l=3.70;5 l=15.50
Ev təsərrüfatı/Kağız məmulatı/Salfet|Kağız salfet|Салфетки бумажные|pcs|100 ədəd=1.00;200 ədəd=1.80
Ev təsərrüfatı/Kağız məmulatı/Tualet kağızı|Üçqatlı tualet kağızı|Бумага туалетная|pcs|4 rulon=3.20;8 rulon=5.90;24 rulon=16.50
Ev təsərrüfatı/Mətbəx/Qablar|Armudu stəkan|Стакан армуду|pcs|6 ədəd=8.50;12 ədəd=16.00
Ev təsərrüfatı/Mətbəx/Qablar|Çaydan|Чайник заварочный|pcs|0,6 l=14.00;1 l=18.50
Ev təsərrüfatı/Mətbəx/Saxlama|Qida folqası|Фольга пищевая|pcs|10 m=2.30;50 m=8.90
Gigiyena/Saça qulluq/Şampun|Gündəlik şampun|Шампунь на каждый день|pcs|250 ml=4.30;400 ml=6.20;750 ml=9.90
Gigiyena/Bədənə qulluq/Sabun|Zeytunlu sabun|Мыло оливковое|pcs|100 q=1.20;4×90 q=4.20;500 ml=3.60
Gigiyena/Ağıza qulluq/Diş pastası|Diş pastası|Паста зубная|pcs|75 ml=2.80;100 ml=3.50
Gigiyena/Uşaq üçün/Bez|Uşaq bezi|Подгузники|pcs|44 ədəd=17.90;72 ədəd=27.50
Tikinti/Boyalar/Divar boyası|Yuyulan divar boyası|Краска моющаяся для стен|pcs|3 kq=16.90;10 kq=49.00;20 kq=89.00
Tikinti/Boyalar/Lak|Parket lakı|Лак паркетный|pcs|1 l=14.50;5 l=64.00
Tikinti/Quru qarışıqlar/Yapışdırıcı|Kafel yapışdırıcısı|Клей плиточный|pcs|5 kq=3.80;25 kq=12.50
Tikinti/Quru qarışıqlar/Suvaq|Gips suvaq|Штукатурка гипсовая|pcs|25 kq=9.90;30 kq=11.40
Tikinti/Döşəmə/Laminat|Palıd laminat|Ламинат дуб|m2|8 mm=16.80;10 mm=21.50;12 mm=27.90
Tikinti/Elektrik/Lampa|LED lampa|Лампа светодиодная|pcs|9 W=2.40;12 W=3.20;20 W=5.60
Dəftərxana/Kağız/Ofis kağızı|Ofis kağızı A4|Бумага офисная A4|pcs|500 ədəd=9.70;2500 ədəd=46.00
Dəftərxana/Yazı ləvazimatı/Qələm|Göy qələm|Ручка синяя|pcs|1 ədəd=0.50;10 ədəd=4.50;50 ədəd=19.00`;

/**
 * Pairs of the Azerbaijani and the Russian spelling. Position matters: makeGoods picks brands by
 * index, makes the third the parent of the eleventh and marks the last one, at index 24, inactive.
 */
const BRANDS =
  'Şəki=Шеки,Abşeron=Апшерон,Göygöl=Гёйгёль,Lerik=Лерик,Qəbələ=Габала,Xaçmaz=Хачмаз,Muğan=Мугань,Şirvan=Ширван,Zirvə=Зирвя,Ulduz=Улдуз,Bulaq=Булаг,Naxış=Нахыш,Çinar=Чинар,İpək=Ипек,Nur=Нур,Gülüstan=Гюлистан,Səba=Саба,Dəniz=Дениз,Bərəkət=Берекет,Aran=Аран,Yeddi Dağ=Едди Даг,Ocaq=Оджаг,Günəş=Гюнеш,Bənövşə=Беновша,Qala=Гала'
    .split(',')
    .map((pair) => pair.split('='));

/**
 * Words are replaced one at a time, so the last two entries only make sense together: "çəki ilə"
 * becomes "на вес".
 */
const IN_RUSSIAN: Record<string, string> = {
  q: 'г',
  kq: 'кг',
  l: 'л',
  ml: 'мл',
  m: 'м',
  mm: 'мм',
  W: 'Вт',
  ədəd: 'шт.',
  paket: 'пак.',
  rulon: 'рул.',
  çəki: 'на',
  ilə: 'вес',
};
/**
 * Matches whole runs of letters in any script, because \w would split words such as "ədəd" at the
 * ə. Numbers and signs stay, and so does a word that has no entry: "2,5% 1 l" becomes "2,5% 1 л".
 */
const russian = (kind: string) => kind.replace(/\p{L}+/gu, (word) => IN_RUSSIAN[word] ?? word);

/** The digit that completes twelve digits to an EAN-13 code. */
export function ean13(twelve: string): string {
  // Weights alternate 1 and 3 from the left. For 476100000000 that is 4 + 21 + 6 + 3 = 34. The
  // length is not checked, so the caller has to pass exactly twelve digits.
  const total = [...twelve].reduce((sum, digit, i) => sum + Number(digit) * (i % 2 ? 3 : 1), 0);
  // The digit fills the total up to the next multiple of ten: 34 needs 6, giving 4761000000006.
  // The outer remainder turns 10 into 0 when the total is already a multiple; without it the code
  // would grow to fourteen digits.
  return twelve + ((10 - (total % 10)) % 10);
}

// Every so many products one has a promotion: over, running or still to come.
const PROMOTIONS = [
  [-20, -6],
  [-4, 9],
  [5, 18],
];
const promotion = (i: number, price: number) => {
  // Products 5, 42, 79 and so on have a promotion. The others still get all three fields, as null,
  // so that the rows keep one shape.
  if (i % 37 !== 5) return { promo_price: null, promo_from: null, promo_until: null };
  // The promotions take the three periods in turn: product 5 has one that is over, 42 one that is
  // running and 79 one still to come, then 116 starts again.
  const [from, until] = PROMOTIONS[Math.floor(i / 37) % 3];
  return { promo_price: dec(price * 0.85), promo_from: at(from, '00:00'), promo_until: at(until, '23:59') };
};

/** Categories three levels deep, brands, and as many products as asked for: every kind of every shelf from every brand. */
export function makeGoods(count: number) {
  // Keyed by the full path and not by the name, so equal names under different parents would stay
  // separate categories. It is filled as a side effect of reading the shelves below.
  const categories = new Map<string, Row>();
  const category = (path: string): Row => {
    const known = categories.get(path);
    if (known) return known;
    const cut = path.lastIndexOf('/');
    // The parent is made, and stored, before the child's own row, so parents come first in the
    // map. A path without a slash is a top category: cut is -1, the parent is null and slice(0)
    // keeps the whole name.
    const parent_id = cut < 0 ? null : category(path.slice(0, cut)).id;
    const row = { id: uuid(`category ${path}`), name: path.slice(cut + 1), parent_id };
    categories.set(path, row);
    return row;
  };
  // The trim matters: the text opens with a line break, and an empty first line would have no list
  // to split and would throw. One line gives as many kinds as it has prices, 160 in all. Sizes
  // write decimals with a comma and prices with a point, so Number can read the price as it
  // stands.
  const kinds = SHELVES.trim()
    .split('\n')
    .flatMap((line) => {
      const [path, az, ru, unit, list] = line.split('|');
      return list.split(';').map((entry) => {
        const [kind, price] = entry.split('=');
        return { category_id: category(path).id, az, ru, unit, kind, price: Number(price) };
      });
    });
  // The parent's id is computed again from its name rather than looked up, so it has to use the
  // same text as the id field above it.
  const brands: Row[] = BRANDS.map(([name], i) => ({
    id: uuid(`brand ${name}`),
    name,
    code: `BR${String(i + 1).padStart(3, '0')}`,
    description: null,
    status: i === 24 ? 'inactive' : 'active',
    parent_brand_id: i === 10 ? uuid(`brand ${BRANDS[2][0]}`) : null,
    default_supplier_id: null,
    country_of_origin: i % 5 === 3 ? 'TR' : 'AZ',
    ecommerce_visible: i % 2 === 0,
    website: null,
    is_private_label: i % 9 === 0,
    seo_slug: null,
    notes: null,
    created_at: at(-400),
    updated_at: at(-30 - i),
  }));

  // One draw is made per product, in order, so the number of products asked for does not change
  // which draw an earlier one gets.
  const roll = dice(7);
  const products = Array.from({ length: count }, (_, i): Row => {
    const { category_id, az, ru, unit, kind, price: usual } = kinds[i % kinds.length];
    const turn = Math.floor(i / kinds.length);
    // Adding the turn is what brings every brand to every kind. A kind comes back after 160
    // products, and 161 % 25 moves its brand on by 11, which reaches all 25. With i alone the step
    // would be 10, and a kind would only ever meet five brands.
    const brand = (turn + i) % BRANDS.length;
    const [nameAz, nameRu] = BRANDS[brand];
    // After 25 turns, or 4000 products, the pairs of kind and brand start to repeat. From product
    // 4000 on a number keeps the names apart, beginning with №2.
    const series = turn < BRANDS.length ? '' : ` №${Math.floor(turn / BRANDS.length) + 1}`;
    // Varies the listed price from 85% to about 115%: 2.60 with a draw of 10 is 2.60 * 0.95 =
    // 2.47.
    const price = round2(usual * (0.85 + roll(31) / 100));
    const weighed = unit === 'kg';
    // Goods sold by the kilogram also get a scale code. Product 9, the white cheese, has "10" here
    // and "00010" as its scale product code; for the rest both stay null.
    const plu = weighed ? String(i + 1) : null;
    // Kinds on the first shelf, milk, carry no VAT and all others 18%. Favourites are the
    // multiples of 13 below 195, fifteen at the most. The barcode body is nine digits after the
    // prefix, so i may grow far without breaking the twelve that ean13 expects.
    return {
      id: uuid(`product ${i}`),
      name_az: `${az} «${nameAz}»${series} ${kind}`,
      name_ru: i % 11 === 4 ? null : `${ru} «${nameRu}»${series} ${russian(kind)}`,
      barcode: i % 50 === 13 ? null : ean13(`476${100_000_000 + i}`),
      extra_barcodes: i === 0 ? [ean13('476900000001')] : [],
      category_id,
      brand_id: brands[brand].id,
      unit,
      uom_id: null,
      currency_code: 'AZN',
      sale_price: i % 3 ? dec(price) : price, // some amounts come as text, some as numbers
      cost_price: i % 70 === 8 ? null : dec(price * 0.61, 4),
      vat_rate: category_id === kinds[0].category_id ? 0 : 18,
      tax_code: null,
      item_type: 'stock',
      fa_category_id: null,
      is_favorite: i % 13 === 0 && i < 13 * 15,
      active: i % 60 !== 59,
      track_batches: i % 40 === 1,
      image_url: null,
      location_prices: [],
      net_weight_kg: null,
      reorder_threshold: '10',
      reorder_qty: '40',
      preferred_supplier_id: i % 4 ? uuid(`supplier ${i % 3}`) : null,
      sold_by_weight: weighed,
      plu_code: plu,
      scale_product_code: plu?.padStart(5, '0') ?? null,
      scale_label_name: null,
      scale_department: null,
      shelf_life_days: null,
      active_for_scale: weighed,
      created_at: at(-120 - (i % 200), '09:00'),
      updated_at: at(-2 - (i % 90), '09:00'),
      ...promotion(i, price),
    };
  });
  // A Map keeps the order of insertion, so in this list a parent category stands before its
  // children.
  return { categories: [...categories.values()], brands, products };
}
