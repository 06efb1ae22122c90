import type { Company } from '../company';
import { dayOf, type Row, round2 } from '../kit';
import type { Post } from '../tax/entries';

const MEMOS: Record<string, string | undefined> = {
  writeoff: 'Malların silinməsi',
  writeoff_cancel: 'Silinmənin ləğvi',
  stock_count: 'Sayım fərqi',
  adjustment: 'Qalığın düzəlişi',
};

/** The entries of goods that nobody has bought or sold: written off, or found more or less than the books have. */
export function goodsEntries({ tables }: Company, post: Post): Row[] {
  const costs = new Map(tables.products.map((one) => [one.id, Number(one.cost_price ?? 0)]));
  return tables.stockMoves.flatMap(({ id, ts, reason, delta, product_id, unit_price, ref_doc_no }) => {
    const memo = MEMOS[reason];
    const value = round2(delta * Number(unit_price ?? costs.get(product_id) ?? 0));
    if (!memo || value === 0) return [];
    return post({ id, memo, date: dayOf(ts), created_at: ts, ref: 'stock_writeoff', doc_no: ref_doc_no }, [
      ['205', value],
      ['731.2', -value],
    ]);
  });
}
