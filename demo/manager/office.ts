import { left } from '../books/ledger';
import type { Company } from '../company';
import { day, dayOf, dec, need, sum } from '../kit';

/** The figures with which the office begins its day. */
export function officeHome({ app, tables, books }: Company) {
  app.get('/dashboard/summary', (c) => {
    need(c);
    const cards = tables.sales
      .filter((sale) => dayOf(sale.server_ts) === day())
      .flatMap((sale) => (sale.tenders ?? []).filter((tender: { type: string }) => tender.type === 'card'));
    return c.json({
      cash_on_hand: dec(
        sum(
          tables.moneyNodes.filter((node) => node.kind !== 'bank' && node.active),
          (node) => books.money.balance(node.id),
        ),
      ),
      card_sales_today: dec(sum(cards, (tender) => tender.amount)),
      open_receivables: dec(sum(tables.receivables, left)),
      open_payables: dec(sum(tables.payables, left)),
      low_stock_count: tables.stock.filter((row) => row.qty_on_hand > 0 && row.qty_on_hand < 5).length,
    });
  });
}
