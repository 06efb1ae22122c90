import { type Href, Stack, useRouter } from 'expo-router';
import type { ParseKeys } from 'i18next';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { HeaderSquare, manageStackOptions } from '@/ui/header';
import type { IconName } from '@/ui/icon';

/** What each screen is called; the others take the name of what they show. */
const TITLES: Record<string, ParseKeys> = {
  index: 'mobile.avto.title',
  cars: 'avto.board_title',
  import: 'avto.import_title',
  approvals: 'salesA.approvals_title',
  dashboard: 'lifeA.dash_title',
  'car/stage': 'mobile.avto.change_stage',
  'car/cost': 'avto.add_cost',
  'car/new': 'avto.buy_car',
  'car/edit': 'avto.edit_car',
  'car/scrap': 'mobile.avto2.scrap_title',
  'shipment/new': 'avto.new_shipment',
  settings: 'avto.settings_title',
  scrap: 'lifeA.scrap_list',
  'used-parts': 'lifeA.used_title',
  'sales/index': 'salesA.leads_title',
  'sales/drives': 'salesA.test_drives',
  'sales/deals': 'salesA.deals_title',
  'sales/lead/new': 'salesA.new_lead',
  'sales/drive/new': 'salesA.book_test_drive',
  'sales/deal/new': 'salesA.new_deal',
  'service/index': 'svcA.plan_title',
  'service/reception': 'mobile.avto.tab_reception',
  'service/orders': 'svcA.orders_title',
  'service/job': 'svcA.add_job',
  'service/part': 'svcA.part',
  'service/sign': 'svcA.reception_act',
  'service/booking': 'svcA.booking',
  'service/reminders': 'svcA.reminders_title',
  'service/setup': 'svcA.setup_title',
  'service/bay': 'svcA.bays_title',
  'service/job-type': 'svcA.job',
  'service/settings': 'svcA.settings_title',
  'service/booking-settings': 'lifeA.booking_title',
  'mechanic/index': 'mobile.avto.my_jobs',
  'parts/index': 'partsA.catalog_title',
  'parts/counter': 'partsA.counter_title',
  'parts/stock': 'partsA.stock_title',
  'parts/order': 'mobile.avto.tab_p_order',
  'parts/new': 'partsA.new_part',
  'parts/edit': 'mobile.avto2.edit_part',
  'parts/import': 'partsA.import',
  'parts/link': 'partsA.link_title',
  'parts/history': 'mobile.avto2.history',
};

type HeadButton = { perm: string; icon: IconName; label: ParseKeys; href: string };
const BUTTONS: Record<string, HeadButton> = {
  'service/index': {
    perm: 'avto.service',
    icon: 'cog-outline',
    label: 'mobile.avto2.setup',
    href: '/avto/service/setup',
  },
  'parts/index': {
    perm: 'avto.parts',
    icon: 'file-upload-outline',
    label: 'mobile.avto2.import_short',
    href: '/avto/parts/import',
  },
  'parts/stock': { perm: 'avto.parts', icon: 'recycle', label: 'mobile.avto2.used', href: '/avto/used-parts' },
};

function HeaderButton({ perm, icon, label, href }: HeadButton) {
  const { t } = useTranslation();
  const router = useRouter();
  const claims = useAuthStore((s) => s.claims);
  if (!hasPerm(claims, perm)) return null;
  return <HeaderSquare icon={icon} label={t(label)} onPress={() => router.navigate(href as Href)} />;
}

export default function AvtoLayout() {
  const { t } = useTranslation();
  const titleOf = (name: string) => (TITLES[name] ? t(TITLES[name]).replace(/^\+\s*/, '') : ''); // as on its button
  return (
    <Stack
      screenOptions={({ route: { name } }) => ({
        ...manageStackOptions,
        title: titleOf(name),
        ...(BUTTONS[name] && { headerRight: () => <HeaderButton {...BUTTONS[name]} /> }),
      })}
    />
  );
}
