import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import { sharedAnswer, useShared } from '@/ui/sharedAnswer';
import type { Named } from './texts';

type Choice = Named & { id: string };
/** What the forms choose from. */
export type FaLists = {
  categories: (Choice & { code: string; useful_life_months: number; salvage_pct: Amount })[];
  accounts: (Choice & { code: string; type: string })[];
  locations: Choice[];
  employees: Choice[];
  suppliers: Choice[];
  cost_centers: Choice[];
  /** Codes. */
  tax_groups: string[];
};
export const fetchFaLists = () => api<FaLists>('/fixed-assets/lov');

const lists = sharedAnswer(fetchFaLists, { renews: true });
/** What came last shows at once; `data` is null until the first answer. */
export const useFaLists = () => useShared(lists);
