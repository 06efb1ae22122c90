import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { Bin } from '@/ui/bin';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { Across, ChoiceChips, Field, FormSection } from '@/ui/form';
import { InnerRow } from '@/ui/innerRow';
import { DigitField } from '@/ui/numberField';
import { kit } from '@/ui/styles';
import { fonts } from '@/ui/theme';
import {
  type AvtoPart,
  addPartFitment,
  addPartNumber,
  deletePartFitment,
  deletePartNumber,
  NUMBER_KINDS,
} from '../parts';
import { plainCapitals } from '../reception/draft';
import { type FitForm, fitmentOfForm, NO_FIT, NO_NUMBER, type NumberForm, numberOfForm } from './partForm';
import type { PartActs } from './stockCard';
import { fitmentText, numberKind } from './texts';

// The numbers of a part and the cars that it fits. Those of a new part are sent with it, those of a stored one at once.

type RowProps<R> = { row: R; onChange: (row: R) => void };
type RowsProps<R> = { rows: readonly R[]; onChange: (rows: readonly R[]) => void };
/** What is typed for the next one. "Save" adds it, too. */
type StoredProps<R> = RowProps<R> & { part: AvtoPart; record: PartActs };

const block = (i: number) => [{ gap: 10 }, i > 0 && { ...kit.divided, paddingTop: 12 }];
const withRow = <R,>(rows: readonly R[], i: number, row: R) => rows.map((one, at) => (at === i ? row : one));

function NumberRow({ row, onChange }: RowProps<NumberForm>) {
  const { t } = useTranslation();
  return (
    <>
      <ChoiceChips
        options={NUMBER_KINDS}
        selected={row.kind}
        onSelect={(kind) => onChange({ ...row, kind })}
        labelOf={(kind) => t(`partsA.n_${kind}`)}
      />
      <Across>
        <Field
          label={t('partsA.number')}
          selectTextOnFocus
          autoCapitalize="characters"
          autoCorrect={false}
          style={fonts.mono}
          value={row.number}
          onChangeText={(number) => onChange({ ...row, number: plainCapitals(number) })}
        />
        <Field label={t('partsA.part_brand')} value={row.brand} onChangeText={(brand) => onChange({ ...row, brand })} />
      </Across>
    </>
  );
}

function FitRow({ row, onChange }: RowProps<FitForm>) {
  const { t } = useTranslation();
  return (
    <>
      <Across>
        <Field label={t('partsA.f_make')} value={row.make} onChangeText={(make) => onChange({ ...row, make })} />
        <Field label={t('partsA.f_model')} value={row.model} onChangeText={(model) => onChange({ ...row, model })} />
      </Across>
      <Across>
        <DigitField
          most={4}
          label={t('partsA.f_year_from')}
          value={row.from}
          onChange={(from) => onChange({ ...row, from })}
        />
        <DigitField most={4} label={t('partsA.f_year_to')} value={row.to} onChange={(to) => onChange({ ...row, to })} />
        <Field
          label={t('partsA.f_engine')}
          value={row.engine}
          onChangeText={(engine) => onChange({ ...row, engine })}
        />
      </Across>
    </>
  );
}

export function NewNumbers({ rows, onChange }: RowsProps<NumberForm>) {
  const { t } = useTranslation();
  return (
    <FormSection icon="pound" title={t('partsA.numbers')}>
      {rows.map((row, i) => (
        <View key={i} style={block(i)}>
          <NumberRow row={row} onChange={(next) => onChange(withRow(rows, i, next))} />
        </View>
      ))}
      <Button look="soft" icon="plus" label={t('partsA.add_number')} onPress={() => onChange([...rows, NO_NUMBER])} />
    </FormSection>
  );
}

export function NewFitment({ rows, onChange }: RowsProps<FitForm>) {
  const { t } = useTranslation();
  return (
    <FormSection icon="car-outline" title={t('partsA.fitment')} subtitle={t('partsA.fitment_hint')}>
      {rows.map((row, i) => (
        <View key={i} style={block(i)}>
          <FitRow row={row} onChange={(next) => onChange(withRow(rows, i, next))} />
        </View>
      ))}
      <Button look="soft" icon="plus" label={t('partsA.add_fitment')} onPress={() => onChange([...rows, NO_FIT])} />
    </FormSection>
  );
}

/** Asks before a line is deleted. */
function useRemoval({ act }: PartActs) {
  const { t } = useTranslation();
  return async (message: string, work: () => Promise<unknown>) => {
    const question = { title: t('mobile.avto2.delete_q'), message, yes: t('common.delete'), danger: true };
    if (await ask(question)) await act('delete', work);
  };
}

export function StoredNumbers({ part, record, row, onChange }: StoredProps<NumberForm>) {
  const { t } = useTranslation();
  const remove = useRemoval(record);
  const add = () =>
    record.act(
      'number',
      () => addPartNumber(part.id, numberOfForm(row)),
      () => onChange({ ...row, number: '' }),
    );
  return (
    <FormSection icon="pound" title={t('partsA.numbers')} subtitle={t('partsA.numbers_hint')}>
      {part.numbers.map((one, i) => (
        <InnerRow
          key={one.id}
          first={i === 0}
          title={one.number}
          sub={numberKind(one)}
          right={
            <Bin
              name={`${t('common.delete')}: ${one.number}`}
              disabled={record.busy !== null}
              onPress={() => remove(one.number, () => deletePartNumber(part.id, one.id))}
            />
          }
        />
      ))}
      <NumberRow row={row} onChange={onChange} />
      <Button
        look="soft"
        icon="plus"
        label={t('partsA.add_number')}
        busy={record.busy === 'number'}
        disabled={!row.number.trim()}
        onPress={add}
      />
    </FormSection>
  );
}

export function StoredFitment({ part, record, row, onChange }: StoredProps<FitForm>) {
  const { t } = useTranslation();
  const remove = useRemoval(record);
  const add = () =>
    record.act(
      'fitment',
      () => addPartFitment(part.id, fitmentOfForm(row)),
      () => onChange({ ...NO_FIT, make: row.make }),
    );
  return (
    <FormSection icon="car-outline" title={t('partsA.fitment')} subtitle={t('partsA.fitment_hint')}>
      {part.fitment.map((fit, i) => {
        const car = `${fit.make} ${fit.model ?? t('partsA.all_models')}`;
        return (
          <InnerRow
            key={fit.id}
            first={i === 0}
            title={fitmentText(t, fit)}
            right={
              <Bin
                name={`${t('common.delete')}: ${car}`}
                disabled={record.busy !== null}
                onPress={() => remove(car, () => deletePartFitment(part.id, fit.id))}
              />
            }
          />
        );
      })}
      <FitRow row={row} onChange={onChange} />
      <Button
        look="soft"
        icon="plus"
        label={t('partsA.add_fitment')}
        busy={record.busy === 'fitment'}
        disabled={!row.make.trim()}
        onPress={add}
      />
    </FormSection>
  );
}
