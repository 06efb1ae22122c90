import { usePortalStore } from '@/core/portal';
import { getStoredBaseUrl, siteOf } from '@/core/server';
import { codeText } from '@/i18n/codeText';
import { i18n } from '@/i18n/i18n';
import { errorText } from '@/ui/errors';
import { useStatusLabel } from '@/ui/format';
import { type Tone, toneOf } from '@/ui/theme';

// What all screens of the customers' portal use.

/** Why a call of the portal has failed. */
export const portalError = (e: unknown) =>
  usePortalStore.getState().token === null
    ? i18n.t('mobile.portal.session_over')
    : errorText(e, { keys: (code) => [`portal.err_${code}`], none: 'portal.error' });

const TONES: Partial<Record<string, Tone>> = {
  submitted: 'orange',
  confirmed: 'blue',
  handed_to_expeditor: 'purple',
  expeditor_received: 'teal',
  completed: 'green',
  fulfilled: 'green',
  invoiced: 'green',
  cancelled: 'red',
  rejected: 'red',
};
export const portalTone = (status: string | null | undefined) => toneOf(TONES, status);

/** Gives the label of an order's status: what the customer calls it, where that differs from the office's word. */
export function usePortalStatus(): (status: string) => string {
  const office = useStatusLabel();
  return (status) => codeText('portal.st_', status, office(status));
}

/** The address of a picture that the server names by its path. */
export function mediaUrl(path: string | null | undefined): string | null {
  if (!path || path.startsWith('icon:')) return null; // the latter is a sign that stands in place of a picture
  if (/^https?:\/\//i.test(path)) return path;
  const site = siteOf(getStoredBaseUrl() ?? '');
  return site ? site + (path.startsWith('/') ? '' : '/') + path : null;
}

/** Small letters by the same rules in every language; the dot that İ leaves behind goes. */
export const plain = (text: string | null | undefined) => (text ?? '').toLowerCase().replace(/\u0307/g, '');
