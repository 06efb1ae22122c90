/*
 * Times a bulk replacement of the product table with 50,000 generated rows against inserting the
 * same rows one statement at a time, then checks how long queued sales wait meanwhile and how long
 * a search takes. The slow way runs first as the yardstick, so the limit for writing is a ratio,
 * while the other two limits are in milliseconds.
 */
import { newPhone } from '@/platform/twins/phone';
import { type LocalProduct, replaceProducts, searchProducts } from './catalog';
import { getDb } from './db';
import { enqueueJob } from './outbox';

const ROWS = 50_000;
const products = Array.from(
  { length: ROWS },
  (_, i): LocalProduct => ({
    id: `p${i}`,
    barcode: String(4_760_000_000_000 + i),
    name_az: `Məhsul ${i * 7919} «Şəki» ${i % 13} kq`,
    name_ru: `Товар ${i}`,
    category_id: `c${i % 90}`,
    cost_price: 1.5,
    sale_price: 2.1,
    vat_rate: 18,
    unit: 'pcs',
    promo_price: null,
    promo_from: null,
    promo_until: null,
    is_favorite: false,
    active: true,
  }),
);

async function took(work: () => Promise<unknown>) {
  const start = performance.now();
  await work();
  return performance.now() - start;
}

test('the catalogue of 50,000 products', async () => {
  newPhone();
  const db = await getDb();
  const columns = Object.keys(products[0]);
  const oneByOne = await took(() =>
    db.transaction(async (tx) => {
      const sql = `INSERT INTO products (${columns.join(', ')}) VALUES (${columns.map(() => '?').join(', ')})`;
      // Spreading keeps the key order, so the values line up with the columns taken from the first
      // product. The flags go in as 0 and 1, as the table's readers expect them.
      for (const p of products) await tx.run(sql, ...(Object.values({ ...p, is_favorite: 0, active: 1 }) as string[]));
    }),
  );

  let waited = 0;
  const written = await took(async () => {
    let writing = true;
    // The flag falls on failure too, or the loop below would never end; awaiting the write
    // afterwards then raises its error.
    const write = replaceProducts(products).finally(() => {
      writing = false;
    });
    for (
      let i = 0;
      writing;
      i++ // to the end, where the catalogue takes its longest step
    )
      waited = Math.max(waited, await took(() => enqueueJob(`s${i}`, 'create_sale', { id: `s${i}` })));
    await write;
  });
  const searched = await took(() => searchProducts('şəki» 12'));

  const report = {
    'written, in shares of one insert a row': written / oneByOne,
    'longest wait of a queued sale, ms': waited,
    'search, ms': searched,
  };
  console.log(
    Object.entries(report)
      .map(([what, n]) => `${what}: ${n.toFixed(2)}`)
      .join('\n'),
  );
  expect(written / oneByOne).toBeLessThan(1 / 3);
  expect(waited).toBeLessThan(500);
  expect(searched).toBeLessThan(100);
}, 60_000);
