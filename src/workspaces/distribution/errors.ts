import { textOf } from '@/i18n/i18n';
import { detailOf, errorIn, errorText } from '@/ui/errors';
import { numberOf, type Typed } from '@/ui/numbers';
import { custErr } from '@/workspaces/customers/errors';

/** Why a call about goods in the customers' shops failed. */
export const distErr = errorIn('dist.errors');

type Short = { product_name?: string | null; on_shelf?: Typed; change?: Typed };

/** Why a call about an opening correction failed, with the products that stand in its way. */
export function dadErr(e: unknown): string {
  const codes = 'mobile.dist4.dad.errors';
  const { products } = detailOf(e);
  if (!Array.isArray(products) || products.length === 0) return custErr(e, codes);
  const lines = (products as Short[]).map(({ product_name, on_shelf, change }) =>
    textOf('mobile.dist4.dad.short_line', {
      name: product_name || '—',
      have: numberOf(on_shelf),
      change: numberOf(change),
    }),
  );
  return `${errorText(e, { keys: (code) => [`${codes}.${code}`] })}: ${lines.join('; ')}`;
}
