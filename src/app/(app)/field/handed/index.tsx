import { useRouter } from 'expo-router';
import { Fragment } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { ownText } from '@/ui/errors';
import { Icon } from '@/ui/icon';
import { RecordPage } from '@/ui/recordPage';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { OrderCard } from '@/workspaces/field/handedOrder/orderCard';
import { fetchHandedOrders, HANDED_DONE_DAYS } from '@/workspaces/field/handedOrders';

/** The orders that the warehouse has given to the agent: to take, to bring, and brought. */
export default function HandedOrders() {
  const { t } = useTranslation();
  const router = useRouter();
  const orders = useFresh(() => fetchHandedOrders(), { errorText: ownText });

  const sections = [
    { status: 'handed_to_expeditor', title: t('mobile.field.ho_to_receive') },
    { status: 'expeditor_received', title: t('mobile.field.ho_received') },
    { status: 'completed', title: t('mobile.field.ho_done', { days: HANDED_DONE_DAYS }) },
  ];
  return (
    <RecordPage record={orders}>
      {(all) =>
        all.length === 0 ? (
          <View style={s.empty}>
            <Icon name="truck-outline" size={44} color={colors.textMuted} />
            <Text style={kit.text}>{t('mobile.field.ho_empty')}</Text>
          </View>
        ) : (
          sections.map(({ status, title }) => {
            const rows = all.filter((order) => order.status === status);
            if (rows.length === 0) return null;
            return (
              <Fragment key={status}>
                <SectionLabel>{title}</SectionLabel>
                {rows.map((order) => (
                  <OrderCard
                    key={order.id}
                    o={order}
                    reload={orders.reload}
                    onDeliver={
                      order.steps
                        ? () => router.navigate({ pathname: '/field/handed/deliver', params: { id: order.id } })
                        : undefined
                    }
                  />
                ))}
              </Fragment>
            );
          })
        )
      }
    </RecordPage>
  );
}

const s = StyleSheet.create({ empty: { alignItems: 'center', gap: 12, paddingVertical: 48 } });
