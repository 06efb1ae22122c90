import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { parseIso } from '@/ui/days';
import { Field, FieldLabel, FormSection } from '@/ui/form';
import { fmtDate, joined, NONE } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { InnerRow } from '@/ui/innerRow';
import { DecimalField } from '@/ui/numberField';
import { isBadNumber, num } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { RadioMark } from '@/ui/tickBox';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { projectErr } from '@/workspaces/projects/errors';
import { hrs, monday } from '@/workspaces/projects/hours';
import { addCorrection, type PrjTimeEntry } from '@/workspaces/projects/timesheets';
import { useHeldWeek } from '@/workspaces/projects/week/useHeldWeek';

export default function TimeCorrection() {
  const { day = '' } = useParams<{ day?: string }>();
  return <CorrectionForm key={day} day={day} />;
}

/** Changes hours that are approved: by a number with a sign, and a reason. */
function CorrectionForm({ day }: { day: string }) {
  const { t } = useTranslation();
  const close = useClose('/projects/my-time');
  const start = monday(parseIso(day) ? day.trim() : undefined);
  const { week, error } = useHeldWeek(start);
  const none = t(week && week.week_start !== start ? 'mobile.prj.other_week' : 'mobile.prj.no_approved');
  const record = useRecord(null, { errorText: projectErr });
  const [form, setForm] = useState({ entry: null as string | null, hours: '', note: '' });
  const set = (change: Partial<typeof form>) => setForm((now) => ({ ...now, ...change }));
  const entries = week?.locked_entries.filter(({ work_date }) => work_date === day) ?? [];
  const chosen = form.entry ?? (entries.length === 1 ? entries[0].id : null);
  const hours = isBadNumber(form.hours) ? Number.NaN : num(form.hours); // NaN for nothing, too
  const isReady = chosen !== null && Math.abs(hours) > 0 && form.note.trim() !== '';
  const send = async () => {
    if (!week || !chosen) return;
    const body = { entry_id: chosen, hours: String(hours), note: form.note.trim() };
    await record.act('send', () => addCorrection({ week_start: week.week_start, ...body }), close);
  };
  return (
    <FormScreen record={record} saveLabel={t('mobile.prj.add_correction')} onSave={send} disabled={!isReady}>
      <FormSection
        icon="pencil-plus-outline"
        title={joined(t('prj.time.correction'), fmtDate(day))}
        subtitle={t('prj.time.correction_hint')}
      >
        <FieldLabel required>{t('mobile.prj.approved_line')}</FieldLabel>
        {entries.map((one, i) => (
          <EntryRow
            key={one.id}
            entry={one}
            first={i === 0}
            on={one.id === chosen}
            onPress={() => set({ entry: one.id })}
          />
        ))}
        {entries.length === 0 && <Text style={kit.muted}>{error ?? (week ? none : t('common.loading'))}</Text>}
        <DecimalField
          minus
          required
          label={t('prj.time.corr_hours')}
          value={form.hours}
          onChange={(hours) => set({ hours })}
          keyboardType="numbers-and-punctuation" // the numeric one has no minus everywhere
          placeholder="-1.5"
          helper={t('mobile.prj.corr_hours_hint')}
        />
        <Field
          multiline
          required
          label={t('prj.time.corr_note')}
          value={form.note}
          onChangeText={(note) => set({ note })}
          maxLength={1000}
        />
      </FormSection>
    </FormScreen>
  );
}

type EntryProps = { entry: PrjTimeEntry; first: boolean; on: boolean; onPress: () => void };

const EntryRow = ({ entry, first, on, onPress }: EntryProps) => (
  <InnerRow
    first={first}
    title={entry.project_name || NONE}
    sub={entry.note ?? undefined}
    value={hrs(entry.hours)}
    right={<RadioMark on={on} />}
    onPress={onPress}
  />
);
