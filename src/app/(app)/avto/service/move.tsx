import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { DateField } from '@/ui/dateField';
import { FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { PageScroll } from '@/ui/pageScroll';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { avtoErr } from '@/workspaces/avto/errors';
import { Choice } from '@/workspaces/avto/sale/choice';
import { useBays } from '@/workspaces/avto/service/bayChips';
import { BayChoice } from '@/workspaces/avto/service/bayChoice';
import { MOVE_HOURS, movedTo, placeNow, placeOf } from '@/workspaces/avto/service/plan';
import { moveBooking, scheduleOrder } from '@/workspaces/avto/servicePlan';

/** The item as the plan shows it. */
type Params = { type?: string; id?: string; bay?: string; start?: string; end?: string; label?: string };

export default function MovePlanItem() {
  const { t } = useTranslation();
  const params = useParams<Params>();
  const mayMove = useAuthStore((s) => hasPerm(s.claims, 'avto.service'));
  useHeader({ title: t('mobile.misc4.mv.title') });
  if (mayMove) return <MoveForm key={`${params.id} ${params.start}`} item={params} />;
  return (
    <PageScroll>
      <Text style={[kit.muted, { textAlign: 'center' }]}>{t('mobile.misc4.no_perm')}</Text>
    </PageScroll>
  );
}

/** Another bay, day or hour for a work order or a booking. */
function MoveForm({ item }: { item: Params }) {
  const { t } = useTranslation();
  const close = useClose('/avto/service');
  const bays = useBays();
  // A colleague may have moved it since the plan was read.
  const record = useForm(() => placeNow(item), placeOf, placeOf(item), { errorText: avtoErr });
  const { form, set } = record;
  const save = async () => {
    const { id = '', type } = item;
    const move = (now: typeof item) => {
      const { starts_at, ends_at } = movedTo(form, now);
      return type === 'order'
        ? scheduleOrder(id, { bay_id: form.bay, planned_start: starts_at })
        : moveBooking(id, { bay_id: form.bay, starts_at, ends_at });
    };
    if (form.bay) await record.act('save', move, close);
  };
  return (
    <FormScreen record={record} saveLabel={t('mobile.misc4.mv.save')} onSave={save} disabled={!form.bay}>
      {!!item.label && <Text style={kit.heading}>{item.label}</Text>}
      <FormSection icon="garage" title={t('mobile.misc4.mv.bay')}>
        <BayChoice bays={bays} value={form.bay} onChange={(bay) => set({ bay })} />
      </FormSection>
      <FormSection icon="clock-outline" title={t('mobile.misc4.mv.when')}>
        <DateField label={t('mobile.misc4.date')} value={form.day} onChange={(day) => set({ day })} />
        <Choice
          label={t('mobile.misc4.mv.hour')}
          options={MOVE_HOURS}
          value={form.hour}
          onChange={(hour) => hour && set({ hour })}
          labelOf={(hour) => `${hour}:00`}
        />
      </FormSection>
    </FormScreen>
  );
}
