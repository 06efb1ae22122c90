import { Redirect, Stack, usePathname, useRouter } from 'expo-router';
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { AppState } from 'react-native';
import { screenAllowed } from '@/core/access';
import { fallbackFor, pathAllowed, useFeaturesStore, workspaceAllowed } from '@/core/features';
import { recoverPendingPhoto } from '@/core/photo';
import { usePortalStore } from '@/core/portal';
import { openNotification, type PushData, registerForPush, useOrderControlStore } from '@/core/push';
import { useServerStore } from '@/core/server';
import { useAuthStore } from '@/core/session';
import { startSync, stopSync } from '@/core/sync';
import { useUiLayoutStore } from '@/core/uiLayout';
import { forgetLaunchTap, launchTap, onReceived, onTap, type PushTap } from '@/platform/push';
import { useFieldInbox } from '@/workspaces/field/inbox';

const openedTaps = new Set<string>(); // the launching tap is also reported as an event, and again after each sign-in

function openTap(tap: PushTap) {
  const key = `${tap.id}|${tap.action}`;
  if (openedTaps.has(key)) return;
  openedTaps.add(key);
  openNotification(tap.data as PushData, undefined, 'push');
}

const onForeground = (work: () => void) => {
  const subscription = AppState.addEventListener('change', (state) => state === 'active' && work());
  return () => subscription.remove();
};

/** What lives as long as a staff session: sync, push, notifications, the workspaces' switches. */
function useSession(session: string | null) {
  const router = useRouter();

  useEffect(() => {
    if (!session) return;
    startSync().catch(() => {}); // the next start tries again; the sync card shows what is stuck
    return stopSync;
  }, [session]);

  useEffect(() => {
    if (!session) return;
    registerForPush();
    const { refreshUnread } = useOrderControlStore.getState();
    launchTap()
      .then((tap) => {
        if (!tap) return;
        openTap(tap);
        return forgetLaunchTap();
      })
      .catch(() => {});
    const stops = [onTap(openTap), onReceived(refreshUnread), onForeground(refreshUnread)];
    return () => {
      for (const stop of stops) stop();
    };
  }, [session]);

  useEffect(() => {
    if (!session) return;
    recoverPendingPhoto().then((route) => {
      if (route) setTimeout(() => router.push(route as never)); // on top of the screen that the app opens on
    });
  }, [session, router]);

  useEffect(() => {
    if (!session) return;
    const inboxWasOpen = useFieldInbox.getState().items !== null;
    useFeaturesStore.getState().reset();
    useFieldInbox.getState().reset();
    useOrderControlStore.getState().reset();
    useFeaturesStore.getState().refresh();
    useOrderControlStore.getState().refreshUnread();
    if (inboxWasOpen) useFieldInbox.getState().refresh();
  }, [session]);

  useEffect(() => {
    const { refresh, reset } = useUiLayoutStore.getState();
    if (!session) return reset();
    refresh();
    return onForeground(refresh);
  }, [session]);
}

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
  const { language } = useTranslation().i18n;
  useSession(server && token ? `${server}|${token}` : null);
  useRouteGuard();

  if (!server) return <Redirect href="/connect" />;
  if (!token) return <Redirect href={portalToken ? ('/portal' as never) : '/login'} />;
  // Another language draws all screens anew: amounts and units are kept by their values, which stay the same.
  return <Stack key={language} screenOptions={{ headerShown: false }} />;
}
