import { dec, type Row, uuid } from '../kit';
import { type Made, madeId } from '../manufacturing/goods';

// What the restaurants serve. Category | its station in the kitchen | course | dishes with their prices.
const MENU = `
Səhər yeməyi|Soyuq|starter|Pomidorlu qayğanaq=6.5;Göyərtili kükü=7;Qaymaqlı bal=8;Kənd səhər yeməyi=18;Sucuqlu yumurta=8.5;Pendir çeşidi=9;Şor və göyərti=5;Qaymaqlı blinçik=6.5;Yulaf sıyığı=5.5;Ballı kəsmik=6;İsti sendviç=7.5;Avokadolu tost=11
Salatlar|Soyuq|starter|Çoban salatı=6;Manqal salatı=7;Badımcan salatı=7.5;Toyuqlu salat=11;Paytaxt salatı=6.5;Göyərti çeşidi=5;Pomidor və motal=9;Çuğundur salatı=5.5;Noxudlu salat=6.5;Tuna salatı=12;İsti toyuq salatı=12.5;Nar və qoz salatı=8
Qəlyanaltılar|Soyuq|starter|Badımcan ləvəngi=8;Qara kürü 50 q=95;Turşu çeşidi=5;Zeytun çeşidi=6;Pendirli lavaş=6.5;Noxud əzməsi=7;Göbələk sote=8;Qızardılmış pendir=9.5;Ət çeşidi=19;Balıq çeşidi=24;İsti qəlyanaltı boşqabı=21
Şorbalar|İsti|starter|Düşbərə=7;Dovğa=5;Mərci şorbası=5.5;Küftə bozbaş=11;Piti=12;Toyuq şorbası=6;Balıq şorbası=9;Göbələk şorbası=7.5;Sulu xəngəl=8;Ovduq=4.5;Kəlləpaça=12
İsti yeməklər|İsti|main|Yarpaq dolması=12;Kələm dolması=11;Üç bacı dolması=12;Şah plov (4 nəfər)=58;Səbzi plov=16;Toyuq plov=14;Gürzə=10;Xəngəl=11;Qutab ətli=3;Qutab göyərtili=2.5;Qutab balqabaqlı=2.5;Buğlama=18;Bozartma=17;Səbzi qovurma=16;Cız-bız=14;İsti kartof=4;İç toyuq ləvəngi=26;Balıq ləvəngi=29
Kabablar|Manqal|main|Quzu tikə kabab=15;Quzu lülə kabab=12;Dana lülə kabab=11;Toyuq kabab=9;Antrekot kabab=19;Quzu qabırğa=18;Bıldırçın kabab=14;Nərə kabab=32;Qızılbalıq kabab=27;Tərəvəz kabab=7;Kartof kabab=5;Göbələk kabab=8;Ciyər kabab=9;Kabab çeşidi (4 nəfər)=72;Badımcan kabab=6;İri tikə kabab=21
Sac|Manqal|main|Toyuq sac=28;Quzu sac=38;Dana sac=34;Balıq sac=42;Tərəvəz sac=22;Qarışıq sac=45
Qarnirlər|İsti|main|Fri kartof=4.5;Bişmiş düyü=4;Kartof püresi=4.5;Qril tərəvəz=7;Qarabaşaq=4;Sumaqlı soğan=2
Xəmir və pizza|Soba|main|Pizza pendirli=13;Pizza sucuqlu=15;Pizza göbələkli=14;Pizza qarışıq=17;Ətli pide=12;Pendirli pide=10;Təndir çörəyi=1;Lavaş=1;Xaçapuri=11;İspanaqlı pide=10.5
Uşaq menyusu|İsti|main|Uşaq kababı=7;Toyuq naqqetləri=8;Makaron pendirlə=6.5;Kiçik pizza=8;Kartof gülüşü=4.5
Desertlər|Soyuq|dessert|Bakı paxlavası=5;Şəkərbura=3.5;Şəki halvası=5;Ballı tort=6.5;Çizkeyk=8;Dondurma (3 top)=6;Meyvə çeşidi=16;Firni=4.5;İlıq şokoladlı keks=8.5;Qoz mürəbbəsi=4;Albalı mürəbbəsi=4;Səməni halvası=5
Çay və qəhvə|Bar|beverage|Çay dəsgahı=12;Armudu çay=1.5;Qara çay, çaynik=4;Yaşıl çay=4.5;Limonlu zəncəfil çayı=5.5;Kəklikotulu çay=5;Zəfəranlı çay=6;Türk qəhvəsi=4.5;Espresso=3.5;Kapuçino=5;Latte=5.5;Amerikano=4;İsti şokolad=6;Buzlu latte=6
Sərinləşdirici içkilər|Bar|beverage|Ayran=2;İtburnu şərbəti=4;Alma şirəsi=5;Moruq limonadı=5;Kvas=3.5;Feyxoa kompotu=3.5;Nar şirəsi=6;Limonad=4;Albalı kompotu=3.5;Mineral su 0,5 l=2;Su 0,5 l=1.5;Portağal şirəsi=6.5;Tərxun limonadı=4.5;Ovşala=4;Buzlu çay=4.5;Qazlı içki 0,33 l=3;Evdə hazırlanmış limonad, böyük qrafin, nanə və limonla=11`;

const STOCKED_OUT = ['Nərə kabab', 'Qara kürü 50 q', 'Avokadolu tost'];
const ALLERGENS: Record<string, string> = {
  Desertlər: 'qlüten, süd, qoz',
  'Xəmir və pizza': 'qlüten, süd',
  Qəlyanaltılar: 'süd',
};

type Option = [name: string, price: string, more?: object];
const group = (key: string, name: string, options: Option[], more: object): Row => ({
  id: uuid(`modifier group ${key}`),
  ...{ name, required: false, min_select: 0, max_select: 1, free_count: 0, active: true },
  modifiers: options.map(([option, price_delta, own], i) => ({
    id: uuid(`modifier ${key} ${i}`),
    ...{ name: option, price_delta, is_default: false, sort_order: i, active: true, ...own },
  })),
  ...more,
});
const GROUPS = () => [
  group(
    'done',
    'Bişmə dərəcəsi',
    [
      ['Az bişmiş', '0.00'],
      ['Orta', '0.00', { is_default: true }],
      ['Tam bişmiş', '0.00'],
    ],
    { required: true, min_select: 1 },
  ),
  group(
    'extra',
    'Əlavələr',
    [
      ['Pendir', '1.50'],
      ['Acı sous', '0.50'],
      ['Soğansız', '0.00'],
      ['Yarım porsiya', '-3.00'],
      ['Truffel', '9.00', { active: false }],
    ],
    { max_select: 3 },
  ),
  group(
    'milk',
    'Süd',
    [
      ['Adi', '0.00', { is_default: true }],
      ['Badam südü', '1.20'],
      ['Laktozasız', '0.80'],
    ],
    {},
  ),
];
const GROUPS_OF: Record<string, string[]> = { Sac: ['extra'], 'Xəmir və pizza': ['extra'] };
const groupsOf = (category: string, name: string) => {
  if (/tikə|antrekot|qabırğa/i.test(name)) return ['done', 'extra'];
  if (/Latte|Kapuçino/i.test(name)) return ['milk'];
  return GROUPS_OF[category] ?? [];
};

// A recipe: its dish, or the name of what it makes | yield | ingredients: a product that begins so, one of the company's
// own goods, or another recipe, with its quantity and unit.
type Part = [what: string, qty: string, uom: string, waste?: string];
const RECIPES: [name: string, yields: string, uom: string, parts: Part[]][] = [
  [
    'Kabab marinadı',
    '1',
    'kg',
    [
      ['Acı qırmızı bibər', '0.2', 'pcs'],
      ['Sumaq', '0.3', 'pcs'],
    ],
  ],
  [
    'Bişmiş düyü',
    '10',
    'portion',
    [
      ['Ənbərbu düyü', '1.2', 'kg'],
      ['@butter', '150', 'g'],
    ],
  ],
  [
    'Quzu tikə kabab',
    '1',
    'portion',
    [
      ['Quzu əti', '280', 'g', '8'],
      ['#Kabab marinadı', '30', 'g'],
    ],
  ],
  [
    'Toyuq kabab',
    '1',
    'portion',
    [
      ['Toyuq filesi', '250', 'g', '5'],
      ['#Kabab marinadı', '25', 'g'],
    ],
  ],
  ['Quzu lülə kabab', '1', 'portion', [['Quzu əti', '220', 'g', '4']]],
  ['Dana lülə kabab', '1', 'portion', [['Sümüksüz mal əti', '220', 'g', '4']]],
  ['Çoban salatı', '1', 'portion', [['Pomidor', '200', 'g', '6']]],
  ['Fri kartof', '1', 'portion', [['Kartof', '300', 'g', '18']]],
  [
    'Səbzi plov',
    '4',
    'portion',
    [
      ['Ənbərbu düyü', '500', 'g'],
      ['Quzu əti', '600', 'g', '6'],
      ['@butter', '120', 'g'],
      ['@saffron', '1', 'g'],
    ],
  ],
  ['Bakı paxlavası', '1', 'portion', [['@paxlava', '0.1', 'pcs']]],
  ['Qaymaqlı bal', '1', 'portion', [['Dağ çiçək balı', '0.1', 'pcs']]],
];
const yieldId = (name: string) => uuid(`restaurant recipe ${name}`);

export function makeMenu(products: readonly Row[]) {
  const menuCategories: Row[] = [];
  const menuItems: Row[] = [];
  for (const [i, line] of MENU.trim().split('\n').entries()) {
    const [name, kitchen_station, course, dishes] = line.split('|');
    const id = uuid(`menu category ${name}`);
    const none = { menu_id: null, name_ru: null, name_en: null };
    menuCategories.push({ id, name, sort_order: i, active: true, ...none, kitchen_station });
    for (const dish of dishes.split(';')) {
      const [title, price] = dish.split('=');
      menuItems.push({
        ...{ id: uuid(`dish ${title}`), code: `Y${String(menuItems.length + 1).padStart(3, '0')}`, name: title },
        ...{ name_ru: null, name_en: null, description: null, image_url: null, category_id: id },
        ...{ price: dec(price), vat_rate: '18.00', price_tax_inclusive: true },
        ...{ service_charge_applicable: true, discount_eligible: true, kitchen_station, course },
        recipe_id: RECIPES.some(([one]) => one === title) ? yieldId(title) : null,
        ...{ prep_minutes: course === 'main' ? 20 : 5, allergens: ALLERGENS[name] ?? null },
        ...{ ch_dine_in: true, ch_takeaway: name !== 'Sac', ch_delivery: name !== 'Sac', ch_qr: true },
        ...{ available: !STOCKED_OUT.includes(title), active: title !== 'Ovduq' },
        modifier_group_ids: groupsOf(name, title).map((key) => uuid(`modifier group ${key}`)),
      });
    }
  }
  menuCategories.push({
    ...{ id: uuid('menu category old'), name: 'Yay menyusu', sort_order: 99, active: false },
    ...{ menu_id: null, name_ru: null, name_en: null, kitchen_station: 'Bar' },
  });

  const productOf = (what: string) => {
    if (what.startsWith('@')) return madeId(what.slice(1) as Made);
    return products.find((one) => one.name_az.startsWith(what))?.id ?? madeId('butter');
  };
  const restRecipes = RECIPES.map(([name, yield_qty, yield_uom, parts], i): Row => {
    const dish = menuItems.find((one) => one.name === name);
    return {
      ...{ id: yieldId(name), code: `RC-${String(i + 1).padStart(2, '0')}`, name, yield_qty, yield_uom },
      ...{ is_sub_recipe: !dish, output_product_id: null, instructions: null, active: true },
      lines: parts.map(([what, qty, uom, waste_pct = '0']) => {
        const sub = what.startsWith('#');
        const from = { product_id: sub ? null : productOf(what), sub_recipe_id: sub ? yieldId(what.slice(1)) : null };
        return { ...from, qty, uom, waste_pct };
      }),
    };
  });
  return { menuCategories, menuItems, modifierGroups: GROUPS(), restRecipes };
}
