import { codeText } from '@/i18n/codeText';
import { i18n } from '@/i18n/i18n';
import { fmtDate, fmtDateTime, joined } from '@/ui/format';
import type { StockMovement } from './stock';

/** Why goods have moved; a code without a text is shown as it is. */
export const reasonText = (code: string): string => codeText('inventory.tx_', code);

/** The same on a product's page, which has shorter words for the common ones. */
export function kindText({ reason, opening_fix }: Pick<StockMovement, 'reason' | 'opening_fix'>): string {
  if (opening_fix) return i18n.t('mobile.inv2.sd.opening_fix');
  return codeText('stock_detail.kind_', reason, reasonText(reason));
}

const OPENINGS = ['opening', 'consignment_opening'];

/** When, where, by which document and with whom. An opening balance has a day, and no number of its own. */
export function movementSub({ reason, ts, ref_doc_no, location_name, user_name, counterparty }: StockMovement): string {
  const imported = reason === 'opening' && !ref_doc_no && joined(i18n.t('mobile.inv2.sd.opening_import'), user_name);
  const when = OPENINGS.includes(reason) ? fmtDate(ts) : fmtDateTime(ts);
  return joined(when, location_name, ref_doc_no || imported, counterparty);
}
