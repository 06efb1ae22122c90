import { api, put } from '@/core/api';
import { pathId } from '@/core/paths';

// How figures of the ledger become figures of the taxes.

/** A line of a declaration. */
export type DeclarationLine = {
  id: string;
  tax_code: string;
  line_code: string;
  label: string;
  sort_order: number;
  active: boolean;
  /** The figure that it shows; the server's own. */
  source_key: string;
};
const LINES = '/tax/settings/declaration-lines';
export const fetchDeclLines = () => api<DeclarationLine[]>(LINES);
type LineBody = Pick<DeclarationLine, 'label' | 'line_code' | 'sort_order' | 'active'>;
/** Sent again it says the same. */
export const saveDeclLine = (id: string, body: LineBody) => put<void>(`${LINES}/${pathId(id)}`, body);

/** Where an account stands in the profit tax and in the statements. Null leaves it to the server. */
export type AccountTaxMapping = {
  id: string;
  code: string;
  name: string;
  /** Only an "expense" is in a group of the profit tax. */
  type: string;
  /** It only heads others. */
  is_header: boolean;
  /** A code of `profit_tax_statuses`. */
  profit_tax_status: string | null;
  effective_profit_tax_status: string | null;
  /** A code of `fs_lines`. */
  fs_line: string | null;
  effective_fs_line: string | null;
};
export const fetchTaxMapping = (signal?: AbortSignal) => api<AccountTaxMapping[]>('/tax/accounts/mapping', { signal });
/** Sent again it says the same. */
export const saveTaxMapping = (id: string, body: Pick<AccountTaxMapping, 'profit_tax_status' | 'fs_line'>) =>
  put<void>(`/tax/accounts/${pathId(id)}/mapping`, body);
