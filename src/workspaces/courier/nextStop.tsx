import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { DragList } from '@/ui/dragList';
import { ErrorLine } from '@/ui/errorLine';
import { decimal, uom } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { useNow } from '@/ui/useDay';
import { type RouteStop, setMyRouteOrder } from './calls';
import { openNavigation } from './navigate';

type Props = {
  stops: readonly RouteStop[];
  busy: boolean;
  onRecalc: () => Promise<unknown>;
  onSaved: () => Promise<unknown>;
};

const two = (n: number) => String(n).padStart(2, '0');
const nameOf = (stop: RouteStop) => stop.customer_name ?? stop.doc_no;

/** The next door: how far it is, when the courier gets there, and the order of the doors behind it. */
export function NextStop({ stops, busy, onRecalc, onSaved }: Props) {
  const { t } = useTranslation();
  const now = useNow();
  const [order, setOrder] = useState<readonly RouteStop[] | null>(null);
  const saving = useAction();
  if (order) {
    const save = async () => {
      const saved = await saving.run('save', () => setMyRouteOrder(order.map(({ id }) => id)));
      if (!saved) return;
      setOrder(null);
      await onSaved();
    };
    return (
      <Panel title={t('mobile.route.reorder_title')}>
        <Text style={kit.muted}>{t('mobile.route.reorder_hint')}</Text>
        <DragList
          items={order}
          keyOf={(stop) => stop.id}
          nameOf={nameOf}
          onChange={setOrder}
          row={(stop, place) => (
            <Text style={kit.strong} numberOfLines={2}>
              {`${place}. ${nameOf(stop)}`}
            </Text>
          )}
        />
        {saving.error && <ErrorLine text={saving.error} />}
        <Button label={t('mobile.route.save_order')} busy={saving.busy !== null} onPress={save} />
        <Button look="line" label={t('mobile.ui.cancel')} onPress={() => setOrder(null)} />
      </Panel>
    );
  }
  const [next] = stops;
  if (!next) return null;
  const leg =
    next.leg_km != null && `${decimal(next.leg_km, 1)} ${uom('km')} · ~${next.leg_min ?? '?'} ${t('mobile.route.min')}`;
  const arrival = next.leg_min != null && new Date(now + next.leg_min * 60_000);
  return (
    <Panel>
      <Text style={kit.heading}>{[`${next.stop ?? 1}. ${nameOf(next)}`, leg].filter(Boolean).join(' · ')}</Text>
      {arrival && (
        <Text style={kit.muted}>
          {t('mobile.route.arrive', { time: `${two(arrival.getHours())}:${two(arrival.getMinutes())}` })}
        </Text>
      )}
      <View style={kit.wrap}>
        <Button
          icon="navigation-variant-outline"
          label={t('mobile.route.nav_full')}
          leads
          onPress={() => openNavigation(next.lat, next.lng, next.address)}
        />
        {stops.length > 1 && (
          <Button look="soft" icon="sort" label={t('mobile.route.reorder')} onPress={() => setOrder(stops)} />
        )}
        <Button look="soft" icon="refresh" label={t('mobile.route.recalc')} disabled={busy} onPress={onRecalc} />
      </View>
    </Panel>
  );
}
