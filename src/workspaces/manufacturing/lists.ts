import { fetchActiveSuppliers, fetchPickProducts, type PickProduct } from '@/core/catalog';
import { fetchLocations } from '@/core/company/places';
import { joined } from '@/ui/format';
import { orNone } from '@/ui/listField';
import type { PickerOption } from '@/ui/picker';
import { sharedAnswer, useShared } from '@/ui/sharedAnswer';
import { mfgErr } from './errors';
import { fetchWorkCenters } from './workCenters';

// What the forms choose from. A screen that opens shows what came last, and asks again when that is older than a minute.
const KEEPING = { renews: 60_000, personal: true };

/** Products are many, so all that is looked up in them is made once a list. Inactive ones keep their names. */
const indexed = (rows: PickProduct[]) => {
  const active = rows.filter((one) => one.active !== false);
  return {
    byId: new Map(rows.map((one) => [one.id, one])),
    options: active.map(({ id, name_az }): PickerOption => ({ id, label: name_az })),
    coded: active.map(({ id, name_az, barcode }): PickerOption => ({ id, label: joined(name_az, barcode) })),
  };
};
const products = sharedAnswer(async () => indexed(await fetchPickProducts()), KEEPING);
/** Their names, units and cost prices: `useProducts().data?.byId.get(id)`. Nothing until they are there. */
export const useProducts = () => useShared(products, { errorText: mfgErr });

/** `past` is only offered where it is chosen already. */
type Choice = { id: string; label: string; past?: boolean };
const named = (rows: readonly { id: string; name: string }[]): Choice[] =>
  rows.map(({ id, name }) => ({ id, label: name }));

const LISTS = {
  places: sharedAnswer(
    async () =>
      (await fetchLocations()).map(
        ({ id, name, active, is_damaged_bucket }): Choice => ({
          id,
          label: name,
          past: active === false || is_damaged_bucket,
        }),
      ),
    KEEPING,
  ),
  suppliers: sharedAnswer(
    orNone(async () => named(await fetchActiveSuppliers())),
    KEEPING,
  ),
  work_centers: sharedAnswer(
    async () => (await fetchWorkCenters()).map(({ id, code, name }): Choice => ({ id, label: joined(code, name) })),
    KEEPING,
  ),
};
export type ListName = keyof typeof LISTS;
export const useOptions = (list: ListName) => useShared(LISTS[list], { errorText: mfgErr });
/** After a change of them. */
export const forgetWorkCenters = () => LISTS.work_centers.forget();
