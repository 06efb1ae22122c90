import { at, dice, type Row, uuid } from './kit';

// What the company trades in. Each line: category, sub-category, shelf: Azerbaijani name | Russian name | unit | price | variants
const SHELVES = `
Ərzaq|Süd məhsulları|Süd: Pasterizə olunmuş süd|Молоко пастеризованное|l|2.10|2,5% 1 l;3,2% 1 l;1,5% 0,5 l;6% 1 l
Ərzaq|Süd məhsulları|Qatıq: Kənd qatığı|Катык деревенский|pcs|1.80|400 q;900 q;1 kq
Ərzaq|Süd məhsulları|Pendir: Ağ pendir|Сыр белый|kg|11.50|çəki ilə;500 q;vakuum 1 kq
Ərzaq|Süd məhsulları|Pendir: Qaşar pendiri|Сыр кашар|kg|17.90|çəki ilə;dilimlənmiş 250 q
Ərzaq|Süd məhsulları|Yağ: Kərə yağı|Масло сливочное|pcs|4.60|200 q 82%;500 q;1 kq
Ərzaq|Çörək və un|Çörək: Təndir çörəyi|Хлеб тандырный|pcs|0.90|böyük;kiçik
Ərzaq|Çörək və un|Çörək: Qara çörək|Хлеб чёрный|pcs|1.10|400 q;dilimlənmiş
Ərzaq|Çörək və un|Un: Buğda unu əla növ|Мука пшеничная|pcs|2.40|1 kq;2 kq;5 kq;50 kq kisə
Ərzaq|Çörək və un|Makaron: Spagetti|Спагетти|pcs|1.70|400 q;500 q;№5
Ərzaq|Quru ərzaq|Düyü: Uzundənli düyü|Рис длиннозёрный|kg|3.90|çəki ilə;900 q;5 kq
Ərzaq|Quru ərzaq|Şəkər: Toz şəkər|Сахар-песок|kg|1.65|1 kq;5 kq;50 kq kisə
Ərzaq|Quru ərzaq|Duz: Yodlaşdırılmış duz|Соль йодированная|pcs|0.70|1 kq;500 q
Ərzaq|Quru ərzaq|Ədviyyat: Qırmızı bibər|Перец красный|pcs|1.30|50 q;100 q
Ərzaq|Konservlər|Tomat: Tomat pastası|Томатная паста|pcs|2.90|370 q;720 q;5 kq
Ərzaq|Konservlər|Turşu: Xiyar turşusu|Огурцы маринованные|pcs|3.40|720 ml;1,5 l
Ərzaq|Konservlər|Bal: Çiçək balı|Мёд цветочный|pcs|14.00|450 q;1 kq
Ərzaq|Şirniyyat|Konfet: Şokoladlı konfet|Конфеты шоколадные|kg|9.80|çəki ilə;200 q qutu
Ərzaq|Şirniyyat|Peçenye: Südlü peçenye|Печенье молочное|pcs|2.20|180 q;400 q;1 kq
Ərzaq|Şirniyyat|Mürəbbə: Albalı mürəbbəsi|Варенье вишнёвое|pcs|4.90|400 q;800 q
Ərzaq|Meyvə-tərəvəz|Meyvə: Qırmızı alma|Яблоки красные|kg|2.30|I növ;II növ
Ərzaq|Meyvə-tərəvəz|Tərəvəz: Pomidor|Помидоры|kg|2.80|istixana;tarla
Ərzaq|Ət və balıq|Ət: Mal əti|Говядина|kg|17.50|sümüksüz;qiymə
Ərzaq|Ət və balıq|Toyuq: Toyuq filesi|Филе куриное|kg|9.90|soyudulmuş;dondurulmuş
İçkilər|Su|Su: Mineral su|Вода минеральная|pcs|0.80|0,5 l;1 l;1,5 l;5 l;qazlı 0,5 l
İçkilər|Şirələr|Şirə: Nar şirəsi|Сок гранатовый|pcs|3.60|1 l;0,33 l;0,2 l
İçkilər|Şirələr|Kompot: Feyxoa kompotu|Компот из фейхоа|pcs|2.60|1 l;0,5 l
İçkilər|Çay və qəhvə|Çay: Qara çay|Чай чёрный|pcs|4.20|100 q;250 q;450 q;25 paket;100 paket
İçkilər|Çay və qəhvə|Çay: Yaşıl çay|Чай зелёный|pcs|4.80|100 q;25 paket
İçkilər|Çay və qəhvə|Qəhvə: Üyüdülmüş qəhvə|Кофе молотый|pcs|8.90|100 q;250 q;1 kq
Ev təsərrüfatı|Yuyucu vasitələr|Toz: Paltar tozu|Порошок стиральный|pcs|7.40|1,5 kq;3 kq;6 kq;avtomat 4 kq
Ev təsərrüfatı|Yuyucu vasitələr|Qab: Qabyuyan maye|Средство для посуды|pcs|2.70|500 ml;900 ml;5 l
Ev təsərrüfatı|Yuyucu vasitələr|Ağardıcı: Ağardıcı maye|Отбеливатель|pcs|1.90|1 l;5 l
Ev təsərrüfatı|Kağız|Salfet: Kağız salfet|Салфетки бумажные|pcs|1.20|100 ədəd;200 ədəd
Ev təsərrüfatı|Kağız|Tualet kağızı: Tualet kağızı|Бумага туалетная|pcs|3.30|4 rulon;8 rulon;12 rulon
Ev təsərrüfatı|Qablar|Stəkan: Armudu stəkan|Стакан армуду|pcs|6.50|6 ədəd;12 ədəd
Gigiyena|Saç|Şampun: Gündəlik şampun|Шампунь|pcs|5.40|250 ml;400 ml;750 ml
Gigiyena|Sabun|Sabun: Zeytun sabunu|Мыло оливковое|pcs|1.50|100 q;4 × 90 q;maye 500 ml
Gigiyena|Diş|Pasta: Diş pastası|Зубная паста|pcs|2.80|75 ml;100 ml
Tikinti|Boyalar|Boya: Divar boyası|Краска для стен|pcs|24.00|3 kq;10 kq;20 kq
Tikinti|Yapışdırıcı|Kafel yapışdırıcısı: Kafel yapışdırıcısı|Клей плиточный|pcs|8.20|5 kq;25 kq
Tikinti|Döşəmə|Laminat: Laminat palıd|Ламинат дуб|m2|16.80|8 mm;10 mm;12 mm
Dəftərxana|Kağız|Kağız: Ofis kağızı A4|Бумага офисная A4|pcs|9.70|80 q/m²;5 bağlama
Dəftərxana|Yazı|Qələm: Göy qələm|Ручка синяя|pcs|0.60|1 ədəd;10 ədəd;50 ədəd`;

const BRANDS =
  'Şəki,Abşeron,Göygöl,Lerik,Qəbələ,Xaçmaz,Mil,Şirvan,Zirvə,Ulduz,Bulaq,Naxış,Çinar,İpək,Nur,Gülüstan,Səba,Dəniz,Torpaq,Aran,Yeddi Dağ,Ocaq,Günəş,Bənövşə,Qala'.split(
    ',',
  );

/** The check digit that completes twelve digits to an EAN-13 code. */
export function ean13(twelve: string): string {
  const sum = [...twelve].reduce((total, digit, i) => total + Number(digit) * (i % 2 ? 3 : 1), 0);
  return twelve + ((10 - (sum % 10)) % 10);
}

export function makeGoods(count: number) {
  const categories: Row[] = [];
  const category = (name: string, parent: Row | null) => {
    const path = `${parent?.id ?? ''}/${name}`;
    const known = categories.find((c) => c.path === path);
    if (known) return known;
    const row = { id: uuid(`category ${path}`), name, parent_id: parent?.id ?? null, product_count: 0, path };
    categories.push(row);
    return row;
  };
  const shelves = SHELVES.trim()
    .split('\n')
    .map((line) => {
      const [top, middle, rest, ru, unit, price, variants] = line.split('|');
      const [shelf, az] = rest.split(': ');
      const leaf = category(shelf, category(middle, category(top, null)));
      return { leaf, az, ru, unit, price: Number(price), variants: variants.split(';') };
    });
  const brands: Row[] = BRANDS.map((name, i) => ({
    id: uuid(`brand ${name}`),
    name,
    code: `BR${String(i + 1).padStart(3, '0')}`,
    status: i === 24 ? 'inactive' : 'active',
    parent_id: null,
    default_supplier_id: null,
    country: i % 5 ? 'Azərbaycan' : 'Türkiyə',
    website: null,
    is_private_label: i % 9 === 0,
    seo_slug: null,
    notes: null,
    ecommerce: i % 2 === 0,
  }));

  const roll = dice(7);
  const products: Row[] = [];
  const kinds = shelves.flatMap((shelf) => shelf.variants.map((variant, size) => ({ shelf, variant, size })));
  for (let i = 0; i < count; i++) {
    const { shelf, variant, size } = kinds[i % kinds.length];
    const turn = Math.floor(i / kinds.length);
    const brand = brands[(turn + i) % brands.length];
    const series = turn >= brands.length ? ` №${Math.floor(turn / brands.length) + 1}` : '';
    const price = Math.round(shelf.price * (1 + size * 0.8) * (85 + roll(40))) / 100;
    const promo =
      i % 37 === 5
        ? {
            promo_price: (price * 0.85).toFixed(2),
            promo_from: at(-3 + (i % 3) * 7, '00:00'),
            promo_until: at(4 + (i % 3) * 7 - (i % 2) * 6, '23:59'),
          }
        : { promo_price: null, promo_from: null, promo_until: null };
    shelf.leaf.product_count++;
    products.push({
      id: uuid(`product ${i}`),
      name_az: `${shelf.az} «${brand.name}»${series} ${variant}`,
      name_ru: i % 11 === 4 ? null : `${shelf.ru} «${brand.name}»${series} ${variant}`,
      barcode: i % 50 === 13 ? null : ean13(`476${String(100000000 + i)}`),
      extra_barcodes: i === 0 ? [ean13('476900000001')] : [],
      category_id: shelf.leaf.id,
      brand_id: brand.id,
      unit: shelf.unit,
      uom_id: null,
      sale_price: i % 3 ? price.toFixed(2) : price, // some amounts come as text, some as numbers
      cost_price: (price * 0.72).toFixed(2),
      vat_rate: i % 9 === 2 ? 0 : 18,
      is_favorite: i < 15,
      active: i % 60 !== 59,
      track_batches: i % 40 === 1,
      sold_by_weight: shelf.unit === 'kg',
      plu_code: shelf.unit === 'kg' ? String(1 + (i % 99999)) : null,
      scale_product_code: shelf.unit === 'kg' ? String(1 + (i % 99999)).padStart(5, '0') : null,
      item_type: 'product',
      image_url: null,
      location_prices: [],
      reorder_threshold: 10,
      reorder_qty: 40,
      updated_at: at(-2 - (i % 90), '09:00'),
      ...promo,
    });
  }
  return { categories: categories.map(({ path, ...row }) => row as Row), brands, products };
}
