import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { DayField } from '@/ui/dayField';
import { today } from '@/ui/days';
import { ChoiceChips, Field, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { MoneyField } from '@/ui/numberField';
import { isBadAmount } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useForm } from '@/ui/useRecord';
import { hrErr } from '../errors';
import { StaffField } from '../kit';
import { submitTrip, TRIP_TYPES } from '../trips';
import { bodyOf, START, withStart } from './trip';

const ANY_DAY = { after: '1949-12-31', until: '2099-12-31' };

/** Asks for a trip: for oneself, or for anybody. `past`: the office writes down one that is over. */
export function TripForm({ own = false, past = false }: { own?: boolean; past?: boolean }) {
  const { t } = useTranslation();
  const now = useToday();
  const mayRecord = useAuthStore(({ claims }) => hasPerm(claims, 'hr.write'));
  const close = useClose(own ? '/manage/hr/my' : '/manage/hr/trips');
  const record = useForm<never, typeof START>(null, () => START, START, { errorText: hrErr });
  const { form, set } = record;
  const save = () =>
    isBadAmount(form.allowance, form.advance)
      ? record.refuse(t('mobile.crm2.bad_number'))
      : record.act('save', () => submitTrip(bodyOf(form, own, today()), past), close);
  return (
    <FormScreen
      record={record}
      saveLabel={own ? t('mobile.hr2.w.submit') : t('common.save')}
      disabled={!form.destination.trim() || (past && !mayRecord)}
      onSave={save}
    >
      <FormSection icon="airplane" title={t('mobile.hr2.w.new_trip')}>
        {past && <Text style={kit.muted}>{t('mobile.hr2.w.record_trip_hint')}</Text>}
        {!own && (
          <>
            <StaffField
              title={t('mobile.hr2.w.employee')}
              value={form.employee}
              onChange={(employee) => set({ employee })}
            />
            <ChoiceChips
              label={t('mobile.hr2.w.type')}
              options={[...TRIP_TYPES]}
              selected={form.type}
              onSelect={(type) => set({ type })}
              labelOf={(type) => t(`mobile.hr2.w.trip_types.${type}`)}
            />
          </>
        )}
        <Field
          required
          label={t('mobile.hr2.w.destination')}
          value={form.destination}
          onChangeText={(destination) => set({ destination })}
        />
        <DayField
          required
          label={t('mobile.hr2.w.start_date')}
          {...ANY_DAY}
          value={form.start || now}
          onChange={(start) => set((form) => withStart(form, start, now))}
        />
        <DayField
          required
          label={t('mobile.hr2.w.end_date')}
          {...ANY_DAY}
          value={form.end || now}
          onChange={(end) => set({ end })}
        />
        {!own && (
          <>
            <MoneyField
              comma="first"
              label={t('mobile.hr2.w.per_diem')}
              value={form.allowance}
              onChange={(allowance) => set({ allowance })}
            />
            <MoneyField
              comma="first"
              label={t('mobile.hr2.w.advance')}
              value={form.advance}
              onChange={(advance) => set({ advance })}
            />
          </>
        )}
        <Field label={t('mobile.hr2.w.purpose')} value={form.purpose} onChangeText={(purpose) => set({ purpose })} />
      </FormSection>
    </FormScreen>
  );
}
