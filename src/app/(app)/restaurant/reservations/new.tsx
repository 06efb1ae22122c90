import { useTranslation } from 'react-i18next';
import { readClock, today } from '@/ui/days';
import { ChoiceChips, Field, FormSection } from '@/ui/form';
import { fmtDate, parseDmy } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { DigitField } from '@/ui/numberField';
import { useClose } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useForm } from '@/ui/useRecord';
import { restErr } from '@/workspaces/restaurant/errors';
import { createReservation, createWaitlist } from '@/workspaces/restaurant/reservations';
import { RestaurantSwitcher } from '@/workspaces/restaurant/restaurantPage';
import { useRestaurant } from '@/workspaces/restaurant/useRestaurant';

const KINDS = ['reservation', 'waitlist'] as const;
const START = {
  kind: KINDS[0] as (typeof KINDS)[number],
  ...{ name: '', phone: '', guests: '2', time: '19:00', occasion: '', wait: '15' },
  date: null as string | null, // untouched: the day on which it is sent
};

/** Books a table for a day, or puts guests who stand at the door on the waitlist. */
export default function NewReservation() {
  const { t } = useTranslation();
  const close = useClose('/restaurant/reservations');
  const { rid, whyNone } = useRestaurant();
  const record = useForm(null, () => START, START, { errorText: restErr });
  const { form, set, refuse, act } = record;
  const now = useToday();

  const save = () => {
    if (!rid) return refuse(whyNone());
    const name = form.name.trim();
    if (!name) return refuse(t('mobile.rest2.res.err_name'));
    const guest = {
      restaurant_id: rid,
      customer_name: name,
      phone: form.phone.trim() || null,
      guests: Number(form.guests) || 2,
    };
    if (form.kind === 'waitlist') {
      return act('save', () => createWaitlist({ ...guest, est_wait_min: Number(form.wait) || 15 }), close);
    }
    const res_date = form.date?.trim() ? parseDmy(form.date) : today();
    if (!res_date) return refuse(t('mobile.rest2.bad_date'));
    const clock = readClock(form.time);
    if (!clock) return refuse(t('mobile.rest2.res.err_time'));
    const occasion = form.occasion.trim() || null;
    return act('save', () => createReservation({ ...guest, res_date, res_time: `${clock}:00`, occasion }), close);
  };
  return (
    <FormScreen record={record} saveLabel={t('mobile.rest2.save')} onSave={save}>
      <FormSection icon="calendar-account" title={t('mobile.rest2.res.new')}>
        <RestaurantSwitcher />
        <ChoiceChips
          options={KINDS}
          selected={form.kind}
          onSelect={(kind) => set({ kind })}
          labelOf={(kind) => t(`mobile.rest2.res.kind.${kind}`)}
        />
        <Field required label={t('mobile.rest2.res.name')} value={form.name} onChangeText={(name) => set({ name })} />
        <Field
          label={t('mobile.rest2.res.phone')}
          value={form.phone}
          onChangeText={(phone) => set({ phone })}
          keyboardType="phone-pad"
        />
        <DigitField
          label={t('mobile.rest2.res.guests')}
          value={form.guests}
          onChange={(guests) => set({ guests })}
          selectTextOnFocus
          most={4}
        />
        {form.kind === 'waitlist' ? (
          <DigitField
            label={t('mobile.rest2.res.est_wait')}
            value={form.wait}
            onChange={(wait) => set({ wait })}
            selectTextOnFocus
            most={4}
          />
        ) : (
          <>
            <Field
              label={t('mobile.rest2.res.date')}
              value={form.date ?? fmtDate(now)}
              onChangeText={(date) => set({ date })}
              placeholder={t('mobile.rest2.date_ph')}
              keyboardType="numbers-and-punctuation"
            />
            <Field
              label={t('mobile.rest2.res.time')}
              value={form.time}
              onChangeText={(time) => set({ time })}
              placeholder="19:00"
              keyboardType="numbers-and-punctuation"
            />
            <Field
              label={t('mobile.rest2.res.occasion')}
              value={form.occasion}
              onChangeText={(occasion) => set({ occasion })}
            />
          </>
        )}
      </FormSection>
    </FormScreen>
  );
}
