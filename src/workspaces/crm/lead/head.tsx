import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { fmtDate, joined } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { type Press, Tap } from '@/ui/tap';
import { colors, TINT } from '@/ui/theme';
import { useNow } from '@/ui/useDay';
import { KIND_ICON } from '../customer';
import type { CrmLead } from '../records';
import { dayWhen } from '../times';
import { StatusPill } from './leadRow';

type Props = { lead: CrmLead; onSent: Press; sending: boolean };

/** Who a lead is, and where it stands. */
export function LeadHead({ lead, onSent, sending }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const now = useNow();
  const { company, name, attempts, material, material_sent_at, trial_until, dev_ref } = lead;
  const pending = lead.activities.find(({ status, needs_result }) => status === 'open' && needs_result);
  const sent = material_sent_at ? t('crm.act2.sent_on', { date: fmtDate(material_sent_at) }) : t('crm.act2.not_sent');
  return (
    <Panel title={company || name} gap={6}>
      {!!company && <Text style={kit.text}>{name}</Text>}
      <View style={[kit.wrap, { gap: 6 }]}>
        <StatusPill status={lead.status} />
        {attempts > 0 && <Pill tone="orange" label={t('crm.act2.attempts', { n: attempts })} />}
        {!!material && (
          <Pill
            tone={material_sent_at ? 'green' : 'orange'}
            label={joined(`${t('crm.act2.material')}: ${material}`, sent)}
          />
        )}
        {!!trial_until && <Pill tone="green" label={t('crm.act2.trial_until', { date: fmtDate(trial_until) })} />}
        {!!dev_ref && <Pill tone="blue" label={`${t('crm.act2.dev')}: ${dev_ref}`} />}
      </View>
      {!!material && !material_sent_at && !lead.merged_into_id && (
        <Button
          size="s"
          look="soft"
          icon="send-check-outline"
          label={t('crm.act2.mark_sent')}
          busy={sending}
          onPress={onSent}
          style={{ alignSelf: 'flex-start' }}
        />
      )}
      {!!lead.status_changed_at && (
        <Text style={kit.muted}>
          {joined(
            t('crm.in_status_since', { date: fmtDate(lead.status_changed_at) }),
            lead.owner_name && `${t('crm.owner')}: ${lead.owner_name}`,
          )}
        </Text>
      )}
      {!!lead.lost_reason && (
        <Text style={kit.error}>{[lead.lost_reason, lead.lost_note].filter(Boolean).join(': ')}</Text>
      )}
      {!!lead.next_meeting_at && (
        <View style={[kit.row, { gap: 6 }]}>
          <Icon name={KIND_ICON.meeting} size={17} color={TINT.purple.fg} />
          <Text style={[kit.muted, kit.fill, { color: TINT.purple.fg }]}>
            {`${t('crm.meet.next_meeting')}: ${dayWhen(lead.next_meeting_at, undefined, now)}`}
          </Text>
        </View>
      )}
      {pending && (
        <Tap
          role="link"
          onPress={() => router.navigate({ pathname: '/crm/activity/[id]/result', params: { id: pending.id } })}
        >
          <Text style={[kit.strong, { color: colors.danger }]}>{`${pending.subject}: ${t('crm.meet.pending')} ›`}</Text>
        </Tap>
      )}
      {lead.no_next_step && (
        <View style={[kit.row, { gap: 6 }]}>
          <Icon name="alert-circle-outline" size={17} color={colors.danger} />
          <Text style={kit.error}>{t('crm.no_next')}</Text>
        </View>
      )}
    </Panel>
  );
}
