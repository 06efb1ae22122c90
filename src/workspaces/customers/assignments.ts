import { azLower } from '@/ui/azOrder';
import { fetchCustomers } from './customers';
import type { CustomerAssignment } from './records';

export type Candidate = { id: string; name: string | null; phone: string | null };

/** Whom an agent can be given: all customers, and of each no more than the choice shows. */
export const fetchCandidates = () =>
  fetchCustomers<Candidate>((rows) => rows.map(({ id, name = null, phone = null }) => ({ id, name, phone })));

/** Searches by the Azerbaijani letters as they are: "I" is the capital of "ı", not of "i". */
export function finder(rows: readonly CustomerAssignment[]) {
  let texts: string[] | undefined;
  return (query: string) => {
    const wanted = azLower(query.trim());
    if (!wanted) return rows;
    texts ??= rows.map((row) => azLower(`${row.customer_name ?? ''} ${row.customer_phone ?? ''}`));
    const all = texts;
    return rows.filter((_, i) => all[i].includes(wanted));
  };
}
