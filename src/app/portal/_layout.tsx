import { Redirect, Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { usePortalStore } from '@/core/portal';
import { useServerStore } from '@/core/server';
import { useAuthStore } from '@/core/session';
import { manageStackOptions } from '@/ui/header';

export default function PortalLayout() {
  const server = useServerStore((s) => s.baseUrl);
  const staff = useAuthStore((s) => s.accessToken);
  const customer = usePortalStore((s) => s.token);
  useTranslation(); // another language draws all screens anew
  if (!server) return <Redirect href="/connect" />;
  if (!customer) return <Redirect href={staff ? '/' : '/login'} />;
  return <Stack screenOptions={manageStackOptions} />;
}
