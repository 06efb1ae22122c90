import { dec, dotted } from '@/ui/numbers';
import type { Ncr, NcrInput } from '../ncrs';
import type { OrderChoice } from '../orderField';

type Texts = 'lot_no' | 'cause' | 'capa_action' | 'capa_owner';
export type NcrForm = Omit<NcrInput, Texts | 'po_id' | 'capa_due'> &
  Record<Texts, string> & {
    order: OrderChoice | null;
    /** Null while what is typed is no date. */
    capa_due: string | null;
  };

export const START: NcrForm = {
  ...{ title: '', product_id: null, order: null, supplier_id: null, lot_no: '', qty_affected: '', cause: '' },
  ...{ decision: null, capa_action: '', capa_owner: '', capa_due: '', status: 'open' },
};
export const toForm = (ncr: Ncr): NcrForm => ({
  title: ncr.title,
  product_id: ncr.product_id,
  order: ncr.po_id ? { id: ncr.po_id, name: ncr.po_no } : null,
  supplier_id: ncr.supplier_id,
  lot_no: ncr.lot_no ?? '',
  qty_affected: dec(ncr.qty_affected),
  cause: ncr.cause ?? '',
  decision: ncr.decision,
  capa_action: ncr.capa_action ?? '',
  capa_owner: ncr.capa_owner ?? '',
  capa_due: ncr.capa_due ?? '',
  status: ncr.status,
});
export const toBody = ({ order, ...form }: NcrForm): NcrInput => ({
  ...form,
  title: form.title.trim(),
  po_id: order?.id ?? null,
  lot_no: form.lot_no.trim() || null,
  qty_affected: dotted(form.qty_affected) || '0',
  cause: form.cause.trim() || null,
  capa_action: form.capa_action.trim() || null,
  capa_owner: form.capa_owner.trim() || null,
  capa_due: form.capa_due || null,
});
