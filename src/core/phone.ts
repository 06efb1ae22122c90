import { openLink } from '@/platform/links';

/** People write the 0 of "050" after the country's code, too, and a sheet drops it from a number that begins with it. */
const dialled = (phone: string) =>
  phone
    .replace(/[^\d+]/g, '')
    .replace(/^(\+|00)?9940(?=\d{9}$)/, '$1994')
    .replace(/^(?=[1-9]\d{8}$)/, '0');
export const telUrl = (phone: string) => `tel:${dialled(phone)}`;
export const smsUrl = (phone: string) => `sms:${dialled(phone)}`;
const DIGITS = 9; // of a number without its country
/** Neither the country's code nor the 0 of "050" is one of its digits; "99 412 34 56" has no code. */
export const isWholePhone = (typed: string): boolean =>
  typed.replace(/\D/g, '').replace(/^(994(?=\d{7}))?0?/, '').length >= DIGITS;

/** The customer's number as a chat address takes it: digits with the country's code. */
export function waPhone(phone: string): string {
  const digits = dialled(phone).replace(/\D/g, '').replace(/^00/, '');
  if (/^0\d{9}$/.test(digits)) return `994${digits.slice(1)}`;
  const isPart = phone.trim().startsWith('+994'); // with another 994 before it, it would be somebody else's
  return digits.length === 9 && !isPart ? `994${digits}` : digits;
}
/** The number to sign in with: with the country's code, and without the 0 behind it. One typed in full stays as it is. */
export function signInPhone(typed: string): string {
  const digits = waPhone(typed);
  return digits === typed.replace(/\D/g, '') ? typed.trim() : `+${digits}`;
}
/** Opens a chat with the number. */
export const waUrl = (phone: string) => `https://wa.me/${waPhone(phone)}`;
/** The same, with a text that waits there to be sent. */
export const waLink = (phone: string, text: string) => `${waUrl(phone)}?text=${encodeURIComponent(text)}`;
/** False when no app has opened. */
export const openWhatsApp = (phone: string | null | undefined, text = ''): Promise<boolean> =>
  openLink(waLink(phone ?? '', text));
