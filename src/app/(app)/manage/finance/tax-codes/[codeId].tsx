import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { fetchPostableAccounts } from '@/core/company/ledgerAccounts';
import { hasPerm, useAuthStore } from '@/core/session';
import { ChipSet } from '@/ui/chipSet';
import { DateField } from '@/ui/dateField';
import { Field, FieldLabel, FormSection, ToggleRow } from '@/ui/form';
import { NONE } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { ListField, orNone } from '@/ui/listField';
import { fromList } from '@/ui/listRecordForm';
import { DecimalField } from '@/ui/numberField';
import { dec, isBadNumber, sendDec } from '@/ui/numbers';
import { withOwn } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { fonts } from '@/ui/theme';
import { useClose } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { accountOptions } from '@/workspaces/finance/options';
import { taxErr } from '@/workspaces/tax/errors';
import { Versions } from '@/workspaces/tax/taxCode/versionList';
import {
  CALC_METHODS,
  fetchTaxCodes,
  RECOVERABILITIES,
  saveTaxCode,
  TAX_TYPES,
  type TaxCode,
} from '@/workspaces/tax/taxCodes';

const loadAccounts = orNone(fetchPostableAccounts);

/** The version that is changed, or the one that a new version begins with, and all of its code. */
type Known = { version: TaxCode | null; base: TaxCode | null; versions: TaxCode[] };

/** An empty first day is today. */
const START = {
  code: '',
  name: '',
  name_ru: '',
  tax_type: 'vat' as TaxCode['tax_type'],
  rate: '',
  calc_method: 'on_top' as TaxCode['calc_method'],
  recoverability: 'full' as TaxCode['recoverability'],
  pct: '',
  input: null as string | null,
  output: null as string | null,
  line: '',
  from: '',
  to: '',
  confirmed: false,
  active: true,
  note: '',
};
function toForm({ version, base }: Known): typeof START {
  if (!base) return START;
  const { code, name, tax_type, calc_method, recoverability, confirmed, active } = base;
  return {
    ...{ code, name, tax_type, calc_method, recoverability, confirmed, active },
    name_ru: base.name_ru ?? '',
    rate: dec(base.rate),
    pct: dec(base.recoverable_pct),
    input: base.input_account_id,
    output: base.output_account_id,
    line: base.report_line ?? '',
    from: version?.valid_from ?? '',
    to: version?.valid_to ?? '',
    note: version?.note ?? '',
  };
}

export default function TaxCodeScreen() {
  const { codeId, from } = useParams();
  return <Code key={`${codeId} ${from}`} id={codeId === 'new' ? undefined : codeId} from={from} />;
}

/** A version of a tax code; without `id` a new one, `from` the one that it follows. */
function Code({ id, from }: { id?: string; from?: string }) {
  const { t } = useTranslation();
  const now = useToday();
  const close = useClose('/manage/finance/tax-codes');
  const edits = useAuthStore(({ claims }) => hasPerm(claims, 'accounting.post', 'finance.tax_reports.edit'));
  const accounts = useFresh(loadAccounts, { focus: false });
  const load = async (): Promise<Known> => {
    const all = await fetchTaxCodes();
    const version = id ? await fromList(Promise.resolve(all), id) : null;
    const base = version ?? all.find((one) => one.id === from) ?? null;
    return { version, base, versions: all.filter((one) => one.code === base?.code) };
  };
  // Returned to from a new version, it lists that one too.
  const record = useForm(id || from ? load : null, toForm, START, { errorText: taxErr, focus: true });
  const { data, form, set } = record;
  const base = data?.base;
  const code = base?.code;
  const title = id
    ? t('mobile.tax4.codes.tax_code', { code: code ?? '' })
    : code
      ? t('mobile.tax4.codes.new_version_of', { code })
      : t('mobile.tax4.codes.new_code');
  useHeader({ title });

  const save = () => {
    const { tax_type, calc_method, recoverability, confirmed, active, pct } = form;
    const isPartial = recoverability === 'partial';
    if (isBadNumber(form.rate) || (isPartial && isBadNumber(pct))) return record.refuse(t('mobile.crm2.bad_number'));
    const body = {
      ...{ tax_type, calc_method, recoverability, confirmed, active },
      code: form.code.trim(),
      name: form.name.trim(),
      name_ru: form.name_ru.trim() || null,
      rate: sendDec(form.rate),
      recoverable_pct: isBadNumber(pct) ? null : sendDec(pct),
      input_account_id: form.input,
      output_account_id: form.output,
      report_line: form.line.trim() || null,
      valid_from: form.from || now,
      valid_to: form.to || null,
      note: form.note.trim() || null,
    };
    return record.act('save', () => saveTaxCode(id, body), close);
  };
  const text = (field: 'name' | 'name_ru' | 'line' | 'note') => ({
    value: form[field],
    onChangeText: (typed: string) => set({ [field]: typed }),
    editable: edits,
  });
  const account = (title: string, field: 'input' | 'output', own?: string | null) => (
    <ListField
      captioned
      list={accounts}
      title={title}
      icon="book-outline"
      options={[{ id: null, label: NONE }, ...withOwn(accountOptions(accounts.data), form[field], own)]}
      selectedId={form[field]}
      onSelect={(chosen) => set({ [field]: chosen })}
      disabled={!edits}
    />
  );
  return (
    <FormScreen
      saveLabel={t('common.save')}
      onSave={save}
      record={record}
      disabled={!edits || !form.code.trim() || !form.name.trim()}
    >
      <FormSection icon="percent-outline" title={title}>
        <Field
          required
          label={t('mobile.tax4.codes.col_code')}
          value={form.code}
          onChangeText={(typed) => set({ code: typed })}
          autoCapitalize="characters"
          autoCorrect={false}
          editable={edits && !base}
          style={fonts.mono}
        />
        <Field required label={t('tax.name')} {...text('name')} />
        <Field label={t('mobile.tax4.codes.name_ru')} {...text('name_ru')} />
        <FieldLabel>{t('mobile.tax4.codes.col_type')}</FieldLabel>
        <ChipSet
          options={TAX_TYPES}
          value={form.tax_type}
          onChange={(tax_type) => set({ tax_type })}
          labelOf={(type) => t(`mobile.tax4.codes.type_${type}`)}
          disabled={!edits}
        />
        <DecimalField
          label={t('mobile.tax4.codes.col_rate')}
          comma="first"
          placeholder={NONE}
          value={form.rate}
          onChange={(rate) => set({ rate })}
          editable={edits}
        />
        <FieldLabel>{t('mobile.tax4.codes.col_method')}</FieldLabel>
        <ChipSet
          options={CALC_METHODS}
          value={form.calc_method}
          onChange={(calc_method) => set({ calc_method })}
          labelOf={(method) => t(`mobile.tax4.codes.method_${method}`)}
          disabled={!edits}
        />
        <FieldLabel>{t('mobile.tax4.codes.col_recovery')}</FieldLabel>
        <ChipSet
          options={RECOVERABILITIES}
          value={form.recoverability}
          onChange={(recoverability) => set({ recoverability })}
          labelOf={(part) => t(`mobile.tax4.codes.recovery_${part}`)}
          disabled={!edits}
        />
        {form.recoverability === 'partial' && (
          <DecimalField
            required
            label={t('mobile.tax4.codes.recoverable_pct')}
            comma="first"
            value={form.pct}
            onChange={(pct) => set({ pct })}
            editable={edits}
          />
        )}
      </FormSection>
      <FormSection title={t('mobile.tax4.codes.accounts_title')}>
        {account(t('mobile.tax4.codes.col_input_acc'), 'input', base?.input_account_code)}
        {account(t('mobile.tax4.codes.col_output_acc'), 'output', base?.output_account_code)}
        <Field label={t('mobile.tax4.codes.report_line')} {...text('line')} />
      </FormSection>
      <FormSection title={t('mobile.tax4.codes.validity')}>
        <DateField
          sheet
          required
          label={t('tax.valid_from')}
          value={form.from || now}
          onChange={(day) => set({ from: day })}
          disabled={!edits}
        />
        <DateField
          sheet
          clearable
          label={t('mobile.tax4.codes.valid_to')}
          value={form.to}
          onChange={(day) => set({ to: day })}
          disabled={!edits}
        />
        <ToggleRow
          title={t('mobile.tax4.codes.confirmed_by_source')}
          value={form.confirmed}
          onChange={(confirmed) => set({ confirmed })}
          disabled={!edits}
        />
        <ToggleRow
          title={t('common.status_active')}
          value={form.active}
          onChange={(active) => set({ active })}
          disabled={!edits}
        />
        <Field multiline label={t('tax.note')} {...text('note')} />
        {!id && base && <Text style={kit.muted}>{t('mobile.tax4.codes.new_version_hint')}</Text>}
      </FormSection>
      {data?.base && <Versions versions={data.versions} open={id} edits={edits} />}
    </FormScreen>
  );
}
