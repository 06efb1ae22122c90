import { useRouter } from 'expo-router';
import { useEffect } from 'react';
import { useFeaturesStore } from '@/core/features';
import { onForeground } from '@/core/foreground';
import { recoverPendingPhoto } from '@/core/photo';
import { openTapped, registerForPush, registerIfAllowed, useOrderControlStore } from '@/core/push';
import { useServerStore } from '@/core/server';
import { useAuthStore } from '@/core/session';
import { startSync, stopSync } from '@/core/sync';
import { useUiLayoutStore } from '@/core/uiLayout';
import { forgetLaunchTap, launchTap, onReceived, onTap, type PushTap } from '@/platform/push';
import { useFieldInbox } from '@/workspaces/field/inbox';
import { useApprovalsStore } from '@/workspaces/manager/approvals';

const openedTaps = new Set<string>(); // the launching tap is also reported as an event, and again after each sign-in

function openTap(tap: PushTap) {
  const key = `${tap.id}|${tap.action}`;
  if (openedTaps.has(key)) return;
  openedTaps.add(key);
  openTapped(tap.data);
}

/**
 * What lives as long as a staff session: sync, push, notifications, the workspaces' switches. It is drawn once beside
 * all screens, since a layout can be on the stack twice.
 */
export function StaffSession() {
  const router = useRouter();
  const server = useServerStore((s) => s.baseUrl);
  const token = useAuthStore((s) => s.accessToken);
  const session = server && token ? `${server}|${token}` : null;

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
    const stops = [
      onTap(openTap),
      onReceived(refreshUnread),
      onForeground(refreshUnread),
      onForeground(registerIfAllowed),
    ];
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
    const inbox = useFieldInbox.getState();
    const orderControl = useOrderControlStore.getState();
    const approvals = useApprovalsStore.getState();
    useFeaturesStore.getState().reset();
    inbox.reset();
    orderControl.reset();
    approvals.reset();
    useFeaturesStore.getState().refresh();
    orderControl.refreshUnread();
    // A session is also renewed while its screens stand open: what they have shown is asked for again.
    if (inbox.items !== null) inbox.refresh();
    if (orderControl.late > 0) orderControl.refreshLate();
    if (approvals.pending > 0) approvals.refresh();
  }, [session]);

  useEffect(() => {
    const { refresh, reset } = useUiLayoutStore.getState();
    if (!session) return reset();
    refresh();
    return onForeground(refresh);
  }, [session]);

  return null;
}
