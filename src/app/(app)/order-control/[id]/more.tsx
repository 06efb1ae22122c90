import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, Text } from 'react-native';
import { PageScroll } from '@/ui/pageScroll';
import { MenuGroup, MenuRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { type ReorderCustomer, saveReorderSettings } from '@/workspaces/manager/orderControl';
import { type Change, OfCustomer } from '@/workspaces/manager/orderControl/form';

function More({ customer, change }: { customer: ReorderCustomer; change: Change }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { customer_id: id, settings } = customer;
  const { record, may, save } = change;
  const saving = record.busy !== null;
  const on = settings.alert_enabled;
  return (
    <PageScroll error={record.refusal}>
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
    </PageScroll>
  );
}

export default function MoreScreen() {
  return (
    <OfCustomer focus perm="customers.reorder.edit">
      {(customer, change) => <More customer={customer} change={change} />}
    </OfCustomer>
  );
}
