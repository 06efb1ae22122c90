import { api } from '@/core/api';
import { sharedAnswer, useShared } from '@/ui/sharedAnswer';

/** The codes that the tax screens offer; each has its text under the name beside it. */
export type TaxLov = {
  /** tax.std */
  standards: string[];
  /** tax.party */
  party_types: string[];
  /** tax.depr */
  depr_groups: string[];
  /** tax.land_purpose */
  land_purposes: string[];
  /** tax.land_region */
  land_regions: string[];
  /** tax.pts */
  profit_tax_statuses: string[];
  /** tax.fsl */
  fs_lines: string[];
  /** tax.code */
  tax_codes: string[];
  /** tax.freq */
  frequencies: string[];
  /** tax.vat_type */
  vat_types: string[];
};
export const fetchTaxLov = () => api<Partial<TaxLov>>('/tax/lov');

const USUAL: Partial<TaxLov> = {
  standards: ['ifrs', 'national'],
  party_types: ['legal', 'individual', 'non_resident'],
  land_purposes: ['industrial', 'residential', 'agricultural'],
  land_regions: ['baku', 'ganja_sumgait', 'other'],
};
/** The server's codes, else the usual ones, and the record's `own`, whatever it is. */
export function codesOf(lov: Partial<TaxLov> | null, list: keyof TaxLov, own?: string | null): string[] {
  const sent = lov?.[list] ?? [];
  const codes = sent.length > 0 ? sent : (USUAL[list] ?? []);
  return own && !codes.includes(own) ? [own, ...codes] : codes;
}

const shared = sharedAnswer(fetchTaxLov, { renews: true });
/** What there is to choose from, for a screen that also works without the server's lists: `codes('party_types', own)`. */
export function useTaxLists() {
  const { data } = useShared(shared);
  return (list: keyof TaxLov, own?: string | null) => codesOf(data, list, own);
}
