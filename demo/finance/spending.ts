/*
 * Fills the company with small suppliers, expenses, supplier invoices and one purchase order, in a
 * range of states from unposted to cancelled. `tellSpending` runs three steps on the shared
 * tables, and the suppliers must come first because the other two look them up by number. Expenses
 * and invoices go through their own books, which create a document and post it separately, so
 * skipping the second call leaves it unposted. Ids are derived from fixed texts, which lets other
 * code find the same records again.
 */
import type { Company } from '../company';
import { at, day, dec, find, past, type Row, uuid } from '../kit';
import type { Person } from '../people';
import { newPurchaseOrder } from '../purchasing/orders';
import { openExpenses } from './expenses';
import { openSupplierInvoices } from './supplierInvoices';

const FIRMS =
  'Abşeron,Araz,Azadlıq,Badamdar,Buzovna,Dəniz,Elit,Fəvvarə,Günəş,Həyat,İpək,Kəpəz,Murov,Nicat,Orbit,Qala,Zirvə';
const WORK = 'Ambalaj,Elektrik,Kağız,Logistika,Mebel,Qida,Rabitə,Soyuducu,Texnika,Tekstil,Təmizlik,Təmir';

/**
 * Works only once `hireSuppliers` has run, and for `n` from 0 to 203, as 17 firms times 12 trades
 * make 204 suppliers.
 */
export const smallSupplier = ({ suppliers }: Company['tables'], n: number) =>
  find(suppliers, uuid(`small supplier ${n}`));

/** What the company has spent in the last weeks, and two hundred small suppliers that it buys from. */
export function tellSpending(company: Company, by: Person) {
  const { tables, books } = company;
  const { suppliers, locations } = tables;
  const place = (key: string) => uuid(`money ${key}`);

  const [firms, work] = [FIRMS.split(','), WORK.split(',')];
  function hireSuppliers() {
    // The trade changes fastest, so `n` is 12 times the firm's index plus the trade's. Number 24
    // is 'Azadlıq Ambalaj', with `doc_no` T-1125. Reordering or extending either list gives
    // existing numbers other names.
    for (const [n, name] of firms.flatMap((firm) => work.map((what) => `${firm} ${what}`)).entries()) {
      // The phone part stays at seven digits up to the last supplier. Numbers divisible by 3,
      // including 0, have no `voen`, so lists also show suppliers without one.
      suppliers.push({
        id: uuid(`small supplier ${n}`),
        doc_no: `T-${1101 + n}`,
        name: `${name} MMC`,
        contact_person: null,
        phone: `+99412${5_020_000 + n * 137}`,
        voen: n % 3 ? String(1_500_000_021 + n * 6007) : null,
        payment_terms: '15_days',
        active: true,
        status: 'active',
      });
    }
  }
  const small = (n: number) => smallSupplier(tables, n);

  function tellExpenses() {
    const book = openExpenses(company);
    const categories = tables.expenseCategories.filter((one) => one.active);
    const memos = ['Yanacaq', 'Kağız və qələm', 'İçməli su', 'Soyuducunun təmiri', 'Taksi', 'İnternet', 'Ofis icarəsi'];
    // Creates the expense without posting it. `ago` is zero or negative for past days, and `more`
    // is spread last so that it can replace any default, such as the empty `lines`.
    const write = (n: number, ago: number, net: number, method: string, more: object = {}) => {
      // Only cash and bank expenses name a place that pays. 'ap' leaves a debt to a supplier and
      // 'accountable' names an employee, so both get null.
      const from = { cash: place('petty'), bank: place('bank') }[method] ?? null;
      return book.create(
        {
          doc_date: day(ago),
          category_id: categories[n % categories.length].id,
          payment_method: method,
          supplier_id: method === 'ap' ? small(n).id : null,
          cash_location_id: from,
          vat_rate: n % 2 ? '18' : '0',
          employee_id: method === 'accountable' ? tables.employees[n % 12].id : null,
          net_amount: dec(net),
          invoice_no: method === 'ap' ? `F-${310 + n}` : null,
          due_date: method === 'ap' ? day(ago + 14) : null,
          memo: memos[n % memos.length],
          contract_id: null,
          account_id: null,
          tender: null,
          eqaime_serial: null,
          campaign_id: null,
          crm_ad_id: null,
          lines: [],
          ...more,
        },
        { id: uuid(`expense ${n}`), created_at: past(ago, '11:30') },
      );
    };
    // Counts down so that the oldest expense is written first, one a day from 39 days ago to 6.
    // Net amounts lie between 8 and 52.50: for 39, 1443 % 90 is 3, and 8 + 3 / 2 gives 9.50.
    for (let n = 39; n > 5; n--) {
      const method = ['cash', 'bank', 'cash', 'accountable'][n % 4];
      book.post(write(n, -n, 8 + ((n * 37) % 90) / 2, method), by);
    }
    const centres = tables.costCenters;
    const line = (i: number, amount: string) => ({
      cost_center_id: centres[i].id,
      project_id: null,
      amount,
      description: centres[i].label,
      campaign_id: null,
      crm_ad_id: null,
    });
    // The two shares must add up to the 300 net of the expense they are passed to.
    const lines = [line(0, '180.00'), line(1, '120.00')];
    book.post(write(5, -4, 300, 'ap', { memo: 'Bahar reklamı', campaign_id: uuid('campaign 0'), lines }), by);
    book.cancel(book.post(write(4, 0, 42, 'cash'), by), 'Çek başqa aya aiddir', by);
    const wrong = book.post(write(3, 0, 19, 'cash'), by);
    book.cancel(wrong, 'Məbləğ səhvdir', by);
    // The link to the replacement is set by hand, after the wrong expense is cancelled and the
    // right one has an id.
    wrong.replaced_by_id = book.post(write(2, 0, 16, 'cash'), by).id;
    // These last two are created but not posted.
    write(1, -1, 75.5, 'ap');
    write(0, 0, 12.5, 'cash');
  }

  function tellInvoices() {
    const book = openSupplierInvoices(company);
    // Invoice `n` belongs to small supplier 20 + `n`, which the payment below relies on. Like the
    // expenses, it is only created here, not posted.
    const write = (n: number, ago: number, lines: [what: string, qty: string, price: string][], more: object = {}) =>
      book.create(
        {
          supplier_id: small(20 + n).id,
          contract_id: null,
          po_id: null,
          account_id: null,
          eqaime_serial: null,
          category_id: tables.expenseCategories[n % 4].id,
          invoice_no: `İF-${704 + n}`,
          memo: null,
          invoice_date: day(ago),
          due_date: day(ago + 20),
          lines: lines.map(([description, qty, unit_price]) => ({
            description,
            qty,
            unit_price,
            vat_rate: '18',
            po_line_id: null,
            product_id: null,
            account_id: null,
            campaign_id: null,
            crm_ad_id: null,
            cost_center_id: null,
          })),
          ...more,
        },
        { id: uuid(`supplier invoice ${n}`), created_at: past(ago, '15:10') },
      );
    const posted = book.post(write(3, -16, [['Anbarın mühafizəsi', '1', '480.00']]));
    // Posting gives the invoice its `payable_id`, so the debt can be looked up only afterwards.
    const debt = find(tables.payables, posted.payable_id);
    // Has to be the supplier of invoice 3, 20 + 3. The 200 paid is less than the 480 net, so part
    // of the debt stays open.
    const supplier = small(23);
    const fields = { id: uuid('payment of an invoice'), method: 'transfer', account: 'transfer', status: 'paid' };
    const how = { is_advance: false, cash_location_id: books.money.bank(), created_at: at(-9, '12:00') };
    const payment = books.suppliers.receive(supplier, 200, { ...fields, ...how });
    books.suppliers.pay(payment, [{ debt_id: debt.id, amount: 200 }]);
    book.reverse(book.post(write(2, -9, [['Soyuducuya baxış', '2', '65.00']])), 'Xidmət göstərilməyib');
    // Never posted, so the status is set directly instead of going through `reverse`.
    write(1, -5, [['Reklam lövhəsi', '1', '150.00']]).status = 'cancelled';
    write(0, 0, [
      ['Etiket kağızı', '1000', '1.255'],
      ['Çatdırılma', '1', '20.00'],
    ]);

    // An order whose goods are invoiced apart: some goods, a service that is done, and one that nobody has confirmed.
    const [goods, ...services] = tables.products.slice(-3).map(({ id: product_id }) => product_id);
    // Takes the last three products: the first is the goods line, the other two become services
    // costing 118 and 236.
    const order = newPurchaseOrder(tables, {
      supplier_id: small(24).id,
      location_id: locations[0].id,
      lines: [
        { product_id: goods, qty: 40, unit_cost: 2.36 },
        ...services.map((product_id, i) => ({ product_id, qty: 1, unit_cost: 118 * (i + 1), is_service: true })),
      ],
    });
    const what = { id: uuid('order to invoice'), doc_no: 'AS-1090', created_at: at(-6, '10:20'), invoiced_apart: true };
    // Overwrites what `newPurchaseOrder` filled in, so it has to come after that call.
    Object.assign(order, { ...what, status: 'received', received_at: at(-3, '11:00'), settled: false });
    order.lines.forEach((line: Row, i: number) => {
      if (i < 2) Object.assign(line, { received_qty: line.qty, remaining_qty: '0.000' });
      if (i > 0) line.product_name = ['Rəflərin quraşdırılması', 'Satıcıların təlimi'][i - 1];
    });
    // Relies on `newPurchaseOrder` having put the order at the head of the list. If it stood
    // elsewhere, this would remove a different order and the push would list this one twice.
    tables.purchaseOrders.splice(0, 1); // it is not the newest one
    tables.purchaseOrders.push(order);
  }

  hireSuppliers();
  tellExpenses();
  tellInvoices();
}
