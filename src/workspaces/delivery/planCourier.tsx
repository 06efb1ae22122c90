import { useRouter } from 'expo-router';
import { StyleSheet, Text, View } from 'react-native';
import { shareDownload } from '@/core/files';
import { Button } from '@/ui/button';
import { Toggle } from '@/ui/form';
import { decimal, joined, money } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useNow } from '@/ui/useDay';
import { useWorking } from '@/ui/working';
import { CallButton } from './courierHead';
import { minutesSince } from './couriers';
import { fileError } from './errors';
import { type DayPlanCourier, planQaimePath } from './plan';
import { useDeliveryText } from './text';

type Props = {
  c: DayPlanCourier;
  day: string;
  /** The plan is that of the current day. */
  today: boolean;
  editable: boolean;
  hide: (element: string) => boolean;
  onToggle: () => Promise<void>;
};

const PDF = 'application/pdf';
const qaimeName = (name: string | null, day: string) =>
  `qaime-${(name ?? '').replace(/[^A-Za-z0-9_]+/g, '-')}-${day}.pdf`;

/** A courier's day: how far he is, his way, where he was last, and the money on him. */
export function CourierPlanCard({ c, day, today, editable, hide, onToggle }: Props) {
  const { rt, m } = useDeliveryText();
  const router = useRouter();
  const { busy, error, run } = useAction(fileError);
  const working = useWorking();
  const ago = minutesSince(c.position?.at, useNow());
  const km = decimal(c.total_km, 1);
  const [h, min] = [Math.floor(c.total_min / 60), c.total_min % 60];
  const next = c.next_stop;
  return (
    <Panel edge={c.location_lost ? colors.danger : undefined} fill={c.location_lost ? 'red' : undefined}>
      <View style={kit.row}>
        <Text style={[kit.heading, kit.fill]}>
          {joined(c.name || '—', rt('done_of', { done: c.delivered, total: c.orders }))}
        </Text>
        {(editable || !c.active) && <Text style={kit.muted}>{rt(c.active ? 'works' : 'off_today')}</Text>}
        {editable && <Toggle title={c.name} value={c.active} onChange={() => void onToggle()} disabled={working} />}
      </View>
      {c.stops > 0 && (
        <Text style={kit.text}>
          {joined(
            h > 0 ? rt('route_len', { km, h, m: min }) : rt('route_len_min', { km, m: min }),
            c.manual && rt('manual'),
          )}
        </Text>
      )}
      {today && next && (
        <Text style={kit.text}>
          {joined(
            `${rt('next')}: ${rt('stop_n', { n: next.stop })} ${next.customer_name ?? ''}`.trimEnd(),
            next.leg_min != null && `~${next.leg_min} ${rt('min')}`,
          )}
        </Text>
      )}
      {today && (
        <Text style={c.location_lost ? kit.error : kit.muted}>
          {c.location_lost
            ? rt('loc_lost', { n: ago ?? '—' })
            : ago === null
              ? rt('no_loc')
              : rt('last_loc', { n: ago })}
        </Text>
      )}
      {!hide('field.courier_money') && (
        <Text style={kit.text}>
          {joined(
            `${rt('paid_cash')} ${money(c.cash)}`,
            `${rt('paid_card')} ${money(c.card)}`,
            c.returned > 0 && `${rt('state_returned')} ${c.returned}`,
          )}
        </Text>
      )}
      {error && <Text style={kit.error}>{error}</Text>}
      <View style={s.buttons}>
        {c.phone && !hide('button.call') && <CallButton phone={c.phone} label={rt('call')} />}
        {c.orders > 0 && !hide('button.print_waybill') && (
          <Button
            size="s"
            look="soft"
            icon="printer-outline"
            label={rt('print')}
            busy={busy !== null}
            onPress={() => run('print', () => shareDownload(planQaimePath(c.id, day), qaimeName(c.name, day), PDF))}
          />
        )}
        <Button
          size="s"
          look="soft"
          icon="cash-multiple"
          label={m('cash_btn')}
          leads
          onPress={() => router.navigate({ pathname: '/manage/delivery/cash/[id]', params: { id: c.id } })}
        />
      </View>
    </Panel>
  );
}

const s = StyleSheet.create({ buttons: { ...kit.wrap, marginTop: 2 } });
