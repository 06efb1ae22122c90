import { phone } from './phone.web';

/** Pages open beside the app; a dialler or a maps app is only noted. */
export async function openLink(url: string): Promise<boolean> {
  phone.links.push(url);
  if (/^https?:/.test(url)) window.open(url, '_blank', 'noopener');
  return true;
}

export const openSettings = async () => {};
