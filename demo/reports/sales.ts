import type { Company } from '../company';
import { type Ctx, day, dec, groups, need, type Row, round2, sum } from '../kit';
import { sheet } from '../sheet';
import { costOf, type Paper } from '../tax/trade';
import {
  askedDays,
  back,
  between,
  type Days,
  figuresOf,
  linesOf,
  restOfResult,
  type SoldLine,
  sold,
  tradeIn,
} from './trade';

const BAKU = 4 * 3_600_000;
const hourOf = (paper: Paper) => new Date(Date.parse(paper.created_at) + BAKU).getUTCHours();
const biggest = <R extends object>(rows: R[], of: (row: R) => unknown) =>
  rows.sort((a, b) => Number(of(b)) - Number(of(a)));
export const eachDay = ({ date_from, date_to }: Days): string[] => {
  const days: string[] = [];
  for (let at = date_from; at <= date_to && days.length < 800; )
    days.push(at), (at = new Date(Date.parse(at) + 86_400_000).toISOString().slice(0, 10));
  return days;
};

/** What was sold, what was earned with it, and how it looks from a few angles. */
export function salesReports(company: Company) {
  const { app, tables, people } = company;
  const { products, categories } = tables;
  const personOf = (id: string | null) => people.find((one) => one.id === id);
  const productOf = (id: string): Row | undefined => products.find((one) => one.id === id);
  const turnover = (papers: readonly Paper[]) => dec(sum(papers, (paper) => paper.gross));

  // ---------------------------------------------------------------- the tills

  function summary(days: Days) {
    const papers = sold(tradeIn(company, days));
    const lines = linesOf(papers);
    const tenders = papers.flatMap((paper) => paper.doc.tenders as Row[]);
    const onCredit = papers.filter((paper) => (paper.doc.tenders as Row[]).some((one) => one.type === 'credit'));
    const counted = (papers: readonly Paper[]) => ({ turnover: turnover(papers), sales_count: papers.length });
    const sales = (lines: readonly SoldLine[]) => ({
      qty: dec(
        sum(lines, (line) => line.qty),
        3,
      ),
      revenue: dec(sum(lines, (line) => line.gross)),
    });
    const by = new Map(groups(papers, (paper) => paper.date));
    return {
      daily_series: eachDay(days).map((date) => ({ date, ...counted(by.get(date) ?? []) })),
      totals: { ...counted(papers), discounts_total: dec(sum(papers, (paper) => paper.doc.discount_total ?? 0)) },
      by_method: biggest(
        groups(tenders, (one) => one.type).map(([method, own]) => ({
          method,
          sales_count: own.length,
          amount: dec(sum(own, (one) => one.amount)),
        })),
        (row) => row.amount,
      ),
      by_cashier: biggest(
        groups(papers, (paper) => paper.doc.cashier_id ?? '').map(([cashier_id, own]) => ({
          cashier_id,
          phone: personOf(cashier_id)?.phone ?? null,
          role: personOf(cashier_id)?.role ?? 'portal',
          ...counted(own),
        })),
        (row) => row.turnover,
      ),
      by_product: biggest(
        groups(lines, (line) => line.product_id).map(([product_id, own]) => ({
          product_id,
          name_az: own[0].product,
          ...sales(own),
        })),
        (row) => row.revenue,
      ).slice(0, 20),
      by_category: biggest(
        groups(lines, (line) => productOf(line.product_id)?.category_id ?? '').map(([id, own]) => ({
          category_id: id || null,
          name: categories.find((one) => one.id === id)?.name ?? '—',
          ...sales(own),
        })),
        (row) => row.revenue,
      ).slice(0, 12),
      credit: onCredit.length > 0 ? { amount: turnover(onCredit), sales_count: onCredit.length } : null,
    };
  }
  app.get('/reports/pos-summary', (c) => {
    need(c);
    const { date_from = day(-6), date_to = day() } = c.req.query();
    return c.json(summary(between(date_from, date_to)));
  });
  app.get('/reports/pos-summary.xlsx', (c) => {
    need(c, 'reports.view');
    const { daily_series, by_product } = summary(askedDays(c));
    return sheet(c, [
      ['Tarix', 'Satış', 'Say'],
      ...daily_series.map((row) => [row.date, row.turnover, row.sales_count]),
      [],
      ['Məhsul', 'Miqdar', 'Gəlir'],
      ...by_product.map((row) => [row.name_az, row.qty, row.revenue]),
    ]);
  });

  // ---------------------------------------------------------------- profit and loss

  const asked = (c: Ctx) => {
    need(c, 'reports.view');
    const days = askedDays(c);
    const { product_id, include_vat } = c.req.query();
    const lines = linesOf(tradeIn(company, days)).filter((line) => !product_id || line.product_id === product_id);
    return { days, product_id, lines, withVat: include_vat !== 'false' };
  };
  /** Salaries and rent are not split among products. */
  const restOf = (days: Days, product_id?: string) =>
    product_id
      ? { salaries: [], income: [], expenses: [], salary: 0, cash_in: 0, cash_out: 0 }
      : restOfResult(company, days);
  app.get('/reports/daily-pnl', (c) => {
    const { days, product_id, lines, withVat } = asked(c);
    const { gross, returns, vat, net, cogs, profit } = figuresOf(lines, withVat);
    const { salary, cash_in, cash_out } = restOf(days, product_id);
    return c.json({
      gross_sales: dec(gross),
      returns_total: dec(returns),
      vat_total: dec(vat),
      net_revenue: dec(net),
      cogs: dec(cogs),
      gross_profit: dec(profit),
      salary_payments: dec(salary),
      cash_in: dec(cash_in),
      cash_out: dec(cash_out),
      net_profit: dec(profit - salary + cash_in - cash_out),
      sales_count: new Set(lines.filter(({ paper }) => paper.kind === 'sale').map(({ paper }) => paper.id)).size,
    });
  });
  app.get('/reports/daily-pnl/drill', (c) => {
    const { days, product_id, lines } = asked(c);
    const ofPapers = (papers: readonly Paper[], amount: (line: SoldLine) => number) =>
      papers.map((paper) => ({
        label: paper.doc_no ?? '—',
        date: paper.created_at,
        detail: paper.party?.name ?? 'Kassa',
        amount: dec(
          sum(
            lines.filter((line) => line.paper === paper),
            amount,
          ),
        ),
      }));
    const papers = [...new Set(lines.map((line) => line.paper))].sort((a, b) =>
      b.created_at.localeCompare(a.created_at),
    );
    const rest = restOf(days, product_id);
    const ofLedger = (some: typeof rest.income, sign = 1) =>
      some.map(({ label, date, detail, cost }) => ({ label, date, detail, amount: dec(sign * cost) }));
    const lists: Record<string, () => object[]> = {
      sales: () => ofPapers(sold(papers), (line) => line.gross),
      returns: () => ofPapers(back(papers), (line) => -line.gross),
      cogs: () => ofPapers(papers, (line) => line.cost),
      salaries: () => ofLedger(rest.salaries),
      cash_in: () => ofLedger(rest.income, -1),
      cash_out: () => ofLedger(rest.expenses),
    };
    return c.json(lists[c.req.query('metric') ?? '']?.() ?? []);
  });

  // ---------------------------------------------------------------- from one angle each

  const papersAsked = (c: Ctx) => (need(c, 'reports.view'), tradeIn(company, askedDays(c)));
  app.get('/reports/peak-hours', (c) => {
    const papers = sold(papersAsked(c));
    const by_hour = groups(papers, (paper) => String(hourOf(paper)))
      .map(([hour, own]) => ({ hour: Number(hour), count: own.length, revenue: turnover(own) }))
      .sort((a, b) => a.hour - b.hour);
    const peak_hour = biggest([...by_hour], (row) => row.revenue)[0]?.hour ?? null;
    return c.json({ peak_hour, total_revenue: turnover(papers), total_count: papers.length, by_hour });
  });
  app.get('/reports/discounts', (c) => {
    const papers = sold(papersAsked(c));
    const discount = (some: readonly Paper[]) => sum(some, (paper) => paper.doc.discount_total ?? 0);
    const by_cashier = groups(papers, (paper) => paper.doc.cashier_id ?? '').map(([cashier_id, own]) => ({
      cashier_id,
      cashier_name: personOf(cashier_id)?.name ?? '—',
      discount_amount: dec(discount(own)),
      sales_count: own.length,
      total_sales: turnover(own),
      discount_pct_of_sales: round2((discount(own) / (Number(turnover(own)) || 1)) * 100),
    }));
    return c.json({
      totals: {
        total_discount: dec(discount(papers)),
        discount_count: papers.filter((paper) => Number(paper.doc.discount_total) > 0).length,
        total_sales: turnover(papers),
      },
      by_cashier: biggest(
        by_cashier.filter((row) => Number(row.discount_amount) > 0),
        (row) => row.discount_amount,
      ),
    });
  });
  app.get('/reports/returns-by-product', (c) => {
    const papers = back(papersAsked(c));
    const figures = (lines: readonly SoldLine[]) => ({
      return_count: new Set(lines.map((line) => line.paper.id)).size,
      return_qty: dec(-sum(lines, (line) => line.qty), 3),
      return_amount: dec(-sum(lines, (line) => line.gross)),
    });
    const rows = groups(linesOf(papers), (line) => line.product_id).map(([product_id, own]) => ({
      product_id,
      name_az: own[0].product,
      barcode: productOf(product_id)?.barcode ?? null,
      ...figures(own),
    }));
    return c.json({ totals: figures(linesOf(papers)), rows: biggest(rows, (row) => row.return_amount) });
  });
  app.get('/reports/below-cost', (c) => {
    const rows = sold(papersAsked(c)).flatMap((paper) =>
      (paper.doc.lines as Row[]).flatMap((line) => {
        const [price, cost] = [round2(line.line_total / line.qty), round2(costOf(line, productOf(line.product_id)))];
        if (line.is_gift || price >= cost) return [];
        return [
          {
            sale_id: paper.id,
            product_id: line.product_id,
            name_az: line.product_name,
            sale_date: paper.created_at,
            cashier_name: personOf(paper.doc.cashier_id)?.name ?? null,
            qty: String(line.qty),
            sale_price: dec(price),
            cost_price: dec(cost),
            loss_per_unit: dec(cost - price),
            total_loss: dec((cost - price) * line.qty),
          },
        ];
      }),
    );
    return c.json({
      totals: { loss_count: rows.length, total_loss: dec(sum(rows, (row) => row.total_loss)) },
      rows: biggest(rows, (row) => row.total_loss),
    });
  });
  app.get('/reports/basket-analysis', (c) => {
    const place = c.req.query('location_id');
    const papers = sold(papersAsked(c)).filter((paper) => !place || paper.location_id === place);
    const average = (some: readonly Paper[]) => dec(Number(turnover(some)) / (some.length || 1));
    const by_hour = groups(papers, (paper) => String(hourOf(paper)))
      .map(([hour, own]) => ({ hour: Number(hour), sales_count: own.length, avg_basket_value: average(own) }))
      .sort((a, b) => a.hour - b.hour);
    const items = sum(linesOf(papers), (line) => line.qty);
    return c.json({
      totals: {
        avg_basket_value: average(papers),
        avg_items_per_basket: round2(items / (papers.length || 1)),
        total_sales_count: papers.length,
      },
      by_hour,
    });
  });
}
