import type { Company } from '../company';
import { day, dec, nextNo, now, past, type Row, round2, sum, uuid } from '../kit';
import { PEOPLE } from '../people';
import { closing, cover, monthsAfter, schedule } from './instalments';

const tariff = (term_months: number, pct: number, from = -200, category_id: string | null = null) => ({
  category_id,
  term_months,
  pct: dec(pct),
  valid_from: day(from),
});

const partner = (
  key: string,
  name: string,
  kind: string,
  pay_days: number,
  account: string,
  tariffs: object[],
): Row => ({
  id: uuid(`credit partner ${key}`),
  name,
  kind,
  pay_days,
  cash_location_id: uuid(`money ${account}`),
  active: key !== 'old',
  tariffs,
});

const inForce = (row: Row) => row.tariffs.filter((one: Row) => one.valid_from <= day());
export const termsOf = (row: Row): number[] =>
  [...new Set<number>(inForce(row).map((one: Row) => one.term_months))].sort((a, b) => a - b);
export const sumOf = (sale: Row, ...types: string[]) =>
  sum(
    sale.tenders.filter((one: Row) => types.includes(one.type)),
    (one: Row) => one.amount,
  );
export const tenderOf = (sale: Row, type: string): Row | undefined =>
  sale.tenders?.find((one: Row) => one.type === type);

/** What the company sells on credit, who owes it what, and what has been paid. */
export function makeCreditBook(tables: Company['tables']) {
  const { categories, customers, locations, moneyNodes, products } = tables;
  const builders = categories.find((one) => one.name === 'Tikinti')?.id ?? null;
  tables.creditPartners = [
    partner('first', 'Nar Çiçəyi BOKT', 'bokt', 3, 'bank', [
      ...[tariff(3, 4.5), tariff(6, 7), tariff(12, 11.5), tariff(18, 16)],
      ...[tariff(12, 9.9, -90, builders), tariff(12, 12.5, 14)],
    ]),
    partner('second', 'Göy Qurşağı Bank', 'bank', 5, 'cards', [tariff(12, 10)]),
    partner('third', 'Sübh Bank', 'bank', 10, 'bank', []),
    partner('old', 'Dayaq Kredit BOKT', 'bokt', 7, 'bank', [tariff(6, 8, -500)]),
  ];
  tables.creditSettings = [
    { id: 'credit', default_months: 6, default_rate_pct: '2.50', max_months: 24, sms_reminder: true },
  ];
  tables.partnerCredits = [];
  tables.internalCredits = [];
  tables.creditSettlements = [];
  const { creditPartners, partnerCredits, internalCredits, creditSettlements } = tables;
  const productOf = new Map(products.map((one) => [one.id, one]));
  const nameOf = (rows: Row[], id: unknown): string | null => rows.find((one) => one.id === id)?.name ?? null;
  const costOf = (lines: Row[]) =>
    round2(sum(lines, (l) => Number(productOf.get(l.product_id)?.cost_price ?? 0) * l.qty));

  /** The commission of a partner on these goods, in percent; nothing where it has no tariff for the term. */
  function commissionPct(from: Row, term: number, lines: Row[]): number | null {
    const above = (id: string | null): (string | null)[] =>
      id ? [id, ...above(categories.find((one) => one.id === id)?.parent_id ?? null)] : [null];
    const fitting = inForce(from)
      .filter((one: Row) => one.term_months === term)
      .sort((a: Row, b: Row) => b.valid_from.localeCompare(a.valid_from));
    const pcts = lines.map((line) =>
      above(productOf.get(line.product_id)?.category_id ?? null)
        .map((id) => fitting.find((one: Row) => one.category_id === id)?.pct)
        .find(Boolean),
    );
    if (pcts.length === 0 || pcts.includes(undefined)) return null;
    return round2(sum(lines, (line) => pcts[lines.indexOf(line)] * line.line_total) / sum(lines, (l) => l.line_total));
  }

  // ---------------------------------------------------------------- sales

  const seller = PEOPLE.find((one) => one.key === 'cashier') as (typeof PEOPLE)[number];
  const forHome = products.filter((one) => /laminat|boya|lakı|Çaydan/i.test(one.name_az));
  const goods = forHome.length > 8 ? forHome : products;
  let made = 0;
  /** A sale for about so much; `split` gives its tenders for a total. */
  function sold(ago: number, about: number, split: (total: number) => object[], more: object = {}): Row {
    const i = made++;
    const lines = [goods[(i * 5) % goods.length], goods[(i * 5 + 2) % goods.length]].map((one, n) => {
      const qty = Math.ceil(about / 2 / Number(one.sale_price));
      return {
        id: uuid(`credit sale ${i}.${n}`),
        product_id: one.id,
        product_name: one.name_az,
        qty,
        unit_price: Number(one.sale_price),
        line_discount: 0,
        line_total: round2(one.sale_price * qty),
        is_gift: false,
      };
    });
    const grand_total = round2(sum(lines, (line) => line.line_total));
    const customer = customers[(i * 7) % customers.length];
    const at = past(-ago, `1${i % 8}:2${i % 6}`);
    return {
      id: uuid(`credit sale ${i}`),
      doc_no: i === 4 ? null : `ST-${940 - i}`,
      status: 'completed',
      server_ts: at,
      client_ts: at,
      location_id: locations[1 + (i % 2)].id,
      cashier_id: seller.id,
      cashier_name: seller.name,
      customer_id: customer.id,
      customer_name: customer.name,
      subtotal: grand_total,
      discount_total: 0,
      grand_total,
      shift_id: null,
      lines,
      tenders: split(grand_total),
      ...more,
    };
  }
  /** The cash tender for a share of the total, in whole manats. */
  const paidNow = (total: number, share: number) => ({ type: 'cash', amount: Math.floor(total * share) });
  const inPart = (total: number, share: number, rest: object) => {
    const now = paidNow(total, share);
    return [...(now.amount > 0 ? [now] : []), { amount: round2(total - now.amount), ...rest }];
  };
  const byPartner = (n: number, term_months: number, share: number) => (total: number) =>
    inPart(total, share, {
      type: 'partner_credit',
      partner_id: tables.creditPartners[n].id,
      term_months,
      contract_no: term_months > 3 ? `KM-${7710 + made}` : undefined,
    });
  const inHouse = (months: number, rate_pct: number, share: number, first_due?: string) => (total: number) =>
    inPart(total, share, { type: 'internal_credit', months, rate_pct, first_due });
  const own = [
    sold(0, 1250, byPartner(0, 12, 0.1)),
    sold(0, 480, byPartner(0, 12, 0)),
    sold(0, 900, byPartner(1, 12, 0.2)),
    sold(0, 740, inHouse(6, 2.5, 0.15)),
    ...[2, 9, 16, 31].map((ago) => sold(ago, 400 + ago * 10, byPartner(0, 6, 0))),
    sold(1, 1100, byPartner(1, 12, 0.1)),
    sold(40, 350, byPartner(0, 12, 0), { status: 'returned' }),
    sold(20, 560, inHouse(4, 2, 0.1, day(11))),
    sold(50, 420, inHouse(3, 0, 0.2, day(-20)), { status: 'returned' }),
  ];
  const late = sold(75, 1300, inHouse(6, 2, 0.2, day(-44)));
  const steady = sold(100, 860, inHouse(12, 1.5, 0, day(-70)));
  const early = sold(140, 990, inHouse(10, 2.5, 0.1, day(-110)));
  tables.sales.push(...own, late, steady, early);

  const booked = new Set<string>();
  /**
   * Writes up what each new sale on credit brings, a partner's debt or a contract, and ends what has come back whole. For the
   * examples among these the partner had paid before.
   */
  function book(isExample = false) {
    const back = new Set(tables.sales.filter((sale) => sale.status === 'returned').map((sale) => sale.id));
    for (const contract of internalCredits) if (back.has(contract.sale_id)) contract.ended = 'returned';
    for (const row of partnerCredits.filter((one) => !one.returned && back.has(one.sale_id))) {
      // What the partner has paid for it, it gets back; otherwise it owes nothing.
      Object.assign(row, { returned: true, expected: -row.expected, settled: !row.settled });
    }
    for (const sale of tables.sales) {
      if (booked.has(sale.id)) continue;
      booked.add(sale.id);
      const cost = costOf(sale.lines);
      const common = { sale_id: sale.id, sale_doc_no: sale.doc_no, sale_date: String(sale.server_ts).slice(0, 10) };
      const financed = tenderOf(sale, 'partner_credit');
      if (financed) {
        const giver = creditPartners.find((one) => one.id === financed.partner_id) ?? creditPartners[0];
        const { term_months = 12 } = financed;
        const amount = Number(financed.amount);
        const pct = commissionPct(giver, term_months, sale.lines) ?? 0;
        const commission = round2((amount * pct) / 100);
        const returned = sale.status === 'returned';
        partnerCredits.push({
          ...common,
          id: uuid(`partner credit ${sale.id}`),
          partner_id: giver.id,
          partner_name: giver.name,
          term_months,
          contract_no: financed.contract_no ?? null,
          sale_total: dec(Number(sale.grand_total)),
          cash_part: dec(sumOf(sale, 'cash', 'card')),
          credit_amount: dec(amount),
          commission_pct: pct,
          commission_amount: dec(commission),
          net_amount: dec(amount - commission),
          cost_amount: dec(cost),
          profit: dec(sale.grand_total - commission - cost),
          expected: (returned ? -1 : 1) * round2(amount - commission),
          returned,
          settled: returned && !isExample,
        });
      }
      const lent = tenderOf(sale, 'internal_credit');
      if (!lent) continue;
      const { months = 6, rate_pct = 2.5 } = lent;
      const lines = schedule(Number(lent.amount), months, rate_pct, lent.first_due ?? monthsAfter(common.sale_date, 1));
      const customer = customers.find((one) => one.id === sale.customer_id);
      internalCredits.push({
        ...common,
        id: uuid(`internal credit ${sale.id}`),
        doc_no: nextNo(internalCredits, 'DK'),
        ended: sale.status === 'returned' ? 'returned' : null,
        customer_id: sale.customer_id,
        customer_name: customer?.name ?? null,
        customer_phone: customer?.phone ?? null,
        sale_total: dec(Number(sale.grand_total)),
        products: sale.lines.map((line: Row) => productOf.get(line.product_id)?.name_az ?? '—'),
        location_id: sale.location_id,
        down_payment: dec(sumOf(sale, 'cash', 'card')),
        principal: dec(Number(lent.amount)),
        months,
        rate_pct: dec(rate_pct),
        monthly_payment: dec(lines[0].payment),
        interest_total: dec(sum(lines, (line) => line.interest)),
        profit: dec(sale.grand_total - cost + sum(lines, (line) => line.interest)),
        lines,
        payments: [],
      });
    }
  }

  type Taken = { by?: string | null; created_at?: string };
  function pay(contract: Row, amount: number, note: string | null, taken: Taken = {}, kind = 'payment') {
    contract.payments.unshift({
      id: crypto.randomUUID(),
      doc_no: `DO-${1001 + sum(internalCredits, (one) => one.payments.length)}`,
      kind,
      amount: dec(amount),
      ...cover(contract.lines, amount),
      created_at: taken.created_at ?? now(),
      user_name: taken.by ?? seller.name,
      note,
    });
  }
  function close(contract: Row, note: string | null, taken?: Taken) {
    const { amount, spared } = closing(contract.lines);
    for (const line of spared) line.waived = line.interest;
    pay(contract, amount, note, taken, 'close');
    contract.ended = 'closed';
  }
  function settle(giver: Row, rows: Row[], received: number, fields: Record<string, any>): Row {
    const expected = round2(sum(rows, (row) => row.expected));
    const doc_no = nextNo(creditSettlements, 'TH');
    const settlement: Row = {
      id: uuid(`credit settlement ${doc_no}`),
      doc_no,
      partner_name: giver.name,
      cash_location_name: nameOf(moneyNodes, fields.cash_location_id),
      paid_on: fields.paid_on,
      expected_amount: dec(expected),
      received_amount: dec(received),
      difference: dec(expected - received),
      note: fields.note ?? null,
      lines: rows.map((row) => ({
        sale_credit_id: row.id,
        sale_id: row.sale_id,
        doc_no: row.sale_doc_no,
        contract_no: row.contract_no,
        amount: dec(row.expected),
      })),
    };
    for (const row of rows) row.settled = true;
    creditSettlements.unshift(settlement);
    return settlement;
  }

  // What has happened since those sales.
  book(true);
  const contractOf = (sale: Row) => internalCredits.find((one) => one.sale_id === sale.id) as Row;
  const [behind, current, done] = [late, steady, early].map(contractOf);
  pay(behind, behind.lines[0].payment + 20, null, { created_at: past(-40, '16:05') }); // the second one in part
  pay(current, current.lines[0].payment * 3, 'Üç aylıq birdən', { created_at: past(-12, '11:40') });
  pay(done, done.lines[0].payment * 2, null, { created_at: past(-60, '12:10') });
  close(done, 'Müştəri vaxtından əvvəl bağladı', { created_at: past(-30, '17:30') });
  const oldest = partnerCredits.filter(
    (row) => row.partner_id === creditPartners[0].id && !row.returned && row.sale_date < day(-10),
  );
  const [month, weeks] = [oldest.slice(-1), oldest.slice(0, -1)];
  const account = { cash_location_id: creditPartners[0].cash_location_id };
  settle(creditPartners[0], month, month[0].expected, { ...account, paid_on: day(-27) });
  const fee = { ...account, paid_on: day(-12), note: 'Bank köçürmə haqqı tutub' };
  settle(creditPartners[0], weeks, round2(sum(weeks, (row) => row.expected) - 2.5), fee);
  return { book, close, commissionPct, costOf, nameOf, pay, seller, settle };
}
