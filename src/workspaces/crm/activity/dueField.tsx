import { use, useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { ChipSet } from '@/ui/chipSet';
import { addDays, isoDay, readClock, readInstant } from '@/ui/days';
import { Field, FieldLabel } from '@/ui/form';
import { MonthCalendar } from '@/ui/monthCalendar';
import { kit } from '@/ui/styles';
import { useNow } from '@/ui/useDay';
import { Blocking } from '@/ui/working';
import { clockOf, quickDues } from '../times';

const TIMES = ['09:00', '10:00', '11:00', '12:00', '14:00', '15:00', '16:00', '17:00', '18:00'];

/** A day and a time "9:05" as an instant; null for what is no time. */
function instantOf(day: string, time: string): string | null {
  const clock = readClock(time);
  return clock && new Date(`${day}T${clock}:00`).toISOString();
}

type Props = { label: string; value: string; onChange: (instant: string) => void };

/** When something is due: one of the usual times, or any other. */
export function DueField({ label, value, onChange }: Props) {
  const { t } = useTranslation();
  const now = useNow();
  const [other, setOther] = useState(false);
  const [typed, setTyped] = useState<string | null>(null);
  const at = new Date(readInstant(value));
  const [day, time] = [isoDay(at), clockOf(at)];
  const usual = quickDues(now);
  const chosen = other ? undefined : usual.find(({ iso }) => readInstant(iso) === at.getTime());
  const isBad = !chosen && typed !== null && !instantOf(day, typed);
  const block = use(Blocking);
  useEffect(() => (isBad ? block() : undefined), [isBad, block]);
  const put = (instant: string | null) => {
    setOther(true); // it stays open when that happens to be a usual time
    if (instant) onChange(instant);
  };
  const today = isoDay(new Date(now));
  return (
    <View style={{ gap: 8 }}>
      <FieldLabel required>{label}</FieldLabel>
      <ChipSet
        options={[...usual.map((due) => due.iso), 'other']}
        value={chosen?.iso ?? 'other'}
        onChange={(iso) => {
          setOther(iso === 'other');
          setTyped(null);
          if (iso !== 'other') onChange(iso);
        }}
        labelOf={(iso) => usual.find((due) => due.iso === iso)?.label ?? t('mobile.crm.other_time')}
      />
      {!chosen && (
        <>
          <MonthCalendar
            after={addDays(today, -1)}
            until={addDays(today, 365)}
            value={day}
            onChange={(picked) => put(instantOf(picked, time))}
          />
          <ChipSet
            options={TIMES}
            value={time}
            onChange={(picked) => {
              setTyped(null);
              put(instantOf(day, picked));
            }}
          />
          <Field
            label={t('mobile.crm.time')}
            value={typed ?? time}
            onChangeText={(text) => {
              setTyped(text);
              put(instantOf(day, text));
            }}
            fault={isBad ? t('mobile.crm.bad_time') : null}
            placeholder="10:30"
            keyboardType="numbers-and-punctuation"
            maxLength={5}
          />
        </>
      )}
      {at.getTime() < now && <Text style={kit.error}>{t('mobile.crm.in_past')}</Text>}
    </View>
  );
}
