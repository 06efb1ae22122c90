import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { fmtDate, joined, serverQty } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { toneOf } from '@/ui/theme';
import { useRowAction } from '@/ui/useRecord';
import { hrErr } from '../errors';
import { type BusinessTrip, reviewTrip, TRIP_TONE, type TripAction } from '../trips';

type Rights = { writes: boolean; seesPay: boolean };

/** What can be done with a trip, in the order of its buttons. */
export function actionsOf({ status }: Pick<BusinessTrip, 'status'>, { writes, seesPay }: Rights) {
  const [asked, agreed] = [status === 'pending', status === 'approved'];
  const actions: [TripAction | 'pay', boolean][] = [
    ['reject', writes && asked],
    ['approve', writes && asked],
    ['complete', writes && agreed],
    ['cancel', asked || (writes && agreed)],
    ['pay', seesPay && (agreed || status === 'completed')],
  ];
  return actions.flatMap(([action, offered]) => (offered ? [action] : []));
}

const PLAIN = { look: 'line', tone: 'grey' } as const;
const BUTTONS = {
  reject: { label: 'mobile.hr2.reject', look: 'soft', tone: 'red' },
  approve: { label: 'mobile.hr2.approve', tone: 'green' },
  complete: { label: 'mobile.hr2.w.complete' },
  cancel: { label: 'mobile.hr2.w.cancel_trip', ...PLAIN },
  pay: { label: 'mobile.hr2.w.pay', look: 'soft' },
} as const;

export const daysOfTrip = ({ start_date, end_date }: Pick<BusinessTrip, 'start_date' | 'end_date'>) =>
  `${fmtDate(start_date)} → ${fmtDate(end_date)}`;

export const TripStatusPill = ({ status }: { status: string }) => (
  <Pill label={codeText('mobile.hr2.w.trip_status.', status)} tone={toneOf(TRIP_TONE, status)} />
);

type Props = Rights & { of: BusinessTrip /** Loads the list again. */; reload: () => unknown };

export function TripCard({ of, reload, ...rights }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const { busy, act } = useRowAction(reload, { title: t('mobile.hr2.action_failed'), errorText: hrErr, row: of });
  const press = async (action: TripAction | 'pay') => {
    if (action === 'pay') return router.navigate({ pathname: '/manage/hr/trips/pay', params: { id: of.id } });
    const question = { title: `№ ${of.trip_no}`, message: t('mobile.hr2.w.confirm_cancel') };
    if (action === 'cancel' && !(await ask({ ...question, yes: t('common.yes'), no: t('common.no'), danger: true })))
      return;
    await act(action, () => reviewTrip(of, action));
  };
  const actions = actionsOf(of, rights);
  return (
    <Panel title={joined(of.trip_no, of.employee_name)}>
      <TripStatusPill status={of.status} />
      <Text style={kit.text}>
        {joined(of.destination, codeText('mobile.hr2.w.trip_types.', of.trip_type), of.purpose)}
      </Text>
      <Text style={kit.muted}>{joined(daysOfTrip(of), `${t('mobile.hr2.w.days')}: ${serverQty(of.total_days)}`)}</Text>
      {!!of.review_notes && <Text style={kit.muted}>{of.review_notes}</Text>}
      {actions.length > 0 && (
        <View style={kit.wrap}>
          {actions.map((action) => {
            const { label, ...look } = BUTTONS[action];
            return (
              <Button
                key={action}
                size="s"
                {...look}
                label={t(label)}
                busy={busy === action}
                disabled={busy !== null && action !== 'pay'}
                onPress={() => press(action)}
              />
            );
          })}
        </View>
      )}
    </Panel>
  );
}
