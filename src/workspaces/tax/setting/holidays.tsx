import { useTranslation } from 'react-i18next';
import { Button } from '@/ui/button';
import { DateField } from '@/ui/dateField';
import { ask } from '@/ui/dialog';
import { Field, FormSection } from '@/ui/form';
import { fmtDate } from '@/ui/format';
import { ListRow } from '@/ui/rows';
import { useRecord, useRowAction } from '@/ui/useRecord';
import { Sending } from '@/ui/working';
import { taxErr } from '../errors';
import { addTaxHoliday, deleteTaxHoliday, type TaxHoliday } from '../settings';

type Props = { holiday: TaxHoliday; edits: boolean; reload: () => unknown };

export function Holiday({ holiday, edits, reload }: Props) {
  const { t } = useTranslation();
  const { id, day, name } = holiday;
  const { busy, act } = useRowAction(reload, { title: t('mobile.acc3.ui.error'), errorText: taxErr, row: holiday });
  const remove = async () => {
    if (await ask({ title: t('common.delete'), message: fmtDate(day), yes: t('common.delete'), danger: true }))
      await act('delete', () => deleteTaxHoliday(id));
  };
  return (
    <ListRow title={fmtDate(day)} subtitle={name}>
      {edits && (
        <Button
          size="s"
          look="soft"
          tone="red"
          label={t('common.delete')}
          busy={busy !== null}
          onPress={remove}
          style={{ alignSelf: 'flex-start', marginTop: 6 }}
        />
      )}
    </ListRow>
  );
}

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
