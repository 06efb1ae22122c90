import { getItem, setItem } from '@/platform/secureStore';

export const RECENT_SUPPLIERS = 'recent_suppliers';

const MOST = 8;

/** The ids picked last, the newest first. */
export async function loadRecent(key: string): Promise<string[]> {
  try {
    const stored: unknown = JSON.parse((await getItem(key)) ?? '[]');
    return Array.isArray(stored) ? stored.filter((id) => typeof id === 'string') : [];
  } catch {
    return [];
  }
}

export async function rememberRecent(key: string, id: string): Promise<void> {
  const others = (await loadRecent(key)).filter((other) => other !== id);
  await setItem(key, JSON.stringify([id, ...others].slice(0, MOST))).catch(() => undefined);
}

export function recentFirst<T extends { id: string }>(entries: readonly T[], recent: readonly string[]): T[] {
  const place = ({ id }: T) => (recent.includes(id) ? recent.indexOf(id) : recent.length);
  return [...entries].sort((a, b) => place(a) - place(b));
}
