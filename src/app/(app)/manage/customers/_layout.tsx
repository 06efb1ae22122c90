import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

const TITLES = {
  index: 'mobile.modules.customers',
  list: 'nav.customers',
  receivables: 'receivables.title',
  'assignments/index': 'mobile.cust2.assignments',
  'assignments/[id]': 'mobile.cust2.expeditor',
  '[id]': 'customers.profile_title',
  new: 'mobile.customers_form.new_title',
  'portal-invite': 'mobile.portal.invite_title',
  'edit/[id]': 'mobile.customers_form.edit_title',
  'prices/[id]': 'mobile.prices.title',
  'price-lists/index': 'mobile.prices.lists_title',
  'price-lists/[id]': 'mobile.prices.lists_title',
  import: 'mobile.cust3.imp.title',
  requests: 'custreq.title',
  'opening-debt/[id]': 'mobile.cust3.od.title',
  'opening-advances/index': 'mobile.cust3.oa.title',
  'opening-advances/new': 'mobile.cust3.oa.new',
  'opening-advances/[id]': 'mobile.cust3.oa.doc_title',
} as const;

export default function CustomersLayout() {
  const { t } = useTranslation();
  return (
    <Stack
      screenOptions={({ route }) => ({
        ...manageStackOptions,
        title: t(TITLES[route.name as keyof typeof TITLES]),
      })}
    />
  );
}
