import type { ComponentProps } from 'react';
import { writeNumber } from '@/ui/format';
import { DecimalField, MoneyField } from '@/ui/numberField';
import { isBadMoney, num } from '@/ui/numbers';

// Prices of cars are typed with thousands in all sorts of ways. What could be read in two ways is marked, never guessed.

type FieldProps = Omit<ComponentProps<typeof DecimalField>, 'isBad' | 'comma' | 'decimals'>;

/** Whether a typed amount is no number, or could mean thousands: "23.500" and "23,500" in every language. */
export const isBadPrice = (...texts: string[]): boolean =>
  isBadMoney(...texts) || texts.some((text) => /[.,]\d{3}$/.test(text.trim()));

/** An amount of money. Before it is sent, ask `isBadPrice`. */
export const PriceField = (field: FieldProps) => <MoneyField {...field} isBad={isBadPrice} />;

const GROUPED = /^\d{1,3}([.,]\d{3})+$/;

/** Typed kilometres: "125.000" and "125,000" are 125000, as the app writes them itself. Null for nothing or no number. */
export function readKm(text: string): number | null {
  const typed = text.trim();
  const km = GROUPED.test(typed) ? Number(typed.replace(/[.,]/g, '')) : num(typed);
  return Number.isFinite(km) ? Math.round(km) : null;
}
export const isBadKm = (...texts: string[]): boolean =>
  texts.some((text) => text.trim() !== '' && readKm(text) === null);

/** Kilometres. Before they are sent, ask `isBadKm`, then read them with `readKm`. */
export const KmField = (field: FieldProps) => <DecimalField {...field} isBad={isBadKm} />;

/** "125.000 km", in every language; nothing for none. */
export const km = (value: number | null | undefined): string =>
  value === null || value === undefined ? '' : `${writeNumber(value, { group: '.', mark: ',' })} km`;
