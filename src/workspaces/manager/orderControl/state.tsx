import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { fmtDate } from '@/ui/format';
import { Pill } from '@/ui/rows';
import type { ReorderRow } from '../orderControl';
import { REORDER_TONE, useReorderLabel } from './rules';

type Props = {
  customer: Pick<ReorderRow, 'status' | 'days_late' | 'expected_date' | 'snoozed_until'>;
  today: string;
  alerts: boolean;
  /** Who has been asked to call. */
  assigned?: string | null;
};

/** How a customer's next order stands. One who is late and postponed is only told to be postponed. */
export function ReorderPills({ customer, today, alerts, assigned }: Props) {
  const { t } = useTranslation();
  const label = useReorderLabel();
  const { status, snoozed_until } = customer;
  return (
    <View style={s.pills}>
      {!(status === 'late' && snoozed_until) && <Pill label={label(customer, today)} tone={REORDER_TONE[status]} />}
      {assigned && <Pill label={t('mobile.oc.assigned', { name: assigned })} tone="blue" />}
      {snoozed_until && <Pill label={t('mobile.oc.snoozed_until', { date: fmtDate(snoozed_until) })} tone="grey" />}
      {!alerts && <Pill label={t('mobile.oc.alerts_off')} tone="grey" />}
    </View>
  );
}

const s = StyleSheet.create({ pills: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 6, rowGap: 2 } });
