import { isRefusal } from '@/core/api';
import { pressedForm, pressedIn, ToldError } from '@/core/sendOnce';
import { i18n } from '@/i18n/i18n';
import { businessToday } from '@/ui/days';
import { joined, qty, uom } from '@/ui/format';
import { isBadQty, num, numberOf } from '@/ui/numbers';
import type { PickedProduct } from '../linePicker';
import {
  confirmStockTransfer,
  createStockTransfer,
  fetchStockTransfer,
  moves,
  type StockTransfer,
  type StockTransferInput,
  updateStockTransfer,
} from '../transfers';

export type TransferFormLine = {
  product_id: string;
  name: string;
  unit: string;
  /** As typed. */
  qty: string;
};

export type TransferFields = {
  /** Empty until somebody touches it, and then sent as today's. */
  date: string;
  from: string | null;
  to: string | null;
  note: string;
  lines: readonly TransferFormLine[];
};

export const EMPTY: TransferFields = { date: '', from: null, to: null, note: '', lines: [] };

export const toFields = (doc: StockTransfer): TransferFields => ({
  date: (doc.transfer_date ?? '').slice(0, 10),
  from: doc.from_location_id,
  to: doc.to_location_id,
  note: doc.note ?? '',
  lines: [
    {
      product_id: doc.product_id,
      name: doc.product_name || '—',
      unit: doc.unit ?? '',
      qty: qty(numberOf(doc.qty)),
    },
  ],
});

export const isSamePlace = ({ from, to }: TransferFields): boolean => from !== null && from === to;
export const isSavable = (fields: TransferFields): boolean =>
  fields.from !== null &&
  fields.to !== null &&
  !isSamePlace(fields) &&
  fields.lines.length > 0 &&
  fields.lines.every((line) => num(line.qty) > 0 && !isBadQty(line.qty));

/** The line that a picked product begins with. */
export const lineOf = ({ id, name_az, unit }: PickedProduct): TransferFormLine => ({
  product_id: id,
  name: name_az,
  unit: unit ?? '',
  qty: '1',
});

const bodyOf = ({ date, from, to, note }: TransferFields, line: TransferFormLine): StockTransferInput => ({
  transfer_date: date || businessToday(),
  from_location_id: from ?? '',
  to_location_id: to ?? '',
  product_id: line.product_id,
  qty: num(line.qty),
  note: note.trim() || null,
});

export type Sent = {
  /** The products that have their transfer now, confirmed or not. */
  saved: readonly string[];
  confirmed: number;
  /** What has stopped the rest. */
  failed: { line: TransferFormLine; error: unknown } | null;
};

/** Makes a transfer of each line, one after another, up to the first that fails. */
export async function sendNew(fields: TransferFields, confirms: boolean): Promise<Sent> {
  const form = pressedForm() ?? {};
  const saved: string[] = [];
  let confirmed = 0;
  for (const line of fields.lines) {
    try {
      const { id } = await pressedIn(form, () => createStockTransfer(bodyOf(fields, line)));
      saved.push(line.product_id);
      if (!confirms) continue;
      await confirmStockTransfer(id);
      confirmed++;
    } catch (error) {
      return { saved, confirmed, failed: { line, error } };
    }
  }
  return { saved, confirmed, failed: null };
}

/**
 * Changes a draft. One that an earlier press has confirmed, though its answer was lost, is what was asked for; with other
 * figures it tells what was moved.
 */
export async function sendChanged(id: string, fields: TransferFields, confirms: boolean): Promise<void> {
  const body = bodyOf(fields, fields.lines[0]);
  try {
    await updateStockTransfer(id, body);
  } catch (e) {
    const now = isRefusal(e) ? await fetchStockTransfer(id).catch(() => null) : null;
    if (now?.status !== 'confirmed') throw e;
    if (confirms && moves(now, body)) return;
    const [{ name, qty, unit }] = toFields(now).lines;
    throw new ToldError(`${i18n.t('mobile.common.booked.there')}: ${joined(name, `${qty} ${uom(unit)}`.trim())}`, true);
  }
  if (confirms) await confirmStockTransfer(id);
}
