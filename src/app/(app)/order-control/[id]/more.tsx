import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, Text } from 'react-native';
import { ErrorLine } from '@/ui/errorLine';
import { PageScroll } from '@/ui/pageScroll';
import { MenuGroup, MenuRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { type ReorderCustomer, saveReorderSettings } from '@/workspaces/manager/orderControl';
import { OfCustomer, useChange } from '@/workspaces/manager/orderControl/form';

function More({ customer }: { customer: ReorderCustomer }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { customer_id: id, settings } = customer;
  const { may, saving, error, save } = useChange(id, 'customers.reorder.edit');
  const on = settings.alert_enabled;
  return (
    <PageScroll>
      <Text style={kit.heading}>{customer.name}</Text>
      <MenuGroup>
        <MenuRow
          first
          icon={on ? 'bell-off-outline' : 'bell-ring-outline'}
          tint={on ? 'red' : 'green'}
          title={t(on ? 'mobile.oc.close_alert' : 'mobile.oc.open_alert')}
          subtitle={on ? t('mobile.oc.close_alert_hint') : undefined}
          right={saving && <ActivityIndicator size="small" color={colors.primary} />}
          disabled={!may || saving}
          onPress={() => save(() => saveReorderSettings(id, { alert_enabled: !on }))}
        />
        <MenuRow
          icon="calendar-edit"
          tint="purple"
          title={t('mobile.oc.change_interval')}
          disabled={saving}
          onPress={() => router.navigate({ pathname: '/order-control/[id]/interval', params: { id } })}
        />
      </MenuGroup>
      {error && <ErrorLine text={error} />}
    </PageScroll>
  );
}

export default function MoreScreen() {
  return <OfCustomer again>{(customer) => <More customer={customer} />}</OfCustomer>;
}
