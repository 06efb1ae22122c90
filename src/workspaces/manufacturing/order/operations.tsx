import { router } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { joined, money, NONE, serverQty, unbroken } from '@/ui/format';
import { ListField } from '@/ui/listField';
import { Notice } from '@/ui/notice';
import { sumMoney, sumQty } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { setOrderRouting } from '../productionOrders';
import { fetchRoutings } from '../routings';
import type { BlockProps } from './actions';
import { Operation } from './operation';
import { hasStarted, isLeft } from './operationRules';
import { isOpen, isWorking } from './rules';

/** By which routing an order is made; another one can be applied until its work begins. */
export function OrderRouting({ order, busy, act }: BlockProps) {
  const { t } = useTranslation();
  const claims = useAuthStore((session) => session.claims);
  const list = useFresh(() => fetchRoutings({ product_id: order.product_id }), { question: order.product_id });
  const routings = list.data?.filter(({ active }) => active);
  const [picked, pick] = useState(order.routing_id);
  const chosen = routings?.find(({ id }) => id === picked);
  const started = hasStarted(order.operations);
  const edits =
    isOpen(order) && !started && !order.isPartial && hasPerm(claims, 'production_order.create', 'manufacturing.plan');
  const hint = edits
    ? 'mobile.mfg2.ord.ops.routing_hint'
    : started
      ? 'mobile.mfg2.ord.ops.routing_locked'
      : !isOpen(order) && 'mobile.mfg2.ord.ops.routing_closed';
  const title = t('mobile.mfg2.ord.ops.routing');
  const byItself = t('mobile.mfg2.ord.ops.routing_default');
  const { product_id, bom_id } = order;
  return (
    <Panel title={title}>
      {edits ? (
        <>
          <ListField
            list={list}
            title={title}
            icon="transit-connection-variant"
            options={[
              { id: null, label: byItself },
              ...(routings ?? []).map(({ id, name, is_default }) => ({
                id,
                label: is_default ? `${name} (${t('mobile.mfg2.ord.ops.routing_is_default')})` : name,
              })),
            ]}
            selectedId={routings ? (chosen?.id ?? null) : undefined}
            onSelect={pick}
            placeholder={NONE}
          />
          <Button
            tone="blue"
            label={t('mobile.mfg2.ord.ops.routing_apply')}
            busy={busy === 'routing'}
            disabled={!routings}
            onPress={() => act('routing', ({ id }) => setOrderRouting(id, chosen?.id ?? null))}
          />
        </>
      ) : (
        <Text style={kit.strong}>{routings ? (chosen?.name ?? byItself) : (list.error ?? NONE)}</Text>
      )}
      {hint && <Text style={kit.muted}>{t(hint)}</Text>}
      {routings?.length === 0 && bom_id && hasPerm(claims, 'manufacturing.plan', 'bom.update', 'bom.create') && (
        <Button
          look="soft"
          tone="grey"
          icon="plus"
          label={t('mobile.mfg2.ord.ops.routing_create')}
          onPress={() =>
            router.navigate({ pathname: '/manufacturing/routings/[id]', params: { id: 'new', product_id, bom_id } })
          }
        />
      )}
    </Panel>
  );
}

/** The operations of an order, which the office can finish in the shop floor's place. */
export function Operations(block: BlockProps) {
  const { t } = useTranslation();
  const { order } = block;
  const all = order.operations;
  if (order.isPartial) {
    return (
      <Panel title={t('mobile.mfg2.ord.ops.title')}>
        <Notice tone="orange" text={t('mobile.common.not_reloaded')} />
      </Panel>
    );
  }
  const minutes = (label: string, part: 'planned_minutes' | 'work_min' | 'downtime_min') =>
    `${label} ${serverQty(sumQty(all.map((one) => one[part])))}`;
  const cost = (label: string, part: 'labor_cost' | 'machine_cost') =>
    `${label} ${money(sumMoney(all.map((one) => one[part])))}`;
  return (
    <Panel title={t('mobile.mfg2.ord.ops.title')}>
      {all.length === 0 && <Text style={kit.muted}>{t('mobile.mfg2.ord.ops.empty')}</Text>}
      {all.map((step) => (
        <Operation key={step.id} step={step} {...block} />
      ))}
      {all.length > 0 && (
        <View style={[kit.divided, { gap: 4, paddingTop: 10 }]}>
          <Text style={kit.strong}>{t('mobile.mfg2.ord.cost.total')}</Text>
          <Text style={kit.muted}>
            {unbroken(
              joined(
                minutes(t('mobile.mfg2.ord.ops.planned_min'), 'planned_minutes'),
                minutes(t('mobile.mfg2.ord.ops.actual_min'), 'work_min'),
                minutes(t('mobile.mfg2.ord.ops.downtime_min'), 'downtime_min'),
              ),
            )}
          </Text>
          <Text style={kit.muted}>
            {unbroken(
              joined(
                cost(t('mobile.mfg2.ord.ops.labor_cost'), 'labor_cost'),
                cost(t('mobile.mfg2.ord.ops.machine_cost'), 'machine_cost'),
              ),
            )}
          </Text>
        </View>
      )}
      {!isWorking(order) && all.some(isLeft) && <Text style={kit.muted}>{t('mobile.mfg2.ord.ops.release_first')}</Text>}
    </Panel>
  );
}
