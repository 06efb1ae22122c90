import { useTranslation } from 'react-i18next';
import { Button } from '@/ui/button';
import { DateField } from '@/ui/dateField';
import { Field, FormSection } from '@/ui/form';
import { fmtDate } from '@/ui/format';
import { useRecord } from '@/ui/useRecord';
import { Sending } from '@/ui/working';
import { EntryRow } from '../entryRow';
import { taxErr } from '../errors';
import { addTaxHoliday, deleteTaxHoliday, type TaxHoliday } from '../settings';

type Props = { holiday: TaxHoliday; edits: boolean; reload: () => unknown };

export const Holiday = ({ holiday, edits, reload }: Props) => (
  <EntryRow
    row={holiday}
    title={fmtDate(holiday.day)}
    subtitle={holiday.name}
    edits={edits}
    remove={() => deleteTaxHoliday(holiday.id)}
    reload={reload}
  />
);

export const NO_HOLIDAY = { day: '', name: '' };
type NewProps = { typed: typeof NO_HOLIDAY; onType: (typed: typeof NO_HOLIDAY) => void; reload: Props['reload'] };

export function NewHoliday({ typed, onType, reload }: NewProps) {
  const { t } = useTranslation();
  const { busy, sending, act } = useRecord(null, { title: t('mobile.acc3.ui.error'), errorText: taxErr });
  const { day, name } = typed;
  const add = () =>
    act(
      'add',
      () => addTaxHoliday({ day, name: name.trim() || null }),
      () => {
        onType(NO_HOLIDAY);
        reload();
      },
    );
  return (
    <Sending value={sending}>
      <FormSection icon="plus" title={t('tax.add')}>
        <DateField sheet clearable label={t('tax.date')} value={day} onChange={(day) => onType({ day, name })} />
        <Field label={t('tax.holiday_name')} value={name} onChangeText={(name) => onType({ day, name })} />
        <Button label={t('tax.add')} busy={busy !== null} disabled={!day} onPress={add} />
      </FormSection>
    </Sending>
  );
}
