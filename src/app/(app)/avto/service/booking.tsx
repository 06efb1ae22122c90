import { useTranslation } from 'react-i18next';
import { ToldError } from '@/core/sendOnce';
import { i18n } from '@/i18n/i18n';
import { Field, FormSection } from '@/ui/form';
import { decimal } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { dm } from '@/ui/periods';
import { useClose } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { avtoErr } from '@/workspaces/avto/errors';
import { plainCapitals } from '@/workspaces/avto/reception/draft';
import { Choice } from '@/workspaces/avto/sale/choice';
import { useBays } from '@/workspaces/avto/service/bayChips';
import { BayChoice } from '@/workspaces/avto/service/bayChoice';
import {
  type Asked,
  BOOKING_HOURS,
  BOOKING_SOURCES,
  bookingDays,
  bookingForm,
  bookingOf,
  isBookable,
  LENGTHS,
} from '@/workspaces/avto/service/bookingForm';
import { createBooking, fetchReminders, isReminderOpen } from '@/workspaces/avto/servicePlan';

export default function ServiceBooking() {
  const asked = useParams<Asked>();
  return <Booking key={`${asked.reminder} ${asked.day}`} asked={asked} />;
}

/** A colleague may have booked the same car from the same reminder. */
async function checkReminder(id: string) {
  const now = (await fetchReminders('all')).find((one) => one.id === id);
  if (now && !isReminderOpen(now)) throw new ToldError(i18n.t('svcA.reminder_over'));
  return id;
}

/** Books a car into the workshop. */
function Booking({ asked }: { asked: Asked }) {
  const { t } = useTranslation();
  const close = useClose('/avto/service');
  const bays = useBays();
  const start = bookingForm(asked);
  const { reminder } = asked;
  const record = useForm(reminder ? () => checkReminder(reminder) : null, () => start, start, {
    errorText: avtoErr,
  });
  const { form, set } = record;
  const now = useToday();
  const days = bookingDays(asked.day, now);
  const day = days.find((one) => one === form.day) ?? days[0]; // a chosen day may have passed at midnight
  // What was switched off since is no longer chosen.
  const bay = !bays.data || bays.data.some(({ id }) => id === form.bay) ? form.bay : null;
  const save = () => record.act('save', () => createBooking(bookingOf({ ...form, bay }, day, asked)), close);
  return (
    <FormScreen record={record} saveLabel={t('svcA.book')} onSave={save} disabled={!isBookable(form)}>
      <FormSection icon="clock-outline" title={t('svcA.when')}>
        <Choice
          options={days}
          value={day}
          onChange={(next) => set({ day: next })}
          labelOf={(one) => (one === days[0] && one === now ? t('mobile.avto.today') : dm(one))}
        />
        <Choice
          label={t('svcA.start')}
          options={BOOKING_HOURS}
          value={form.hour}
          onChange={(hour) => set({ hour })}
          labelOf={(hour) => `${String(hour).padStart(2, '0')}:00`}
        />
        <Choice
          label={t('svcA.duration_h')}
          options={LENGTHS}
          value={form.length}
          onChange={(length) => length && set({ length })}
          labelOf={(hours) => decimal(hours)}
        />
      </FormSection>
      {(bays.error || !!bays.data?.length) && (
        <FormSection icon="garage-variant" title={t('svcA.bay')}>
          <BayChoice mayClear bays={bays} value={bay} onChange={(next) => set({ bay: next })} />
        </FormSection>
      )}
      <FormSection icon="account-outline" title={t('svcA.customer_and_car')}>
        <Field
          label={t('svcA.customer_name')}
          value={form.name}
          onChangeText={(name) => set({ name })}
          autoCorrect={false}
        />
        <Field
          label={t('svcA.phone')}
          value={form.phone}
          onChangeText={(phone) => set({ phone })}
          keyboardType="phone-pad"
          autoCorrect={false}
        />
        <Field
          label={t('avto.plate')}
          value={form.plate}
          onChangeText={(plate) => set({ plate: plainCapitals(plate) })}
          autoCapitalize="characters"
          autoCorrect={false}
        />
        <Field label={t('svcA.service')} value={form.what} onChangeText={(what) => set({ what })} />
        <Choice
          label={t('svcA.source')}
          options={BOOKING_SOURCES}
          value={form.source}
          onChange={(source) => source && set({ source })}
          labelOf={(source) => t(`svcA.bs_${source}`)}
        />
      </FormSection>
    </FormScreen>
  );
}
