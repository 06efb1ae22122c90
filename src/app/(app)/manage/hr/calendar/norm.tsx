import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { monthFrom, yearMonth } from '@/core/paths';
import { hasPerm, useAuthStore } from '@/core/session';
import { Field, FormSection } from '@/ui/form';
import { joined, serverQty } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { DecimalField } from '@/ui/numberField';
import { dec, dotted, isBadNumber } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { fetchNormHours, setNormHours } from '@/workspaces/hr/calendar';
import { hrErr } from '@/workspaces/hr/errors';

const START = { hours: '', note: '' };

export default function NormHoursScreen() {
  const { year, month } = useParams();
  const of = monthFrom({ y: year, m: month }) ?? '';
  return <NormForm key={of} of={of} />;
}

/** A month's working hours, entered by hand; `of`: YYYY-MM, or nothing when the address names no month. */
function NormForm({ of }: { of: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/hr/calendar');
  const edits = useAuthStore(({ claims }) => hasPerm(claims, 'hr.settings'));
  const load = async () => {
    const { year, month } = yearMonth(of);
    return { norm: (await fetchNormHours(year)).find((one) => one.month === month) };
  };
  const record = useForm(load, ({ norm }) => ({ hours: dec(norm?.norm_hours), note: norm?.note ?? '' }), START, {
    errorText: hrErr,
  });
  const { form, set } = record;
  const norm = record.data?.norm;
  useHeader({ title: joined(t('mobile.hr2.w.norm_hours'), of && `${of.slice(5)}.${of.slice(0, 4)}`) });
  const save = () => {
    if (isBadNumber(form.hours)) return record.refuse(t('mobile.crm2.bad_number'));
    const sent = { norm_hours: dotted(form.hours), note: form.note.trim() || null };
    return record.act('save', () => setNormHours(of, sent), close);
  };
  return (
    <FormScreen record={record} saveLabel={t('common.save')} disabled={!edits || !form.hours.trim()} onSave={save}>
      <FormSection icon="clock-outline" title={t('mobile.hr2.w.norm_hours')} subtitle={t('mobile.hr2.w.norms_hint')}>
        {norm && (
          <Text style={kit.muted}>
            {`${t('mobile.hr2.w.norm_in_calendar')}: ${serverQty(norm.calendar_norm_hours)} ${t('mobile.hr2.w.hours_short')}`}
          </Text>
        )}
        <DecimalField
          required
          comma="first"
          label={t('mobile.hr2.w.norm_hours')}
          value={form.hours}
          onChange={(hours) => set({ hours })}
        />
        <Field label={t('mobile.hr2.w.notes')} value={form.note} onChangeText={(note) => set({ note })} />
      </FormSection>
    </FormScreen>
  );
}
