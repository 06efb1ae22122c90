import { api, type PageResult } from '@/core/api';
import { searchProductsOnline } from '@/core/catalog';
import { fetchEmployees } from '@/core/company/employees';
import { i18n } from '@/i18n/i18n';
import { type Chosen, orNone } from '@/ui/listField';
import { fromList } from '@/ui/listRecordForm';
import { sharedAnswer, useShared } from '@/ui/sharedAnswer';
import { svcErr } from './errors';
import { fetchRequests } from './requests';

/** The server gives no single one. */
export const fetchRequest = (id: string) => fromList(fetchRequests(), id, i18n.t('mobile.svc2.not_found'));

// What the forms choose from.

type Found = Chosen & { sub?: string | null };
const MOST = 30;

type Customer = { id: string; name?: string | null; phone?: string | null };
/** By name or phone; without a text the first ones. Some customers have left a phone number only. */
export async function searchServiceCustomers(text: string): Promise<Found[]> {
  const { items } = await api<PageResult<Customer>>(`/customers?limit=${MOST}&q=${encodeURIComponent(text.trim())}`);
  return items.map(({ id, name, phone }) => ({ id, name: name || phone || '—', sub: name ? phone : null }));
}

/** By name or barcode. */
export const searchServiceProducts = async (text: string): Promise<Found[]> =>
  (await searchProductsOnline(text, MOST)).map(({ id, name_az, barcode }) => ({ id, name: name_az, sub: barcode }));

type Worker = { id: string; name: string | null; active?: boolean };
/** Everybody who works here: a list that opens late in a large company. Of each only the name stays. */
const employees = sharedAnswer(
  orNone(async () => {
    const all = await fetchEmployees(({ id, name, active }: Worker) => ({ id, name, active }));
    return all.filter(({ active }) => active !== false).map(({ id, name }) => ({ id, label: name || '—' }));
  }),
  { renews: 60_000, personal: true },
);
/** As `ListField` takes them: a form shows at once and never waits for them. */
export const useServiceEmployees = () => useShared(employees, { errorText: svcErr });
