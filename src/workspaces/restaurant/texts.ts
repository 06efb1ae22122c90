import type { Amount } from '@/core/amount';
import { codeText } from '@/i18n/codeText';
import { i18n } from '@/i18n/i18n';
import { decimal } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import type { Tone } from '@/ui/theme';

/** By how much a choice changes the price: "+1,50", "-3,00", nothing for none. */
export function priceChange(price_delta: Amount): string {
  const delta = numberOf(price_delta);
  return delta === 0 ? '' : `${delta > 0 ? '+' : ''}${decimal(delta, 2)}`;
}

// ---------------------------------------------------------------- the server's codes

const of = (prefix: string) => (code: string) => codeText(prefix, code);
export const modeText = of('mobile.rest2.pos.mode.');
export const tableStatusText = of('mobile.rest2.tstatus.');
export const lineStatusText = of('mobile.rest2.lstatus.');
export const payStatusText = of('mobile.rest2.pos.pstatus.');
export const payTypeText = of('mobile.rest2.pos.ptype.');

type Tones = Partial<Record<string, Tone>>;
/** `toneOf(TABLE_TONE, table.status)` */
export const TABLE_TONE: Tones = {
  available: 'green',
  occupied: 'orange',
  reserved: 'blue',
  bill: 'purple',
  cleaning: 'teal',
};

/** An order by its table, or by its kind. */
export const orderTitle = ({ table_code, order_mode }: { table_code: string | null; order_mode: string }) =>
  table_code ? `${i18n.t('mobile.rest2.pos.table')} ${table_code}` : modeText(order_mode);
