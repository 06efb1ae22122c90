import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { pressedForm, pressedIn } from '@/core/sendOnce';
import { codeText } from '@/i18n/codeText';
import { i18n } from '@/i18n/i18n';
import { ChipSet, OneChip } from '@/ui/chipSet';
import { DayField } from '@/ui/dayField';
import { ask } from '@/ui/dialog';
import { Field, FieldLabel, FormSection, ToggleRow } from '@/ui/form';
import { fmtDate, joined } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { MonthStepper } from '@/ui/monthPicker';
import { DecimalField, DigitField, MoneyField } from '@/ui/numberField';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useHeader } from '@/ui/useHeader';
import { useForm } from '@/ui/useRecord';
import { fetchEmployee } from '../employees';
import { hrErr } from '../errors';
import { mask, staffLabel } from '../kit';
import { fetchLeaveTypes } from '../leaveTypes';
import { fetchSalaryComponents } from '../organisation';
import {
  addRecord,
  type Contract,
  fetchRecords,
  fetchUnusedVacation,
  saveUnusedVacation,
  terminateContract,
  unusedOf,
  WEEKDAYS,
} from '../records';
import {
  bodyOf,
  type FieldSpec,
  FORMS,
  isNeeded,
  isReady,
  isUnreadable,
  type Section,
  type Side,
  startOf,
  type Values,
} from './forms';
import { useStaffRights } from './rights';

type Loaded = Side & { contract?: Contract };
/** The employee, and what this form chooses from: a list that did not come is not an empty one. */
async function load(id: string, section: Section, rowId: string): Promise<Loaded> {
  const [employee, components, leaveTypes, contracts] = await Promise.all([
    fetchEmployee(id),
    section === 'components' ? fetchSalaryComponents() : [],
    section === 'unused-vacation' ? fetchLeaveTypes() : [],
    section === 'terminate' ? fetchRecords('contracts', id).catch(() => []) : [],
  ]);
  return { employee, components, leaveTypes, contract: contracts.find((one) => one.id === rowId) };
}

/** What the new record changes, or why there is nothing to choose. */
function aboutOf(section: Section, { employee, components, contract }: Loaded): string | null {
  const { t } = i18n;
  if (section === 'status')
    return `${t('mobile.hr2.w.status')}: ${codeText('mobile.hr2.w.statuses.', employee.employment_status)}`;
  if (section === 'components' && components.length === 0) return t('mobile.hr2.w.no_components_hint');
  if (!contract) return null;
  const until = contract.end_date ? fmtDate(contract.end_date) : t('mobile.hr2.w.open_ended');
  const days = `${fmtDate(contract.start_date)} → ${until}`;
  return joined(contract.contract_no, codeText('mobile.hr2.w.types.', contract.contract_type), days);
}

type Props = {
  /** The employee. */
  id: string;
  section: Section;
  /** The contract that ends. */
  rowId?: string;
};

/** Adds one dated record to an employee's papers, or ends a contract. */
export function RecordForm({ id, section, rowId = '' }: Props) {
  const { t } = useTranslation();
  const month = useToday().slice(0, 7);
  const spec = FORMS[section];
  const rights = useStaffRights();
  const may = spec.needs === 'pay' ? rights.pays : rights.writes;
  const close = useClose(`/manage/hr/employees/${encodeURIComponent(id)}`);
  const record = useForm<Loaded, Values>(
    () => load(id, section, rowId),
    (side) => startOf(section, side),
    {},
    // Who has been dismissed meanwhile is not sent on leave.
    {
      errorText: hrErr,
      terms: ({ employee }) => (section === 'status' ? employee.employment_status : undefined),
      proposes: true,
    },
  );
  const { form, set, data: side } = record;
  const employee = side && staffLabel(side.employee);
  useHeader({ title: joined(t(spec.title), side?.employee.name) });

  /** A month has one record: whoever enters another one sees what it would replace. */
  const mayReplace = async (of: string) => {
    const there = unusedOf(await fetchUnusedVacation(id), of);
    if (!there) return true;
    const what = joined(of, !!there.days && `${t('mobile.hr2.w.days')}: ${there.days}`, mask(there.gross_amount));
    const yes = t('mobile.hr2.w.replace');
    return ask({ title: t('mobile.hr2.w.replace_q'), message: what, yes, danger: true });
  };
  const save = (side: Side) => {
    if (isUnreadable(spec, form, side)) return record.refuse(t('mobile.crm2.bad_number'));
    const body = bodyOf(spec, form);
    if (section === 'terminate')
      return record.act(
        'save',
        () => terminateContract(id, rowId, body as { end_date: string; reason: string }),
        close,
      );
    if (section !== 'unused-vacation') return record.act('save', () => addRecord(section, id, body), close);
    const of = form.month || month;
    const { days, leave_type_id, deduct_balance, gross_amount, note } = body as Record<string, never>;
    const sent = form.mode === 'days' ? { days, leave_type_id, deduct_balance, note } : { gross_amount, note };
    const replace = async () => {
      const pressed = pressedForm() ?? {};
      const may = await mayReplace(of);
      if (may) await pressedIn(pressed, () => saveUnusedVacation(id, of, sent));
      return may;
    };
    return record.act('save', replace, (saved) => saved && close());
  };
  const about = side && aboutOf(section, side);
  return (
    <FormScreen
      record={record}
      saveLabel={t(spec.save ?? 'common.save')}
      disabled={!may || !side || !isReady(spec, form) || (section === 'terminate' && !rowId)}
      onSave={() => (side ? save(side) : undefined)}
    >
      {side && (
        <FormSection title={t(spec.title)} subtitle={spec.hint && t(spec.hint)}>
          <Text style={kit.strong}>{employee}</Text>
          {about ? <Text style={kit.muted}>{about}</Text> : null}
          {spec.fields.map((one) =>
            one.shown && !one.shown(form, side) ? null : (
              <Input
                key={one.name}
                of={one}
                side={side}
                month={month}
                value={form[one.name]}
                required={isNeeded(one, form)}
                onChange={(value) => set({ [one.name]: value })}
              />
            ),
          )}
        </FormSection>
      )}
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
