import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { openWhatsApp, telUrl } from '@/core/phone';
import { codeText } from '@/i18n/codeText';
import { openLink } from '@/platform/links';
import { Button } from '@/ui/button';
import { tell } from '@/ui/dialog';
import { fmtDate, fmtDateTime, joined } from '@/ui/format';
import type { IconName } from '@/ui/icon';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import { useRowAction } from '@/ui/useRecord';
import { avtoErr } from '../errors';
import { km } from '../numbers';
import { openSms, vehicleName } from '../serviceKit';
import type { ContactChannel } from '../serviceOrders';
import { type AvtoReminder, isReminderOpen, reminderDismiss, reminderSent } from '../servicePlan';

const CHANNELS: [ContactChannel, IconName][] = [
  ['whatsapp', 'whatsapp'],
  ['sms', 'message-text-outline'],
  ['call', 'phone-outline'],
];

type Props = { reminder: AvtoReminder; reload: () => unknown };

/** A car that is due for a service, and the ways to bring it in. */
export function ReminderCard({ reminder, reload }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const { busy, act } = useRowAction(reload, {
    title: t('common.error'),
    row: reminder,
    errorText: avtoErr,
  });
  const { id, title, status, vehicle, customer, days_left, due_soon, due_km, estimated_km, sent_at } = reminder;
  const phone = customer?.phone;
  /** Nobody is reached when no app has opened, so the reminder stays open. */
  const contact = async (channel: ContactChannel) => {
    const text = t('svcA.reminder_msg', { name: customer?.name ?? '', car: vehicleName(vehicle), what: title });
    const opened = { whatsapp: openWhatsApp, sms: openSms, call: (to: string) => openLink(telUrl(to)) }[channel];
    if (!(await opened(phone ?? '', text))) return tell(t('svcA.app_not_opened'));
    await act(channel, () => reminderSent(reminder, channel));
  };
  const book = () =>
    router.navigate({
      pathname: '/avto/service/booking',
      params: {
        ...{ reminder: id, vehicle: vehicle?.id ?? '', customer: customer?.id ?? '' },
        ...{ name: customer?.name ?? '', phone: phone ?? '', plate: vehicle?.plate ?? '', what: title },
      },
    });
  const isLate = days_left !== null && days_left < 0;
  const ink = isLate ? colors.danger : due_soon ? colors.warning : colors.textMuted;
  return (
    <Panel edge={due_soon ? TINT.orange.fg : undefined}>
      <View style={s.head}>
        <Text style={[kit.title, s.title]}>{title}</Text>
        {days_left !== null && (
          <Text style={[kit.strong, { color: ink }]}>{t('svcA.days_left_n', { n: days_left })}</Text>
        )}
      </View>
      {vehicle && <Text style={kit.text}>{vehicleName(vehicle)}</Text>}
      <Text style={kit.muted}>
        {joined(
          customer?.name,
          phone,
          !!due_km && km(due_km),
          !!estimated_km && t('svcA.est_km', { n: km(estimated_km) }),
          reminder.due_date && fmtDate(reminder.due_date),
        )}
      </Text>
      <View style={kit.wrap}>
        <Pill label={codeText('svcA.src_', reminder.source)} tone="grey" />
        {status !== 'open' && <Pill label={codeText('svcA.rs_', status)} tone="teal" />}
      </View>
      {sent_at && (
        <Text style={kit.muted}>
          {t('svcA.sent_at', {
            ch: reminder.sent_channel ? codeText('svcA.ch_', reminder.sent_channel) : '',
            at: fmtDateTime(sent_at),
          })}
        </Text>
      )}
      {isReminderOpen(reminder) && !!phone && (
        <View style={s.buttons}>
          {CHANNELS.map(([channel, icon]) => (
            <Button
              key={channel}
              size="s"
              look="soft"
              tone={channel === 'whatsapp' ? 'green' : 'purple'}
              icon={icon}
              label={t(`svcA.ch_${channel}`)}
              busy={busy === channel}
              disabled={busy !== null}
              onPress={() => contact(channel)}
              style={s.channel}
            />
          ))}
        </View>
      )}
      {isReminderOpen(reminder) && (
        <View style={s.buttons}>
          <Button label={t('svcA.book')} disabled={busy !== null} onPress={book} style={s.button} />
          <Button
            look="line"
            label={t('svcA.dismiss')}
            busy={busy === 'dismiss'}
            disabled={busy !== null}
            onPress={() => act('dismiss', () => reminderDismiss(id))}
            style={s.button}
          />
        </View>
      )}
    </Panel>
  );
}

const s = StyleSheet.create({
  head: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', columnGap: 12 },
  title: { flexGrow: 1, flexBasis: 180 },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  channel: { flexGrow: 1 },
  button: { flexGrow: 1, flexBasis: 110 },
});
