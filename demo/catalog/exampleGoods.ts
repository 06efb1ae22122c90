import { at, dec, type Row, uuid } from '../kit';
import { ean13 } from '../story/goods';

const PICTURE = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96"><rect width="96" height="96" fill="#e6f0e2"/>
<rect x="30" y="14" width="36" height="10" rx="3" fill="#3d6b35"/><rect x="24" y="24" width="48" height="60" rx="9" fill="#a9c98f"/>
<rect x="24" y="42" width="48" height="24" fill="#fff"/><path d="M34 54q14-12 28 0q-14 12-28 0" fill="#5b8c3e"/></svg>`;

/** Products that show what a card, a label and a cost page can have. The plain ones before them are for tests. */
export function exampleGoods({ products, locations, suppliers }: Record<string, Row[]>): Row[] {
  const price = (of: number, times: number) => dec(Number(products[of]?.sale_price) * times);
  const examples: Record<number, object> = {
    60: {
      extra_barcodes: [ean13('476900000002'), ean13('476900000003')],
      location_prices: [{ location_id: locations[1].id, sale_price: price(60, 1.05) }],
      uom_id: uuid('unit pcs'),
      alt_uom_id: uuid('unit box'),
      alt_factor: '12',
      alt_sale_price: price(60, 11.5),
      promo_price: price(60, 0.9),
      promo_from: at(-3, '00:00'),
      promo_until: at(10, '23:59'),
      track_batches: true,
      net_weight_kg: '1.5',
      preferred_supplier_id: suppliers[0].id,
      tax_code: '2001100000',
      image_url: '/uploads/pickles.svg',
    },
    61: { image_url: 'icon:🌽' },
    62: { cost_price: price(62, 1.1) }, // sold at a loss
    64: { barcode: '4761000000640' }, // the check digit is wrong
    65: { barcode: 'BAL-450' },
    66: {
      name_az:
        'Dağ çiçək balı «Səba», şüşə qabda, Şahdağ yaylaqlarından, şəkərsiz və qatqısız, hədiyyə qutusunda, 1 kq',
    },
    67: { name_az: 'Варенье вишнёвое «Дениз» 400 г' },
    80: {
      ...{ name_az: 'Simsiz barkod skaneri', name_ru: 'Беспроводной сканер штрихкодов', unit: 'pcs' },
      ...{ item_type: 'asset', fa_category_id: uuid('asset category 1'), cost_price: '186.00', sale_price: '249.00' },
      ...{ sold_by_weight: false, active_for_scale: false, plu_code: null, scale_product_code: null },
    },
  };
  for (const [i, fields] of Object.entries(examples))
    if (products[Number(i)]) Object.assign(products[Number(i)], fields);
  return [{ id: '/uploads/pickles.svg', type: 'image/svg+xml', data: PICTURE }];
}
