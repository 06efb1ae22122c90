import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { parseIso } from '@/ui/days';
import { ChoiceChips, Field, FormSection } from '@/ui/form';
import { fmtDate, joined } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { DAY_KINDS, type DayKind, fetchCalendar, setCalendarDay } from '@/workspaces/hr/calendar';
import { hrErr } from '@/workspaces/hr/errors';
import { WEEKDAYS } from '@/workspaces/hr/records';

const START = { kind: 'WORKING' as DayKind, note: '' };

export default function CalendarDayScreen() {
  const { date = '' } = useParams();
  return <DayForm key={date} date={date} />;
}

/** Makes a day something else than the holidays say. */
function DayForm({ date }: { date: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/hr/calendar');
  const edits = useAuthStore(({ claims }) => hasPerm(claims, 'hr.settings'));
  const load = async () => ({
    day: (await fetchCalendar(Number(date.slice(0, 4)))).days.find((one) => one.date === date),
  });
  const record = useForm(load, ({ day }) => ({ kind: day?.kind ?? START.kind, note: day?.note ?? '' }), START, {
    errorText: hrErr,
  });
  const { form, set } = record;
  const day = record.data?.day;
  const weekday = parseIso(date)?.getDay();
  useHeader({
    title: joined(fmtDate(date), weekday !== undefined && t(`mobile.hr2.w.weekdays.${WEEKDAYS[(weekday + 6) % 7]}`)),
  });
  const save = () => record.act('save', () => setCalendarDay(date, { kind: form.kind, note: form.note.trim() }), close);
  return (
    <FormScreen
      record={record}
      saveLabel={t('common.save')}
      disabled={!edits || !form.note.trim() || weekday === undefined}
      onSave={save}
    >
      <FormSection icon="calendar-edit" title={t('mobile.hr2.w.day_kind')}>
        {day && (
          <Text style={kit.muted}>
            {joined(codeText('mobile.hr2.w.day_kinds.', day.kind), day.manual && t('mobile.hr2.w.norm_sources.MANUAL'))}
          </Text>
        )}
        <ChoiceChips
          options={DAY_KINDS}
          selected={form.kind}
          onSelect={(kind) => set({ kind })}
          labelOf={(kind) => t(`mobile.hr2.w.day_kinds.${kind}`)}
        />
        <Field
          required
          label={t('mobile.hr2.w.reason')}
          placeholder={t('mobile.hr2.w.day_note_placeholder')}
          value={form.note}
          onChangeText={(note) => set({ note })}
        />
      </FormSection>
    </FormScreen>
  );
}
