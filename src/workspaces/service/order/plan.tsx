import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { decimal, fmtDate, fmtDateTime, joined } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useServiceEmployees } from '../lists';
import { addAssistant, isEditable, removeAssistant, type ServiceWorkOrder } from '../workOrders';
import type { BlockProps } from './block';
import { PickButton } from './pickButton';
import { useRights } from './rules';
import { Section } from './section';

/** When it is to be done. */
export function Schedule({ order }: { order: ServiceWorkOrder }) {
  const { t } = useTranslation();
  const may = useRights();
  const { id, status, planned_start, planned_date, expected_hours } = order;
  if (['closed', 'cancelled', 'invoiced'].includes(status)) return null;
  const day = planned_date ? fmtDate(planned_date) : t('mobile.svc2.sched.unset');
  const hours = t('mobile.svc2.sched.hours_n', { n: decimal(Number(expected_hours)) });
  return (
    <Section
      title={t('mobile.svc2.sched.title')}
      add={
        may.assign && {
          to: { pathname: '/service/work-orders/schedule', params: { id } },
          icon: 'pencil-outline',
          label: t('mobile.svc2.sched.edit'),
        }
      }
    >
      <Text style={kit.text}>
        {joined(planned_start ? fmtDateTime(planned_start) : day, Number(expected_hours) > 0 && hours)}
      </Text>
    </Section>
  );
}

/** Who helps the technician. */
export function Assistants({ order, busy, act }: BlockProps) {
  const { t } = useTranslation();
  const changes = useRights().assign && isEditable(order);
  const { id, assistants } = order;
  if (assistants.length === 0 && !changes) return null;
  return (
    <Section title={t('mobile.svc2.assist.title')} empty={assistants.length === 0 && t('mobile.svc2.assist.empty')}>
      <View style={kit.wrap}>
        {assistants.map((one) => (
          <View key={one.id} style={chip}>
            <Text style={kit.text}>{one.employee_name || '—'}</Text>
            {changes && (
              <Tap
                name={`${t('common.delete')}: ${one.employee_name}`}
                onPress={() => act('assistant', () => removeAssistant(id, one.id))}
              >
                <Icon name="close-circle" size={20} color={colors.textMuted} />
              </Tap>
            )}
          </View>
        ))}
      </View>
      {changes && (
        <AddAssistant
          without={[order.technician_id, ...assistants.map(({ employee_id }) => employee_id)]}
          busy={busy === 'add_assistant'}
          onPick={(employee) => act('add_assistant', () => addAssistant(id, employee))}
        />
      )}
    </Section>
  );
}

const chip = [
  kit.row,
  { gap: 8, paddingHorizontal: 12, minHeight: 38, borderRadius: 12, backgroundColor: colors.chip },
];

type AddProps = { without: (string | null)[]; busy: boolean; onPick: (id: string) => unknown };

function AddAssistant({ without, busy, onPick }: AddProps) {
  const { t } = useTranslation();
  const list = useServiceEmployees();
  return (
    <PickButton
      list={list}
      options={(list.data ?? []).filter(({ id }) => !without.includes(id))}
      title={t('mobile.svc2.assist.add')}
      label={t('mobile.svc2.assist.add')}
      icon="account-plus-outline"
      busy={busy}
      onPick={onPick}
    />
  );
}
