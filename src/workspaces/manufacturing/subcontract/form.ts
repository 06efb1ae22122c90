import type { ParseKeys } from 'i18next';
import { dotted, isBadMoney, isBadQty, num, numberOf } from '@/ui/numbers';
import type { ProductLine } from '../productField';
import type { SubcontractInput } from '../subcontracts';

type Id = string | null;
export const START = {
  ...{ supplier: null as Id, product: null as Id, qty: '', price: '' },
  ...{ source: null as Id, vendor: null as Id, fg: null as Id, notes: '' },
  /** Null while what is typed is no date. */
  due: '' as string | null,
  lines: [] as ProductLine[],
};
type Form = typeof START;

/** Why it can't be sent yet. */
export function faultOf({ supplier, product, qty, price, due, lines }: Form): ParseKeys | null {
  if (!supplier || !product || !(numberOf(qty) > 0)) return 'mobile.mfg2.ctl.sc.err_required';
  if (isBadQty(qty) || isBadMoney(price) || lines.some((line) => line.product_id && isBadQty(line.qty))) {
    return 'mobile.crm2.bad_number';
  }
  return due === null ? 'mobile.mfg2.bad_date' : null;
}

export const bodyOf = (form: Form): SubcontractInput => ({
  supplier_id: form.supplier ?? '',
  product_id: form.product ?? '',
  qty: dotted(form.qty),
  service_unit_price: dotted(form.price) || '0',
  source_location_id: form.source,
  vendor_location_id: form.vendor,
  fg_location_id: form.fg,
  due_date: form.due || null,
  notes: form.notes.trim() || null,
  lines: form.lines.flatMap(({ product_id, qty }) =>
    product_id && num(qty) > 0 ? [{ product_id, qty: dotted(qty) }] : [],
  ),
});
