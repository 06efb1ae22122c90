import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { serverNow } from '@/core/api';
import { Button } from '@/ui/button';
import { Figure, Figures } from '@/ui/figure';
import { joined, NONE, serverQty, uom } from '@/ui/format';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { usePoll } from '@/ui/usePoll';
import { mfgErr } from '@/workspaces/manufacturing/errors';
import { Machine, OrderProgress, STATE_TONE } from '@/workspaces/manufacturing/floorLive';
import { useOpenOrder } from '@/workspaces/manufacturing/openOrder';
import { fetchFloorLive } from '@/workspaces/manufacturing/shopfloor';

const EVERY = 15_000;
/** With the server's time of the answer, from which the jobs' times are counted. */
const load = async () => ({ live: await fetchFloorLive(), now: serverNow() });

/** What the whole shop floor does right now. */
export default function FloorLiveScreen() {
  const { t } = useTranslation();
  const open = useOpenOrder();
  const fresh = useFresh(load, { errorText: mfgErr });
  usePoll(fresh, EVERY);
  const { data, error, refreshing, reload } = fresh;
  if (!data) return <PageState error={error} onRetry={() => reload()} />;

  const { counts, receipts_pending: pending, machines, orders } = data.live;
  return (
    <PageScroll error={error} refreshing={refreshing} onRefresh={() => reload(true)}>
      <Figures across={3}>
        {(['working', 'paused', 'idle'] as const).map((state) => (
          <Figure
            key={state}
            label={t(`mobile.mfg2.floor3.live.state_${state}`)}
            value={String(counts[state])}
            fill={STATE_TONE[state]}
            size={26}
          />
        ))}
      </Figures>
      {pending.length > 0 && (
        <Panel title={t('mobile.mfg2.floor3.live.receipts')} edge={TINT.blue.fg} gap={12}>
          {pending.map((one) => (
            <View key={one.po_id} style={{ gap: 6 }}>
              <Text style={kit.strong}>{joined(one.po_no, one.product_name || NONE)}</Text>
              <Text style={kit.muted}>
                {t('mobile.mfg2.floor3.live.to_receive', { qty: serverQty(one.to_receive_qty), uom: uom(one.uom) })}
              </Text>
              {open(one.po_id) && (
                <Button tone="blue" leads label={t('mobile.mfg2.floor3.live.receive_btn')} onPress={open(one.po_id)} />
              )}
            </View>
          ))}
        </Panel>
      )}
      {machines.map((one) => (
        <Machine key={one.work_center_id} machine={one} now={data.now} open={open} />
      ))}
      <Panel title={t('mobile.mfg2.floor3.live.orders')} gap={14}>
        {orders.length === 0 && <Text style={kit.muted}>{t('mobile.mfg2.floor3.live.no_orders')}</Text>}
        {orders.map((one) => (
          <OrderProgress key={one.po_id} order={one} onPress={open(one.po_id)} />
        ))}
      </Panel>
    </PageScroll>
  );
}
