import { usePortalStore } from './portal';
import { releaseIfSignedOut } from './push';
import { getStoredBaseUrl, leavesServer, useServerStore } from './server';
import { useAuthStore } from './session';
import { logout } from './signIn';

/** Stores the company's server address; whatever the old server still holds of this phone is given up first. */
export async function changeServer(baseUrl: string) {
  const old = getStoredBaseUrl();
  if (old !== null && old !== baseUrl) {
    await releaseIfSignedOut();
    if (leavesServer(old, baseUrl)) {
      if (useAuthStore.getState().accessToken) await logout();
      if (usePortalStore.getState().token) await usePortalStore.getState().clear();
    }
  }
  await useServerStore.getState().setBaseUrl(baseUrl);
}
