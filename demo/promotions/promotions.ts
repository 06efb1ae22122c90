/*
 * Fills the promotions table with samples and serves the running ones, a report on their use and
 * the usual editing through resource. The status is not stored but worked out from the active flag
 * and the dates at each request, so a promotion begins and ends without anything being written.
 * The report adds the sales recorded in tables.sales to the counts each sample starts with.
 */
import type { Company } from '../company';
import { day, dec, need, now, type Row, refuse, resource, sum, uuid } from '../kit';

const KINDS = ['product', 'category', 'coupon', 'bogo', 'spend_free'];
/**
 * Makes coupon codes comparable: " yenil " and "YENIL" are the same code.
 */
const plain = (code: unknown) =>
  String(code ?? '')
    .trim()
    .toLowerCase();

/** By the day in Baku; it runs on its first and on its last day, too. */
function statusOf({ active, starts_at, ends_at }: Row) {
  // The switch goes before the dates, so a promotion turned off is inactive even within its days.
  // A date that is not set does not limit that side.
  if (!active) return 'inactive';
  if (starts_at && starts_at > day()) return 'scheduled';
  return ends_at && ends_at < day() ? 'expired' : 'active';
}

/** What the office lowers prices with: the till gets from the same table what runs today. */
export function promotions({ app, tables }: Company) {
  const { categories, products } = tables;
  // Pieces without a promo price of their own; most samples that name a product pick from these.
  const loose = products.filter((product) => product.unit === 'pcs' && !product.promo_price);
  // A product whose own promo price is in force at this moment, which the milk sample then lowers
  // by a promotion as well.
  const cheaper = products.find((p) => p.promo_price && p.promo_from < now() && p.promo_until > now());
  const called = (name: string) => loose.filter((one) => one.name_az.startsWith(name)).map((one) => one.id);
  const inCategory = (name: string) => categories.find((row) => row.name === name)?.id ?? null;
  /** `used` and `given`: how often it had been used when the company opened here, and what the buyers had saved by it. */
  const promotion = (key: string, name: string, promo_type: string, [used, given]: number[], more: object): Row => ({
    id: uuid(`promotion ${key}`),
    name,
    promo_type,
    product_id: null,
    product_ids: [],
    category_id: null,
    code: null,
    discount_pct: null,
    bogo_buy_qty: null,
    bogo_get_qty: null,
    spend_threshold: null,
    free_product_id: null,
    free_product_qty: 1,
    starts_at: null,
    ends_at: null,
    active: true,
    created_at: now(),
    used,
    given,
    ...more,
  });
  // Dates are counted from the day of setup, so the samples then cover active, scheduled, expired
  // and inactive. Products or categories that are not found leave null or a shorter list instead
  // of failing.
  tables.promotions = [
    promotion('sweets', 'Şirniyyat həftəsi', 'category', [214, 386.4], {
      category_id: inCategory('Peçenye'),
      discount_pct: '15.00',
      starts_at: day(-4),
      ends_at: day(3),
    }),
    promotion('milk', 'Süd günləri', 'product', [96, 41.75], {
      product_ids: [products[0]?.id, cheaper?.id].filter(Boolean),
      discount_pct: '5.00',
      starts_at: day(-1),
      ends_at: day(5),
    }),
    promotion('bread', '2 al, 1 pulsuz', 'bogo', [58, 102.6], {
      product_ids: [loose[9]?.id].filter(Boolean),
      bogo_buy_qty: 2,
      bogo_get_qty: 1,
    }),
    promotion('bag', '50 ₼-dən şokolad hədiyyə', 'spend_free', [31, 77.5], {
      spend_threshold: '50.00',
      free_product_id: called('Südlü şokolad')[0] ?? null,
      starts_at: day(-30),
      ends_at: day(),
    }),
    promotion('coupon', 'Yeni il kuponu', 'coupon', [12, 64.2], {
      code: 'YENIL',
      discount_pct: '20.00',
      ends_at: day(14),
    }),
    promotion('tea', 'Çay həvəskarları üçün qış endirimi: bütün qara və yaşıl çaylar', 'product', [0, 0], {
      product_ids: [...called('Qara məxməri çay'), ...called('Yaşıl çay')].slice(0, 12),
      discount_pct: '12.50',
      starts_at: day(1),
      ends_at: day(31),
    }),
    promotion('loyal', 'Sadiq müştəri kuponu', 'coupon', [0, 0], {
      code: 'SADIQ10',
      discount_pct: '10.00',
      starts_at: day(7),
    }),
    promotion('autumn', 'Payız endirimi', 'category', [431, 912.35], {
      category_id: inCategory('Şokolad'),
      discount_pct: '10.00',
      starts_at: day(-75),
      ends_at: day(-20),
    }),
    promotion('week', 'Həftənin qiyməti', 'product', [17, 20.4], {
      product_id: loose[12]?.id ?? null,
      product_ids: null, // from the time when a promotion had one product only
      discount_pct: '8.00',
      starts_at: day(-12),
      ends_at: day(-5),
    }),
    promotion('friends', '3 al, 1 hədiyyə', 'bogo', [25, 88], {
      category_id: inCategory('Peçenye'),
      bogo_buy_qty: 3,
      bogo_get_qty: 1,
      active: false,
    }),
    promotion('big', '200 ₼-dən iki paket çay hədiyyə', 'spend_free', [4, 36], {
      spend_threshold: '200.00',
      free_product_id: called('Yaşıl çay')[0] ?? null,
      free_product_qty: 2,
      ends_at: day(-1),
    }),
  ];

  // Keeps the two starting counts out of the answers; they reach the client only as part of the
  // report's sums.
  const shown = ({ used, given, ...row }: Row) => row;
  app.get('/promotions/active', (c) => {
    need(c);
    return c.json(tables.promotions.filter((row) => statusOf(row) === 'active').map(shown));
  });

  /** How often a promotion was used in the sales made here, and what it has saved the buyers. */
  function usage({ id, promo_type, used = 0, given = 0 }: Row) {
    // A coupon is recorded on the whole sale, the other kinds on single lines, so a sale with two
    // lines under one promotion counts as two uses.
    const sales = tables.sales.filter((sale) => sale.coupon_id === id);
    const lines = tables.sales.flatMap((sale) => sale.lines).filter((line) => line.promotion_id === id);
    const price = (line: Row) => Number(products.find((product) => product.id === line.product_id)?.sale_price);
    // A bogo line carries its own discount. For the others the saving is the product's present
    // sale price less the price paid: 2.00 against 1.70 for 3 pieces gives 0.90. A line sold above
    // the present price counts as 0, not as a loss.
    const saved = (line: Row) =>
      promo_type === 'bogo' ? line.line_discount : Math.max(0, price(line) - line.unit_price) * line.qty;
    // The sweets sample starts at 214 uses and 386.40, so one line that saved 0.90 makes it 215
    // and 387.30.
    return {
      times_used: used + sales.length + lines.length,
      total_discount: dec(given + sum(sales, (sale) => sale.discount_total) + sum(lines, saved)),
    };
  }
  app.get('/promotions/report', (c) => {
    need(c, 'catalog.write', 'reports.view');
    return c.json(
      tables.promotions
        .map((row) => {
          const { id, name, promo_type, discount_pct } = row;
          return { id, name, promo_type, discount_pct, ...usage(row), status: statusOf(row) };
        })
        .sort((a, b) => Number(b.total_discount) - Number(a.total_discount)),
    );
  });

  resource(app, '/promotions', tables.promotions, {
    read: ['catalog.read'],
    write: ['catalog.write'],
    search: ['name', 'code'],
    required: ['name', 'promo_type'],
    show: shown,
    // Sent fields are laid over the stored row, so a patch with a new ends_at alone is still
    // checked against the stored starts_at. A new promotion has no stored row.
    check: (fields, row) => {
      const { promo_type, discount_pct, starts_at, ends_at } = { ...row, ...fields };
      if (!KINDS.includes(promo_type)) refuse(422, 'promo_type_invalid', 'Aksiyanın növü naməlumdur.');
      // Null is accepted, as kinds like bogo have no percentage; 0 is refused and 100 is allowed.
      if (discount_pct !== null && !(discount_pct > 0 && discount_pct <= 100)) {
        refuse(422, 'discount_pct_invalid', 'Endirim 0 ilə 100 faiz arasında olmalıdır.');
      }
      if (starts_at && ends_at && ends_at < starts_at) refuse(422, 'promo_dates', 'Son gün ilk gündən əvvəldir.');
      // Only a code in this request is looked at, so a patch that leaves the code alone skips the
      // test. The row itself is left out of the search, which lets it be saved again with its own
      // code.
      const code = plain(fields.code);
      if (code && tables.promotions.some((one) => one.id !== row?.id && plain(one.code) === code)) {
        refuse(409, 'coupon_code_exists', 'Bu kupon kodu artıq var.');
      }
      return fields;
    },
  });
}
