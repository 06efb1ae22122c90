import { left } from '../books/ledger';
import type { Company } from '../company';
import { stockList } from '../inventory/stock';
import { day, dayOf, dec, need, sum } from '../kit';

/** The figures with which the office begins its day. */
export function officeHome({ app, tables, books }: Company) {
  const { money } = books;
  app.get('/dashboard/summary', (c) => {
    need(c);
    const cards = tables.sales
      .filter((sale) => dayOf(sale.server_ts) === day())
      .flatMap((sale) => (sale.tenders ?? []).filter((tender: { type: string }) => tender.type === 'card'));
    const cash = money.places().filter((place) => money.accountOf(place) === 'cash');
    return c.json({
      cash_on_hand: dec(sum(cash, (place) => money.balance(place))),
      card_sales_today: dec(sum(cards, (tender) => tender.amount)),
      open_receivables: dec(sum(tables.receivables, left)),
      open_payables: dec(sum(tables.payables, left)),
      low_stock_count: stockList(tables).filter((row) => row.stock_status === 'low_stock').length,
    });
  });
}
