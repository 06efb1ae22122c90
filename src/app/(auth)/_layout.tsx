import { Redirect, Stack, useSegments } from 'expo-router';
import { usePortalStore } from '@/core/portal';
import { useServerStore } from '@/core/server';
import { useAuthStore } from '@/core/session';

export default function AuthLayout() {
  const server = useServerStore((s) => s.baseUrl);
  const staff = useAuthStore((s) => s.accessToken);
  const customer = usePortalStore((s) => s.token);
  const connecting = useSegments().at(-1) === 'connect';

  if (!connecting) {
    if (!server) return <Redirect href="/connect" />;
    if (staff) return <Redirect href="/" />;
    if (customer) return <Redirect href="/portal" />;
  }
  return <Stack screenOptions={{ headerShown: false }} />;
}
