import type { Company } from '../company';
import { day, dayOf, dec, need, notFound, type Row, sum } from '../kit';
import { postings } from './postings';

/** The book of a money place: all that was posted on its account, which other places may share. */
export function cashBook(company: Company) {
  const { app, tables } = company;
  const ledger = postings(company);

  app.get('/finance/cash-book', (c) => {
    need(c, 'accounting.view', 'cash.read');
    const { cash_location_id: id, date_from = day(-30), date_to = day() } = c.req.query();
    if (!tables.moneyNodes.some((node) => node.id === id)) notFound();
    const places = new Set<string | null>(ledger.sharing(id));
    const lines = tables.moneyMoves
      .filter((move) => places.has(move.from) !== places.has(move.to))
      .map((move): Row => {
        const into = places.has(move.to);
        const [receipt, payment] = into ? [move.amount, '0.00'] : ['0.00', move.amount];
        return {
          id: move.id,
          entry_id: move.id,
          doc_no: move.doc_no,
          memo: ledger.nameOf(move),
          description: move.title,
          corr_accounts: [ledger.against(move, into ? move.to : move.from)],
          receipt,
          payment,
          date: dayOf(move.created_at),
          at: move.created_at,
        };
      })
      .filter((line) => line.date <= date_to)
      .sort((a, b) => (a.at < b.at ? -1 : a.at > b.at ? 1 : 0));

    /** The four sums of some lines that follow an opening balance. */
    const sums = (opening: number, rows: readonly Row[]) => {
      const [receipts, payments] = ['receipt', 'payment'].map((side) => sum(rows, (line) => line[side]));
      const closing = opening + receipts - payments;
      return { opening: dec(opening), receipts: dec(receipts), payments: dec(payments), closing: dec(closing) };
    };
    const opening = Number(
      sums(
        0,
        lines.filter((line) => line.date < date_from),
      ).closing,
    );
    const period = lines.filter((line) => line.date >= date_from);
    let before = opening;
    const days = [...new Set(period.map((line) => line.date))].map((date) => {
      const own = period.filter((line) => line.date === date);
      const figures = sums(before, own);
      before = Number(figures.closing);
      return { day: date, ...figures, lines: own.map(({ id: _, date: __, at: ___, ...line }) => line) };
    });
    const { code: account_code, name: account_name } = ledger.accountOf(id);
    return c.json({ account_code, account_name, date_from, ...sums(opening, period), days });
  });
}
