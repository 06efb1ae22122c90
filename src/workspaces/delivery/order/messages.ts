/** The customer's number as a chat address takes it: digits with the country's code. */
export function waPhone(phone: string): string {
  const digits = phone.replace(/\D/g, '').replace(/^00/, '');
  if (/^0\d{9}$/.test(digits)) return `994${digits.slice(1)}`;
  return digits.length === 9 ? `994${digits}` : digits;
}

export const waLink = (phone: string, text: string) =>
  `https://wa.me/${waPhone(phone)}?text=${encodeURIComponent(text)}`;

/** Where the customer follows the order: on the company's site, beside its `/api`. */
export function trackingLink(apiBase: string, path: string | null): string | null {
  if (!path?.startsWith('/')) return null; // anything else would lead away from the company's site
  return apiBase.replace(/\/api\/?$/, '').replace(/\/$/, '') + path;
}
