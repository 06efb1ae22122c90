import { version } from '../../package.json';

export const appVersion = version;

/** The page comes from the demo company's own address. */
export const suggestedApiBase = typeof location === 'undefined' ? '' : `${location.origin}/api`;

export const mapsAvailable = true;

export const locales = (): string[] => navigator.languages.map((language) => language.split('-')[0]);

export const randomUUID = () => crypto.randomUUID();

export async function sha256(text: string): Promise<string> {
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(text));
  return [...new Uint8Array(digest)].map((byte) => byte.toString(16).padStart(2, '0')).join('');
}

export const copyText = (text: string) => navigator.clipboard.writeText(text);
