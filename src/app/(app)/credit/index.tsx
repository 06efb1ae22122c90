import { useTranslation } from 'react-i18next';
import { Hub } from '@/ui/hub';

const SETUP = ['credit.setup', 'credit.view_profit'];

export default function CreditHub() {
  const { t } = useTranslation();
  return (
    <Hub
      items={[
        {
          href: '/credit/day-report',
          icon: 'calendar-check-outline',
          title: t('mobile.kredit4.hub.day_report'),
          perms: ['credit.view_profit'],
        },
        {
          href: '/credit/list',
          icon: 'account-cash-outline',
          title: t('mobile.kredit4.hub.list'),
          perms: ['credit.sell', 'credit.view_profit'],
        },
        {
          href: '/credit/settlements',
          icon: 'bank-transfer-in',
          title: t('mobile.kredit4.hub.settlements'),
          perms: SETUP,
        },
        { href: '/credit/partners', icon: 'bank-outline', title: t('mobile.kredit4.hub.partners'), perms: SETUP },
        {
          href: '/credit/settings',
          icon: 'cog-outline',
          title: t('mobile.kredit4.hub.settings'),
          perms: ['credit.setup'],
        },
      ]}
    />
  );
}
