import { useEffect, useState } from 'react';
import { useAuthStore } from '@/core/session';
import { readStored, writeStored } from '@/core/stored';
import { cleanFilters, type LeadFilters } from '../leadFilters';

const PAUSE = 350;
/** What one person looked for is not where a colleague on the same phone begins. */
const lastKey = () => `crm.leads.last|${useAuthStore.getState().claims?.sub}`;

/**
 * How the list of leads is filtered: as its address says, else as it was last time. Null until that is known. What is typed
 * into the search becomes a filter after a pause.
 */
export function useLeadFilters({ next, status }: { next?: string; status?: string }) {
  const [filters, setFilters] = useState<LeadFilters | null>(null);
  const [typed, type] = useState<string | null>(null);
  const search = (typed ?? '').trim();

  useEffect(() => {
    if (next || status) return setFilters(cleanFilters({ next, status }));
    let over = false;
    readStored(lastKey())
      .catch(() => null)
      .then((stored) => {
        if (over) return;
        const last = cleanFilters({ ...(stored as object | null) });
        setFilters((now) => now ?? last); // what was pressed meanwhile stays, too
        type((now) => now ?? last.q ?? '');
      });
    return () => {
      over = true;
    };
  }, [next, status]);

  useEffect(() => {
    if (filters) writeStored(lastKey(), filters).catch(() => {});
  }, [filters]);

  useEffect(() => {
    if (!filters || (filters.q ?? '') === search) return;
    const timer = setTimeout(() => setFilters(cleanFilters({ ...filters, q: search })), PAUSE);
    return () => clearTimeout(timer);
  }, [filters, search]);

  return {
    filters,
    typed: typed ?? '',
    type,
    set: (change: LeadFilters) => setFilters(cleanFilters({ ...filters, ...change })),
    /** Takes the place of all filters but the search. */
    apply: (view: LeadFilters) => setFilters(cleanFilters({ ...view, q: search })),
  };
}
