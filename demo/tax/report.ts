import { type Ctx, need } from '../kit';
import { pdf } from '../pdf';
import { sheet } from '../sheet';

export const VIEW = 'finance.tax_reports.view';
export const EDIT = 'finance.tax_reports.edit';

export const sees = (c: Ctx, ...also: string[]) => need(c, VIEW, EDIT, ...also);

/** A report as it is, or as a workbook or on paper when the query asks for that: `table` gives its lines. */
export function report(c: Ctx, data: object, title: string, table: () => (readonly unknown[])[]) {
  const format = c.req.query('format');
  if (format === 'xlsx') return sheet(c, table());
  if (format !== 'pdf') return c.json(data);
  return pdf(c, [title, '', ...table().map((row) => row.map((value) => String(value ?? '')).join('  '))]);
}
