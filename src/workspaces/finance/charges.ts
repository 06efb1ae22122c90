import { api, fetchAllPages } from '@/core/api';
import { query } from '@/core/paths';
import { fetchDimensionTypes, fetchDimensionValues } from '@/workspaces/accounting/dimensions';

// What a cost can be charged to, and who may have paid it.

export type CostCenter = { id: string; label: string };
/** None when the company keeps no cost centres. */
export async function fetchCostCenters(): Promise<CostCenter[]> {
  const centers = (await fetchDimensionTypes()).find(({ code }) => code === 'cost_center');
  return centers ? fetchDimensionValues(centers.id) : [];
}

export type CampaignOption = { id: string; doc_no: string; name: string };
/** Only companies with the "crm" module have any. */
export const fetchCampaignOptions = (closedToo = false) =>
  api<CampaignOption[]>(`/crm/campaigns/options${query({ include_closed: closedToo || null })}`);

export type Employee = { id: string; name: string | null; phone: string | null; active?: boolean };
/** All of them: of each only what a list shows. */
export const fetchEmployees = () =>
  fetchAllPages<Employee, Employee>('/employees', undefined, (rows) =>
    rows.map(({ id, name, phone, active }) => ({ id, name, phone, active })),
  );
