import { usePortalStore } from './portal';
import { releaseIfSignedOut } from './push';
import { getStoredBaseUrl, leavesServer, useServerStore } from './server';
import { useAuthStore } from './session';
import { logout } from './signIn';

/**
 * Stores the company's server address; whatever the old server still holds of this phone is given up first. Who is no
 * longer `wanted` after one of the steps keeps the old server.
 */
export async function changeServer(baseUrl: string, wanted = () => true) {
  const old = getStoredBaseUrl();
  if (old !== null && old !== baseUrl) {
    await releaseIfSignedOut();
    if (wanted() && leavesServer(old, baseUrl)) {
      if (useAuthStore.getState().accessToken) await logout();
      if (usePortalStore.getState().token) await usePortalStore.getState().clear();
    }
  }
  if (wanted()) await useServerStore.getState().setBaseUrl(baseUrl);
}
