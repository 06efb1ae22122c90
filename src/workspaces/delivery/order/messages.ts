import { siteOf } from '@/core/server';

/** Where the customer follows the order: on the company's site, beside its `/api`. */
export function trackingLink(apiBase: string, path: string | null): string | null {
  if (!path?.startsWith('/')) return null; // anything else would lead away from the company's site
  return siteOf(apiBase) + path;
}
