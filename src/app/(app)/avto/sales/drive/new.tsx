import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { isWholePhone } from '@/core/phone';
import { today } from '@/ui/days';
import { leadsToEarlier } from '@/ui/earlier';
import { FieldLabel, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { orNull } from '@/ui/orNull';
import { dm } from '@/ui/periods';
import { useLeave } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { carTitle } from '@/workspaces/avto/cars';
import { avtoErr } from '@/workspaces/avto/errors';
import { BuyerFields } from '@/workspaces/avto/sale/buyer';
import { SaleCarPicker } from '@/workspaces/avto/sale/carPicker';
import { Choice } from '@/workspaces/avto/sale/choice';
import { driveDays, HOURS, MINUTES, slotOf } from '@/workspaces/avto/sale/driveForm';
import { createTestDrive } from '@/workspaces/avto/testDrives';

const START = {
  vehicle: null as string | null,
  car: '',
  /** Null while nobody chose one: today. */
  day: null as string | null,
  hour: null as number | null,
  minutes: 30 as number,
  name: '',
  phone: '',
};

export default function NewTestDrive() {
  const { lead, vehicle } = useParams();
  return <Booking key={`${lead} ${vehicle}`} lead={lead || null} vehicle={vehicle || null} />;
}

function Booking({ lead, vehicle }: { lead: string | null; vehicle: string | null }) {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const start = { ...START, vehicle };
  const record = useForm(null, () => start, start, { errorText: avtoErr });
  const { form, set } = record;
  const days = driveDays(useToday());
  const day = days.find((one) => one === form.day) ?? days[0]; // a chosen day may have passed at midnight
  const labelOf = (one: string) =>
    one === days[0] ? t('salesA.today') : one === days[1] ? t('salesA.tomorrow') : dm(one);
  const open = (id: string) => leave(() => router.replace(`/avto/sales/drive/${encodeURIComponent(id)}`));
  const save = async () => {
    const { vehicle, car, hour, minutes, name, phone } = form;
    if (vehicle === null || hour === null) return;
    const who = lead ? { name: null, phone: null } : { name: orNull(name), phone: phone.trim() };
    await record.act(
      'save',
      () =>
        createTestDrive({
          vehicle_id: vehicle,
          car,
          lead_id: lead,
          ...who,
          ...slotOf(day === days[0] ? today() : day, hour, minutes),
        }).catch(leadsToEarlier(open)),
      ({ id }) => open(id),
    );
  };
  return (
    <FormScreen
      record={record}
      saveLabel={t('salesA.book_test_drive')}
      onSave={save}
      disabled={form.vehicle === null || form.hour === null || (lead === null && !isWholePhone(form.phone))}
    >
      <FormSection>
        <FieldLabel>{t('salesA.car_in_stock')}</FieldLabel>
        <SaleCarPicker
          stages={['for_sale', 'reserved']}
          value={form.vehicle}
          onChange={(car) => set({ vehicle: car?.id ?? null, car: car ? carTitle(car) : '' })}
        />
      </FormSection>
      <FormSection>
        <Choice
          label={t('svcA.when')}
          options={days}
          value={day}
          onChange={(next) => set({ day: next })}
          labelOf={labelOf}
        />
        <Choice options={HOURS} value={form.hour} onChange={(hour) => set({ hour })} labelOf={(hour) => `${hour}:00`} />
        <Choice
          label={t('salesA.minutes')}
          options={MINUTES}
          value={form.minutes}
          onChange={(minutes) => minutes && set({ minutes })}
        />
      </FormSection>
      {lead === null && (
        <FormSection>
          <BuyerFields value={form} onChange={set} />
        </FormSection>
      )}
    </FormScreen>
  );
}
