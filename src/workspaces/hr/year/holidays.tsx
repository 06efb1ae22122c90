import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { fmtDate, joined } from '@/ui/format';
import { AddButton } from '@/ui/listKit';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { useRowAction } from '@/ui/useRecord';
import { deleteHoliday, fetchHolidays, type Holiday } from '../calendar';
import { hrErr } from '../errors';
import { PageBelow } from '../kit';
import { OpeningCard } from '../openingCard';
import type { YearProps } from './frame';

/** From which the calendar is made. */
export function Holidays({ year, edits, head }: YearProps) {
  const { t } = useTranslation();
  const list = useFresh(() => fetchHolidays(year), { question: String(year), errorText: hrErr });
  return (
    <PageBelow head={head} record={list}>
      {(holidays) => (
        <>
          <Text style={kit.muted}>{t('mobile.hr2.w.holidays_hint')}</Text>
          {edits && (
            <AddButton
              label={t('mobile.hr2.x.add')}
              to={{ pathname: '/manage/hr/calendar/holiday', params: { year } }}
            />
          )}
          {holidays.length === 0 && <Text style={kit.muted}>{t('mobile.hr2.x.empty')}</Text>}
          {holidays.map((one) => (
            <Row key={one.id} of={one} year={year} edits={edits} reload={list.reload} />
          ))}
        </>
      )}
    </PageBelow>
  );
}

type RowProps = { of: Holiday; year: number; edits: boolean; reload: () => unknown };

function Row({ of, year, edits, reload }: RowProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const { busy, act } = useRowAction(reload, { title: t('mobile.hr2.action_failed'), errorText: hrErr, row: of });
  const remove = async () => {
    const yes = t('mobile.hr2.x.delete');
    if (await ask({ title: yes, message: t('mobile.hr2.w.confirm_delete'), yes, danger: true }))
      await act('delete', () => deleteHoliday(of.id, year));
  };
  return (
    <OpeningCard
      title={of.name}
      dim={!of.active}
      right={fmtDate(of.recurring ? `${year}${of.holiday_date.slice(-6)}` : of.holiday_date)}
      onPress={
        edits
          ? () => router.navigate({ pathname: '/manage/hr/calendar/holiday', params: { year, id: of.id } })
          : undefined
      }
      foot={
        edits && (
          <Button
            size="s"
            look="soft"
            tone="red"
            label={t('mobile.hr2.x.delete')}
            busy={busy !== null}
            onPress={remove}
          />
        )
      }
    >
      <Text style={kit.muted}>
        {joined(codeText('mobile.hr2.w.holiday_types.', of.holiday_type), of.recurring && t('mobile.hr2.w.recurring'))}
      </Text>
    </OpeningCard>
  );
}
