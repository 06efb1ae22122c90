import { type ErrorBoundaryProps, Stack } from 'expo-router';
import { StatusBar } from 'expo-status-bar';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { enableScreens } from 'react-native-screens';
import { installCrashGuard, setCrashListener } from '@/core/crash';
import { getDb } from '@/core/db';
import { usePortalStore } from '@/core/portal';
import { releaseIfSignedOut } from '@/core/push';
import { useServerStore } from '@/core/server';
import { useAuthStore } from '@/core/session';
import { initI18n } from '@/i18n/i18n';
import { AlertHost } from '@/platform/alert';
import { KeyboardProvider } from '@/platform/keyboard';
import { hideSplash, keepSplash } from '@/platform/splash';
import { CrashReport } from '@/ui/crashReport';
import { kit } from '@/ui/styles';
import { BY_HAND } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { StaffSession } from '@/workspaces/home/staffSession';

enableScreens(false);
keepSplash();
installCrashGuard();

export function ErrorBoundary({ error, retry }: ErrorBoundaryProps) {
  const { t } = useTranslation();
  return (
    <CrashReport
      title={t('common.error', { defaultValue: 'Something went wrong' })}
      error={error}
      action={t('mobile.home.retry', { defaultValue: 'Try again' })}
      onAction={retry}
    />
  );
}

/** Each screen fails by itself: the others stay, and trying again draws it where it was. */
export const unstable_settings = { screenErrorBoundary: ErrorBoundary };

function CrashOverlay({ error, onClose }: { error: Error; onClose: () => void }) {
  const { t } = useTranslation();
  return (
    <CrashReport
      overlay
      title={t('common.error', { defaultValue: 'Something went wrong' })}
      error={error}
      action={t('mobile.ui.close', { defaultValue: 'Close' })}
      onAction={onClose}
    />
  );
}

export default function RootLayout() {
  const [textsReady, setTextsReady] = useState(false);
  const [crash, setCrash] = useState<Error | null>(null);
  const sessionReady = useAuthStore((s) => s.hydrated);
  const portalReady = usePortalStore((s) => s.hydrated);
  const serverReady = useServerStore((s) => s.hydrated);
  useEffect(() => {
    getDb().catch(() => {}); // whoever needs the database gets the failure
    initI18n()
      .catch(() => {}) // Azerbaijani is there in any case
      .then(() => setTextsReady(true));
    useAuthStore.getState().restore();
    usePortalStore.getState().restore();
    useServerStore.getState().restore();
    setCrashListener(setCrash);
    return () => setCrashListener(null);
  }, []);

  useEffect(() => {
    if (sessionReady && serverReady) releaseIfSignedOut();
  }, [sessionReady, serverReady]);

  const ready = textsReady && sessionReady && portalReady && serverReady;
  useEffect(() => {
    if (ready) hideSplash();
  }, [ready]);
  if (!ready) return null;

  return (
    <SafeAreaProvider>
      <KeyboardProvider>
        <StatusBar style="dark" />
        <View {...BY_HAND} style={kit.fill}>
          <Stack screenOptions={{ headerShown: false, contentStyle: { backgroundColor: colors.bg } }}>
            <Stack.Screen name="(auth)" />
            <Stack.Screen name="(app)" />
            <Stack.Screen name="portal" />
          </Stack>
        </View>
        <StaffSession />
        {crash && <CrashOverlay error={crash} onClose={() => setCrash(null)} />}
        <AlertHost />
      </KeyboardProvider>
    </SafeAreaProvider>
  );
}
