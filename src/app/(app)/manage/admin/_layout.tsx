import { Stack } from 'expo-router';
import type { ParseKeys } from 'i18next';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

const TITLES: Record<string, ParseKeys> = {
  index: 'mobile.modules.admin',
  audit: 'mobile.mgmt.hub_admin_audit',
  sms: 'mobile.mgmt.hub_admin_sms',
  'api-keys': 'mobile.mgmt.hub_admin_api-keys',
  backup: 'mobile.mgmt.hub_admin_backup',
  settings: 'mobile.settings_form.title',
  gifts: 'mobile.admin_extra.hub_gifts',
  'gift-reason': 'mobile.admin_extra.gift_reason',
  fiscal: 'mobile.admin_extra.hub_fiscal',
};

/** The lists without a title here have a stack of their own with its header. */
export default function AdminLayout() {
  const { t } = useTranslation();
  return (
    <Stack
      screenOptions={({ route: { name } }) =>
        TITLES[name] ? { ...manageStackOptions, title: t(TITLES[name]) } : { headerShown: false }
      }
    />
  );
}
