declare global {
  interface Window {
    openedLinks?: string[];
  }
}

/** Pages open beside the app; a dialler or a maps app is only noted, where tests can read it. */
export async function openLink(url: string): Promise<boolean> {
  window.openedLinks = [...(window.openedLinks ?? []), url];
  if (/^https?:/.test(url)) window.open(url, '_blank', 'noopener');
  return true;
}

export const openSettings = async () => {};
