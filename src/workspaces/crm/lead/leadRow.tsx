import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { daysSince } from '@/ui/days';
import { joined } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { InnerRow } from '@/ui/innerRow';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, TINT } from '@/ui/theme';
import { TickBox } from '@/ui/tickBox';
import { useNow } from '@/ui/useDay';
import { RowWithCall } from '../callButton';
import { startCall } from '../callTracker';
import { KIND_ICON } from '../customer';
import type { ListedLead } from '../records';
import { dayWhen } from '../times';

export const StatusPill = ({ status }: { status?: { name: string; color?: string | null } | null }) =>
  status ? <Pill label={status.name} tone="grey" color={status.color} /> : null;

/** A lead in a list, with its next step. A press opens its card. */
export function LeadRow({ lead, first }: { lead: ListedLead; first?: boolean }) {
  const router = useRouter();
  const { id, phone } = lead;
  return (
    <RowWithCall onCall={phone ? () => startCall(phone, id) : undefined} first={first}>
      {(first) => (
        <InnerRow
          first={first}
          {...titleOf(lead)}
          right={!phone && <Icon name="chevron-right" size={22} color={colors.textMuted} />}
          onPress={() => router.navigate({ pathname: '/crm/lead/[id]', params: { id } })}
        >
          <LeadState lead={lead} />
        </InnerRow>
      )}
    </RowWithCall>
  );
}

type PickProps = { lead: ListedLead; on: boolean; onPress: () => void };
/** The same where several are picked: a press does only that. */
export const PickLeadRow = ({ lead, on, onPress }: PickProps) => (
  <Tap role="checkbox" on={on} onPress={onPress}>
    <InnerRow first {...titleOf(lead)} lead={<TickBox on={on} />}>
      <LeadState lead={lead} />
    </InnerRow>
  </Tap>
);

const titleOf = ({ company, name, doc_no, source_name }: ListedLead) => ({
  title: company || name,
  sub: joined(doc_no, company && name, source_name),
});

/** Its status, what comes next, and how long nobody has cared. */
function LeadState({ lead }: { lead: ListedLead }) {
  const { t } = useTranslation();
  const now = useNow();
  const { next_activity_at, next_meeting_at } = lead;
  const ink = lead.overdue || lead.no_next_step ? colors.danger : colors.textMuted;
  const idle = daysSince(lead.last_activity_at, now);
  return (
    <>
      <StatusPill status={lead.status} />
      {lead.is_open && (
        <View style={[kit.row, { gap: 6 }]}>
          <Icon name={lead.next_kind ? KIND_ICON[lead.next_kind] : 'alert-circle-outline'} size={17} color={ink} />
          <Text style={[kit.muted, kit.fill, { color: ink }]}>
            {next_activity_at ? joined(lead.next_subject, dayWhen(next_activity_at, undefined, now)) : t('crm.no_next')}
          </Text>
        </View>
      )}
      {!!next_meeting_at && (
        <View style={[kit.row, { gap: 6 }]}>
          <Icon name={KIND_ICON.meeting} size={17} color={TINT.purple.fg} />
          <Text style={[kit.muted, kit.fill, { color: TINT.purple.fg }]}>
            {dayWhen(next_meeting_at, undefined, now)}
          </Text>
        </View>
      )}
      {idle > 0 && <Text style={kit.muted}>{t('mobile.crm.idle_days', { count: idle })}</Text>}
    </>
  );
}
