import { useTranslation } from 'react-i18next';
import { Field, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { DecimalField } from '@/ui/numberField';
import { isBadNumber } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { svcErr } from '@/workspaces/service/errors';
import { DayText } from '@/workspaces/service/fields';
import { useRights } from '@/workspaces/service/order/rules';
import { scheduleOf, startOf } from '@/workspaces/service/schedule';
import { typedDec } from '@/workspaces/service/texts';
import { fetchWorkOrder, scheduleWorkOrder } from '@/workspaces/service/workOrders';

export default function ScheduleScreen() {
  const { t } = useTranslation();
  const { id } = useParams();
  return id ? <Schedule key={id} id={id} /> : <PageState error={t('mobile.svc2.not_found')} />;
}

/** When a work order begins, and how long it takes. */
function Schedule({ id }: { id: string }) {
  const { t } = useTranslation();
  const close = useClose({ pathname: '/service/work-orders/[id]', params: { id } });
  const may = useRights();
  const record = useForm(() => fetchWorkOrder(id), scheduleOf, { day: '', time: '', hours: '' }, { errorText: svcErr });
  const { form, set, refuse } = record;
  const save = () => {
    const start = startOf(form);
    if (typeof start === 'string') return refuse(t(`mobile.svc2.err_${start}`));
    const expected_hours = form.hours.trim() ? typedDec(form.hours, { isBad: isBadNumber }) : '0';
    if (!expected_hours) return refuse(t('mobile.svc2.err_hours'));
    return record.act('save', () => scheduleWorkOrder(id, { planned_start: start.at, expected_hours }), close);
  };
  return (
    <FormScreen record={record} saveLabel={t('mobile.svc2.save')} onSave={async () => save()} disabled={!may.assign}>
      <FormSection icon="calendar-clock" title={t('mobile.svc2.sched.title')}>
        <DayText label={t('mobile.svc2.sched.start_day')} value={form.day} onChange={(day) => set({ day })} />
        <Field
          label={t('mobile.svc2.sched.start_time')}
          placeholder="09:00"
          keyboardType="numbers-and-punctuation"
          value={form.time}
          onChangeText={(time) => set({ time })}
        />
        <DecimalField label={t('mobile.svc2.sched.expected')} value={form.hours} onChange={(hours) => set({ hours })} />
      </FormSection>
    </FormScreen>
  );
}
