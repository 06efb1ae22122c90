import { create } from 'zustand';
import { countCategories, countProducts } from './catalog';
import { getMeta } from './db';
import { countUnsynced, latestFailure } from './outbox';

type SyncState = {
  online: boolean;
  syncing: boolean;
  lastCatalogSyncAt: string | null;
  productCount: number;
  categoryCount: number;
  pendingCount: number;
  outboxError: string | null;
  error: string | null; // why the last catalogue refresh failed
  patch: (change: Partial<Omit<SyncState, 'patch'>>) => void;
};

export const useSyncStore = create<SyncState>()((set) => ({
  online: true,
  syncing: false,
  lastCatalogSyncAt: null,
  productCount: 0,
  categoryCount: 0,
  pendingCount: 0,
  outboxError: null,
  error: null,
  patch: (change) => set(change),
}));

export async function refreshSyncCounts() {
  const [productCount, categoryCount, pendingCount, lastCatalogSyncAt, failure] = await Promise.all([
    countProducts(),
    countCategories(),
    countUnsynced(),
    getMeta('last_catalog_sync'),
    latestFailure(),
  ]);
  const outboxError = failure?.last_error ?? null;
  useSyncStore.getState().patch({ productCount, categoryCount, pendingCount, lastCatalogSyncAt, outboxError });
}
