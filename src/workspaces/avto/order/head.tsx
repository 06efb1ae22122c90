import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { openWhatsApp, telUrl } from '@/core/phone';
import { codeText } from '@/i18n/codeText';
import { openLink } from '@/platform/links';
import { Button } from '@/ui/button';
import { tell } from '@/ui/dialog';
import { fmtDateTime, joined, moneyPlain } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { Panel } from '@/ui/panel';
import { Square } from '@/ui/square';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import { km } from '../numbers';
import { CarLines } from '../service/carLines';
import { StagePill } from '../service/pills';
import { siteUrl, vehicleName } from '../serviceKit';
import type { AvtoWorkOrder } from '../serviceOrders';
import type { Act } from './jobs';

type Props = { order: AvtoWorkOrder };

/** What is written waits in the chat to be sent. */
function useChat({ customer }: AvtoWorkOrder) {
  const { t } = useTranslation();
  return async (text = '') => {
    if (!(await openWhatsApp(customer?.phone, text))) tell(t('svcA.no_app'));
  };
}

/** The car, whose it is, and what it came for. */
export function OrderHead({ order }: Props) {
  const { t } = useTranslation();
  const chat = useChat(order);
  const { wo_no, stage, kind, vehicle, mileage_km, bay_name, planned_start, customer, complaint } = order;
  const phone = customer?.phone;
  const named = vehicleName(vehicle) !== '';
  return (
    <Panel>
      {named ? <CarLines car={vehicle} mileage={mileage_km} /> : <Text style={kit.heading}>{wo_no}</Text>}
      <StagePill stage={stage} />
      <Text style={kit.muted}>
        {joined(
          wo_no,
          codeText('svcA.kind_', kind),
          !named && km(mileage_km),
          bay_name,
          planned_start && fmtDateTime(planned_start),
        )}
      </Text>
      {order.previous_visits !== 0 && (
        <Text style={kit.muted}>{t('svcA.previous_visits_n', { n: order.previous_visits })}</Text>
      )}
      {order.comeback && <Text style={kit.error}>{t('svcA.comeback_long')}</Text>}
      {customer && (
        <View style={kit.row}>
          <Text style={[kit.strong, kit.fill]}>{customer.name || phone}</Text>
          {phone && (
            <>
              <Square icon="phone" name={t('svcA.call')} onPress={async () => void (await openLink(telUrl(phone)))} />
              <Square icon="whatsapp" name="WhatsApp" color={TINT.green.fg} onPress={() => chat()} />
            </>
          )}
        </View>
      )}
      {!!complaint && (
        <View style={[kit.divided, s.complaint]}>
          <Text style={kit.muted}>{t('svcA.complaint')}</Text>
          <Text style={kit.text}>{complaint}</Text>
        </View>
      )}
    </Panel>
  );
}

/** What the customer is to know or has said: the estimate, and that the car is ready. */
export function OrderNews({ order, act }: Props & { act: Act }) {
  const { t } = useTranslation();
  const chat = useChat(order);
  const { stage, customer, vehicle, approval_sent_at, approved_at, totals } = order;
  const link = siteUrl(order.approval_path);
  const about = { name: customer?.name ?? '', car: vehicleName(vehicle) };
  return (
    <>
      {approved_at && (
        <Notice tone="green" icon="check" text={joined(t('svcA.customer_approved'), fmtDateTime(approved_at))} />
      )}
      {approval_sent_at && !approved_at && link && (
        <Notice tone="orange" text={`${t('svcA.estimate_sent')} ${fmtDateTime(approval_sent_at)}`}>
          <View style={kit.wrap}>
            <Button
              size="s"
              look="soft"
              tone="green"
              icon="whatsapp"
              label={t('svcA.wa_send')}
              onPress={() => chat(t('svcA.wa_estimate', { ...about, link }))}
            />
            <Button
              size="s"
              look="soft"
              icon="open-in-new"
              label={t('svcA.open_link')}
              onPress={async () => void (await openLink(link))}
            />
          </View>
        </Notice>
      )}
      {stage === 'ready' && customer?.phone && (
        <Button
          look="soft"
          tone="green"
          icon="whatsapp"
          label={t('svcA.wa_send_ready')}
          onPress={() => act('wa_ready', () => chat(t('svcA.wa_ready', { ...about, total: moneyPlain(totals.total) })))}
        />
      )}
    </>
  );
}

const s = StyleSheet.create({ complaint: { paddingTop: 8 } });
