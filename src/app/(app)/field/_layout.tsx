import { Stack } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { stackScreenOptions } from '@/ui/header';

/** The titles of the screens. One that is missing here names itself once it has loaded. */
const TITLES = {
  index: 'mobile.field.title',
  '[id]': 'mobile.field.customer',
  customers: 'mobile.field.my_customers',
  new: 'mobile.field.new_action',
  pay: 'mobile.field.collect',
  payments: 'mobile.pay.mine',
  activity: 'mobile.activity.title',
  'payment-approvals': 'mobile.pay.approvals',
  deliver: 'mobile.field.confirm_delivery',
  'return-kind': 'mobile.field.kind_return',
  turnover: 'mobile.field.turnover',
  collections: 'mobile.field.collections',
  return: 'mobile.field.ret_title',
  qaytarma: 'retl.nav',
  'deposit-return': 'custpage.ret.title',
  pin: 'mobile.field.pin_title',
  'new-customer': 'mobile.field.cr_new',
  requests: 'mobile.field.tab_requests',
  stock: 'mobile.field.stock',
  order: 'mobile.field.order_new',
  map: 'custmap.title',
  settle: 'mobile.dist.settlement',
  sign: 'mobile.dist.sign_title',
  'handed/index': 'mobile.field.ho_title',
  'handed/deliver': 'mobile.field.ho_deliver_title',
  'van-sale': 'mobile.field.van_sale',
  prices: 'mobile.prices.title',
  'orders/index': 'mobile.field.my_orders',
  kassa: 'mobile.xfer.kassa',
  'kassa-send': 'mobile.xfer.send_money',
  'stock-transfers/index': 'mobile.xfer.st_title',
  'stock-transfers/new': 'mobile.xfer.st_new_title',
} as const;

export default function FieldLayout() {
  const { t } = useTranslation();
  return (
    <Stack
      screenOptions={({ route }) => ({
        ...stackScreenOptions,
        title: route.name in TITLES ? t(TITLES[route.name as keyof typeof TITLES]) : '',
      })}
    />
  );
}
