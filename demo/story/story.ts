import { type Books, openBooks } from '../books/books';
import { type Row, uuid } from '../kit';
import { COMPANY } from '../people';
import { makeCustomers, makePriceLists, owe } from './customers';
import { fillShelves, makeStores, makeStoreWork } from './deposits';
import { makeGoods } from './goods';
import { DISTRICTS } from './names';
import { makeOrders, makeRequests } from './orders';
import { makeGoodsInPlaces, makePlaces } from './places';
import { makeEmployees, makeSuppliers, oweSuppliers } from './suppliers';

// One company that every workspace tells a part of: it buys, stores, sells and delivers food and household goods in Baku.
// Each makes its own records from these (`uuid('customer 3')` is always the fourth customer) and dates them from today.

const SETTINGS = {
  name: COMPANY,
  voen: '1403456781',
  vat_regime: 'standard',
  primary_language: 'az',
  base_currency_code: 'AZN',
  allow_negative_stock: false,
  so_approval_normal: false,
  so_approval_expeditor: true,
  so_approval_portal: true,
  so_default_delivery: 'expeditor',
  customer_branches_enabled: true,
  pos_discount_max_pct_cashier: '10',
  pos_discount_max_pct_manager: '30',
  pos_cashier_can_return: true,
  pos_return_passcode_set: true,
  loyalty_points_per_azn: '1',
  loyalty_points_redeem_rate: '0.01',
  birthday_discount_pct: '5',
  purchase_invoice_mode: 'on_receipt',
  scale_barcode_enabled: true,
  scale_barcode_prefix: '22',
  scale_plu_digits: 5,
  scale_value_digits: 5,
  scale_value_type: 'weight',
  scale_value_divisor: 1000,
  quick_entry_catalog_edit: true,
};

/** The tables with which a company begins, and the books that were kept meanwhile. */
export function makeStory(count: number): { tables: Record<string, Row[]>; books: Books } {
  const places = makePlaces();
  const goods = makeGoods(count);
  const priceLists = makePriceLists();
  const trade = makeCustomers(priceLists);
  const stores = makeStores(trade.customers);
  const tables: Record<string, Row[]> = {
    ...places,
    ...goods,
    ...trade,
    ...makeRequests(trade.customers),
    ...makeStoreWork(stores, trade.customers),
    priceLists,
    stores,
    regions: DISTRICTS.map(([name]) => ({ id: uuid(`region ${name}`), name, active: true })),
    suppliers: makeSuppliers(),
    employees: makeEmployees(),
    stock: makeGoodsInPlaces(goods.products, places.locations),
    salesOrders: makeOrders(trade.customers, goods.products),
    settings: [{ id: uuid('settings'), ...SETTINGS }],
    payables: [],
    supplierPayments: [],
    moneyMoves: [],
    stockMoves: [],
    depositLots: [],
    depositMoves: [],
  };
  const books = openBooks(tables);
  owe(books, tables);
  oweSuppliers(books, tables.suppliers);
  fillShelves(books, tables);
  return { tables, books };
}
