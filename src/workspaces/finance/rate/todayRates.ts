import { writeNumber } from '@/ui/format';
import { dec, num } from '@/ui/numbers';
import type { TodayRates } from '../rates';

type Row = TodayRates['rows'][number];
/** What was typed over the rates that the server gave, by currency. */
export type TypedRates = Record<string, string>;

/** Four decimals, or all that a finer rate has: it is saved as it stands in the field. */
const written = (rate: Row['rate']) => {
  const exact = dec(rate);
  const short = exact && writeNumber(Number(exact), { decimals: 4 });
  return Number(short) === Number(exact) ? short : exact;
};

export const rateText = ({ currency_code, rate, last_rate, used }: Row, typed: TypedRates): string =>
  (used ? undefined : typed[currency_code]) ?? written(rate ?? last_rate);

/** What a save sends; null while there is nothing to save or a rate can't be read. */
export function ratesToSend(rows: readonly Row[], typed: TypedRates) {
  const rates = rows
    .filter((row) => !row.used)
    .map((row) => ({ currency_code: row.currency_code, rate: rateText(row, typed) }))
    .filter(({ rate }) => rate !== '');
  return rates.length > 0 && rates.every(({ rate }) => num(rate) > 0) ? rates : null;
}
