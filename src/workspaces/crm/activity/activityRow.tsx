import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { fmtDateTime, joined } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { InnerRow } from '@/ui/innerRow';
import { IconTile } from '@/ui/rows';
import { kit } from '@/ui/styles';
import type { Press } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useNow } from '@/ui/useDay';
import { RowWithCall } from '../callButton';
import { KIND_ICON } from '../customer';
import type { CrmActivity } from '../records';
import { activityWhen } from '../times';

type Props = {
  activity: CrmActivity;
  first?: boolean;
  /** Whose it is; false on the card of the lead itself. */
  showLead?: boolean;
  /** In place of opening its result or its lead. */
  onPress?: Press;
  onCall?: Press;
  /** On the card of its lead: it tells when it was done, and opens nothing. */
  past?: boolean;
};

/** Something done for a lead or a customer, or still to do. */
export function ActivityRow({ activity, first, showLead = true, onPress, onCall, past }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const now = useNow();
  const { id, kind, status, lead_id, needs_result } = activity;
  const isOpen = status === 'open';
  const late = needs_result || (activity.overdue && kind !== 'meeting'); // an overdue meeting waits for its result
  const open = () =>
    router.navigate(
      needs_result || !lead_id
        ? { pathname: '/crm/activity/[id]/result', params: { id } }
        : { pathname: '/crm/lead/[id]', params: { id: lead_id } },
    );
  const party = showLead && joined(activity.lead_doc_no, activity.lead_name || activity.customer_name);
  const when = isOpen && joined(activityWhen(activity, now), needs_result && t('crm.meet.pending'));
  const { call_result, meeting_result, duration_min } = activity;
  const how = joined(
    call_result && codeText('crm.res.', call_result),
    meeting_result && codeText('crm.meet.r_', meeting_result),
    !!duration_min && t('mobile.crm.n_min', { n: duration_min }),
    activity.outcome,
  );
  return (
    <RowWithCall onCall={onCall} first={first}>
      {(first) => (
        <InnerRow
          first={first}
          title={activity.subject}
          struck={status === 'cancelled'}
          lead={
            <IconTile icon={KIND_ICON[kind]} tint={late ? 'red' : status === 'done' ? 'green' : 'purple'} size={40} />
          }
          right={!onCall && isOpen && <Icon name="chevron-right" size={22} color={colors.textMuted} />}
          onPress={past ? undefined : (onPress ?? open)}
        >
          {!!party && <Text style={kit.muted}>{party}</Text>}
          {!!when && <Text style={late ? kit.error : kit.muted}>{when}</Text>}
          {!isOpen && (
            <Text style={kit.muted} numberOfLines={2}>
              {how || codeText('crm.st.', status)}
            </Text>
          )}
          {past && <Text style={kit.muted}>{fmtDateTime(activity.done_at)}</Text>}
        </InnerRow>
      )}
    </RowWithCall>
  );
}
