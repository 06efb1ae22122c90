import { Redirect, Stack, useSegments } from 'expo-router';
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { usePortalStore } from '@/core/portal';
import { useServerStore } from '@/core/server';
import { useAuthStore } from '@/core/session';
import { manageStackOptions } from '@/ui/header';
import { loadMe } from '@/workspaces/portal/session';

const TITLES = {
  index: 'portal.title',
  password: 'portal.set_secret_title',
  account: 'mobile.mgmt.account',
  stock: 'mobile.portal.stock',
  'orders/index': 'portal.tab_orders',
  'orders/[id]': 'portal.order',
  'orders/new': 'portal.tab_new_order',
  invoices: 'portal.tab_debt',
  'users/index': 'portal.tab_users',
  'users/new': 'portal.new_user',
  'cars/index': 'portal.my_cars',
  'cars/book': 'portal.book_service',
} as const;

export default function PortalLayout() {
  const { t } = useTranslation(); // another language draws all screens anew
  const server = useServerStore((s) => s.baseUrl);
  const staff = useAuthStore((s) => s.accessToken);
  const customer = usePortalStore((s) => s.token);
  const me = usePortalStore((s) => s.me);
  const isChanging = useSegments().at(-1) === 'password';
  const isMissing = customer !== null && me === null;
  useEffect(() => {
    if (isMissing) loadMe().catch(() => {}); // the home asks again
  }, [isMissing]);

  if (!server) return <Redirect href="/connect" />;
  if (!customer) return <Redirect href={staff ? '/' : '/login'} />;
  if (me?.must_change_password && !isChanging) return <Redirect href="/portal/password" />;
  return (
    <Stack
      screenOptions={({ route }) => ({
        ...manageStackOptions,
        title: route.name in TITLES ? t(TITLES[route.name as keyof typeof TITLES]) : '', // a car names its page itself
        headerShown: route.name !== 'index',
      })}
    />
  );
}
