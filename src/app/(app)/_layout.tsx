import { Redirect, Stack, usePathname, useRouter } from 'expo-router';
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { screenAllowed } from '@/core/access';
import { fallbackFor, pathAllowed, useFeaturesStore, workspaceAllowed } from '@/core/features';
import { usePortalStore } from '@/core/portal';
import { useServerStore } from '@/core/server';
import { useAuthStore } from '@/core/session';

/** Sends a path that this user may not open to the feature-off page, or to the next open screen of its feature. */
function useRouteGuard() {
  const router = useRouter();
  const path = usePathname();
  const signedIn = useAuthStore((s) => s.accessToken !== null);
  const claims = useAuthStore((s) => s.claims);
  const disabled = useFeaturesStore((s) => s.disabled);
  const paths = useFeaturesStore((s) => s.paths);
  const moduleRoutes = useFeaturesStore((s) => s.moduleRoutes);
  const tenantModules = useFeaturesStore((s) => s.tenantModules);

  useEffect(() => {
    if (!signedIn || path === '/feature-off') return;
    const open = workspaceAllowed(path, moduleRoutes) && screenAllowed({ claims, moduleRoutes, tenantModules }, path);
    if (!open) router.replace('/feature-off');
    else if (!pathAllowed(path, disabled, paths)) {
      router.replace((fallbackFor(path, disabled, paths) ?? '/feature-off') as never);
    }
  }, [signedIn, path, claims, disabled, paths, moduleRoutes, tenantModules, router]);
}

export default function AppLayout() {
  const server = useServerStore((s) => s.baseUrl);
  const token = useAuthStore((s) => s.accessToken);
  const portalToken = usePortalStore((s) => s.token);
  useTranslation(); // another language draws all screens anew
  useRouteGuard();

  if (!server) return <Redirect href="/connect" />;
  if (!token) return <Redirect href={portalToken ? '/portal' : '/login'} />;
  return <Stack screenOptions={{ headerShown: false }} />;
}
