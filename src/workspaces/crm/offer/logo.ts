import { ToldError } from '@/core/sendOnce';
import { i18n } from '@/i18n/i18n';
import { pickDocument, readBase64 } from '@/platform/files';

const MOST = 400_000; // bytes: the logo travels with every price list
const ENDINGS: Record<string, string> = {
  png: 'image/png',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  svg: 'image/svg+xml',
  webp: 'image/webp',
};
const TYPES = [...new Set(Object.values(ENDINGS))];

const fault = (why: 'crm.offer2.logo_big' | 'mobile.crm2.offer.logo_failed') => new ToldError(i18n.t(why));
const bytesIn = (base64: string) => (base64.length * 3) / 4 - (base64.match(/=*$/)?.[0].length ?? 0);

/** A picture of the user's choice as a data address; null when none is chosen. */
export async function pickLogo(): Promise<string | null> {
  const file = await pickDocument(TYPES).catch(() => {
    throw fault('mobile.crm2.offer.logo_failed');
  });
  if (!file) return null;
  const named = ENDINGS[file.name.split('.').at(-1)?.toLowerCase() ?? ''];
  const type = TYPES.includes(file.mimeType) ? file.mimeType : named;
  if (!type) throw fault('mobile.crm2.offer.logo_failed');
  if (file.size && file.size > MOST) throw fault('crm.offer2.logo_big');
  const content = await readBase64(file.uri).catch(() => '');
  if (!content) throw fault('mobile.crm2.offer.logo_failed');
  if (bytesIn(content) > MOST) throw fault('crm.offer2.logo_big');
  return `data:${type};base64,${content}`;
}
