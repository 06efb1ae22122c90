import type { Href } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { ChipSet, OneChip } from '@/ui/chipSet';
import { DayField } from '@/ui/dayField';
import { ask } from '@/ui/dialog';
import { Field, FieldLabel, FormSection, ToggleRow } from '@/ui/form';
import { joined } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { MonthStepper } from '@/ui/monthPicker';
import { DecimalField, DigitField, MoneyField } from '@/ui/numberField';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useHeader } from '@/ui/useHeader';
import { useForm } from '@/ui/useRecord';
import { hrErr } from '../errors';
import { mask } from '../kit';
import { addRecord, fetchUnusedVacation, saveUnusedVacation, terminateContract, unusedOf, WEEKDAYS } from '../records';
import {
  bodyOf,
  type FieldSpec,
  FORMS,
  isReady,
  isRequired,
  isUnreadable,
  type Section,
  type Side,
  startOf,
  type Values,
} from './forms';
import { useStaffRights } from './rights';

type Props = {
  section: Section;
  side: Side;
  /** The contract that ends, and what it is. */
  rowId?: string;
  about?: string | null;
};

/** Adds one dated record to an employee's papers, or ends a contract. */
export function RecordForm({ section, side, rowId = '', about }: Props) {
  const { t } = useTranslation();
  const month = useToday().slice(0, 7);
  const spec = FORMS[section];
  const { id, name } = side.employee;
  const rights = useStaffRights();
  const may = spec.needs === 'pay' ? rights.pays : rights.writes;
  const close = useClose(`/manage/hr/employees/${encodeURIComponent(id)}` as Href);
  const record = useForm<never, Values>(null, () => ({}), startOf(section, side), { errorText: hrErr });
  const { form, set } = record;
  useHeader({ title: joined(t(spec.title), name) });

  /** A month has one record: whoever enters another one sees what it would replace. */
  const mayReplace = async (of: string) => {
    const rows = await fetchUnusedVacation(id).catch((e) => record.refuse(hrErr(e)));
    const there = rows && unusedOf(rows, of);
    if (!there) return !!rows;
    const what = joined(of, !!there.days && `${t('mobile.hr2.w.days')}: ${there.days}`, mask(there.gross_amount));
    const yes = t('mobile.hr2.w.replace');
    return ask({ title: t('mobile.hr2.w.replace_q'), message: what, yes, danger: true });
  };
  const save = async () => {
    if (isUnreadable(spec, form)) return record.refuse(t('mobile.crm2.bad_number'));
    const body = bodyOf(spec, form);
    if (section === 'terminate')
      return record.act(
        'save',
        () => terminateContract(id, rowId, body as { end_date: string; reason: string }),
        close,
      );
    if (section !== 'unused-vacation') return record.act('save', () => addRecord(section, id, body), close);
    const of = form.month || month;
    if (!(await mayReplace(of))) return;
    const { days, leave_type_id, deduct_balance, gross_amount, note } = body as Record<string, never>;
    const sent = form.mode === 'days' ? { days, leave_type_id, deduct_balance, note } : { gross_amount, note };
    return record.act('save', () => saveUnusedVacation(id, of, sent), close);
  };
  return (
    <FormScreen
      record={record}
      saveLabel={t(spec.save ?? 'common.save')}
      disabled={!may || !isReady(spec, form)}
      onSave={save}
    >
      <FormSection title={t(spec.title)} subtitle={spec.hint && t(spec.hint)}>
        {about ? <Text style={kit.muted}>{about}</Text> : null}
        {spec.fields.map((one) =>
          one.shown && !one.shown(form, side) ? null : (
            <Input
              key={one.name}
              of={one}
              side={side}
              month={month}
              value={form[one.name]}
              required={isRequired(one, form)}
              onChange={(value) => set({ [one.name]: value })}
            />
          ),
        )}
      </FormSection>
    </FormScreen>
  );
}

type InputProps = {
  of: FieldSpec;
  side: Side;
  month: string;
  value: string;
  required: boolean;
  onChange: (value: string) => void;
};

function Input({ of, side, month, value, required, onChange }: InputProps) {
  const { t } = useTranslation();
  const now = useToday();
  const { kind, placeholder, named, options, none } = of;
  const label = typeof of.label === 'string' ? t(of.label) : of.label.text;
  const helper = of.hint && t(of.hint);
  const text = { label, required, value, placeholder, helper };
  const nameOf = (id: string) => (typeof named === 'function' ? named(id, side) : codeText(named ?? '', id));
  switch (kind) {
    case 'money':
      return <MoneyField {...text} comma="first" onChange={onChange} />;
    case 'decimal':
      return <DecimalField {...text} comma="first" onChange={onChange} />;
    case 'whole':
      return <DigitField {...text} onChange={onChange} />;
    case 'switch':
      return <ToggleRow title={label} value={value === '1'} onChange={(on) => onChange(on ? '1' : '')} />;
    case 'month':
      return <MonthStepper period={value || month} onChange={onChange} />;
    case 'day':
      return (
        <DayField
          label={label}
          required={required}
          clear={!required && !!value}
          value={value || (required ? now : '')}
          onChange={onChange}
          after="1950-01-01"
          until="2099-12-31"
          opens={now}
        />
      );
    case 'choice':
      return (
        <SelectField
          title={label}
          captioned
          required={required}
          placeholder="—"
          options={[
            ...(none ? [{ id: null, label: '—' }] : []),
            ...(options?.(side) ?? []).map((id) => ({ id, label: nameOf(id) })),
          ]}
          selectedId={value || (none ? null : undefined)}
          onSelect={(id) => onChange(id ?? '')}
        />
      );
    case 'chips':
      return (
        <View style={{ gap: 6 }}>
          <FieldLabel>{label}</FieldLabel>
          <ChipSet options={options?.(side) ?? []} value={value} onChange={onChange} labelOf={nameOf} />
        </View>
      );
    case 'weekdays':
      return (
        <View style={{ gap: 6 }}>
          <FieldLabel>{label}</FieldLabel>
          <View style={kit.wrap}>
            {WEEKDAYS.map((day, i) => (
              <OneChip
                key={day}
                look="pill"
                label={t(`mobile.hr2.w.weekdays.${day}`)}
                on={value[i] === '1'}
                onPress={() => onChange(value.slice(0, i) + (value[i] === '1' ? '0' : '1') + value.slice(i + 1))}
              />
            ))}
          </View>
        </View>
      );
    case 'time':
      return (
        <Field
          {...text}
          keyboardType="numbers-and-punctuation"
          onChangeText={(typed) => onChange(typed.replace(/[^\d:]/g, '').slice(0, 5))}
        />
      );
    case 'capitals':
      return (
        <Field
          {...text}
          autoCapitalize="characters"
          autoCorrect={false}
          onChangeText={(typed) => onChange(typed.toUpperCase())}
        />
      );
    default:
      return <Field {...text} multiline={kind === 'note'} onChangeText={onChange} />;
  }
}
