import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { useMenuAllowed } from '@/core/access';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { FormSection } from '@/ui/form';
import { joined, money, serverQty } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { InnerRow } from '@/ui/innerRow';
import { sumMoney } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import type { useFresh } from '@/ui/useFresh';
import type { Bom } from '../boms';
import type { Routing } from '../routings';

type Props = { bom: Bom; list: ReturnType<typeof useFresh<Routing[]>> };

/** By which operations the recipe's product is made. */
export function BomRoutings({ bom, list }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const plans = useAuthStore(({ claims }) => hasPerm(claims, 'manufacturing.plan', 'bom.update', 'bom.create'));
  const opens = useMenuAllowed()('/manufacturing/routings');
  const params = { id: 'new', product_id: bom.product_id, bom_id: bom.id };
  return (
    <FormSection icon="transit-connection-variant" title={t('mobile.mfg2.pln.bom.tab.routing')}>
      {!list.data && <PageState inline error={list.error} onRetry={() => list.reload()} />}
      {list.data?.length === 0 && <Text style={kit.muted}>{t('mobile.mfg2.pln.routing.none')}</Text>}
      {list.data?.map((routing, i) => (
        <InnerRow
          key={routing.id}
          first={i === 0}
          title={joined(
            routing.name + (routing.is_default ? ` (${t('mobile.mfg2.pln.routing.default')})` : ''),
            routing.bom_id !== bom.id && t('mobile.mfg2.pln.routing.product_level'),
          )}
          sub={joined(
            t('mobile.mfg2.w3.ops_n', { count: routing.operations.length }),
            `${serverQty(routing.total_minutes)} ${t('mobile.mfg2.pln.routing.min')}`,
            money(sumMoney([routing.labor_cost, routing.machine_cost])),
          )}
          right={opens && <Icon name="chevron-right" size={22} color={colors.textMuted} />}
          onPress={
            opens
              ? () => router.navigate({ pathname: '/manufacturing/routings/[id]', params: { id: routing.id } })
              : undefined
          }
        />
      ))}
      {plans && (
        <Button
          look="soft"
          tone="grey"
          icon="plus"
          leads
          label={t('mobile.mfg2.pln.routing.create_for_bom')}
          onPress={() => router.navigate({ pathname: '/manufacturing/routings/[id]', params })}
        />
      )}
    </FormSection>
  );
}
