import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { DateField } from '@/ui/dateField';
import { Field, FormSection, ToggleRow } from '@/ui/form';
import { NONE } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { taxErr } from '@/workspaces/tax/errors';
import { useTaxLists } from '@/workspaces/tax/lists';
import { fetchTaxRule, saveTaxRule, type TaxRule } from '@/workspaces/tax/settings';

/** An empty first day is today. */
const START = {
  tax_code: 'vat',
  frequency: 'monthly',
  return_day: 20 as number | null,
  return_month_offset: 1 as number | null,
  pay_day: 20 as number | null,
  pay_month_offset: 1 as number | null,
  enabled: true,
  valid_from: '',
  confirmed: false,
  note: '',
};
const toForm = ({ id: _, ...rule }: TaxRule): typeof START => ({ ...rule, note: rule.note ?? '' });

const range = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, i) => from + i);
const DAYS = range(1, 31);
const OFFSETS = range(-12, 12);

export default function RuleScreen() {
  const { id } = useParams();
  return <Rule key={id} id={id === 'new' ? undefined : id} />;
}

/** When the return of a tax is filed, and when it is paid. */
function Rule({ id }: { id?: string }) {
  const { t } = useTranslation();
  const now = useToday();
  const codes = useTaxLists();
  const close = useClose('/manage/finance/tax/settings');
  const edits = useAuthStore(({ claims }) => hasPerm(claims, 'finance.tax_reports.edit'));
  const rule = useForm(id ? () => fetchTaxRule(id) : null, toForm, START, { errorText: taxErr });
  const { form, set } = rule;
  const tax = codeText('tax.code.', form.tax_code);
  useHeader({ title: id ? (rule.data ? tax : '') : t('tax.new_rule') });
  const save = () => {
    const body = { ...form, valid_from: form.valid_from || now, note: form.note.trim() || null };
    return rule.act('save', () => saveTaxRule(id, body), close);
  };
  const number = (
    title: string,
    field: 'return_day' | 'return_month_offset' | 'pay_day' | 'pay_month_offset',
    numbers: readonly number[],
  ) => (
    <SelectField
      captioned
      title={title}
      options={[{ id: null, label: NONE }, ...numbers.map((n) => ({ id: String(n), label: String(n) }))]}
      selectedId={form[field] === null ? null : String(form[field])}
      onSelect={(n) => set({ [field]: n === null ? null : Number(n) })}
    />
  );
  const deadline = (due: string, of: 'return' | 'pay') => (
    <>
      {number(`${due} — ${t('tax.day')}`, `${of}_day`, DAYS)}
      {number(t('tax.month_offset'), `${of}_month_offset`, OFFSETS)}
    </>
  );
  return (
    <FormScreen saveLabel={t('common.save')} onSave={save} record={rule} disabled={!edits}>
      <FormSection icon="file-document-outline" title={t('tax.col_report')}>
        {id ? (
          <Text style={kit.text}>{tax}</Text>
        ) : (
          <SelectField
            title={t('tax.col_report')}
            options={codes('tax_codes', form.tax_code).map((code) => ({
              id: code,
              label: codeText('tax.code.', code),
            }))}
            selectedId={form.tax_code}
            onSelect={(tax_code) => tax_code && set({ tax_code })}
          />
        )}
        <SelectField
          captioned
          title={t('tax.col_frequency')}
          options={codes('frequencies', form.frequency).map((code) => ({
            id: code,
            label: codeText('tax.freq.', code),
          }))}
          selectedId={form.frequency}
          onSelect={(frequency) => frequency && set({ frequency })}
        />
        <DateField
          sheet
          required
          label={t('tax.valid_from')}
          value={form.valid_from || now}
          onChange={(valid_from) => set({ valid_from })}
        />
      </FormSection>
      <FormSection icon="calendar-clock" title={t('tax.col_due')}>
        {deadline(t('tax.return_due'), 'return')}
        {deadline(t('tax.pay_due'), 'pay')}
        <Text style={kit.muted}>{t('tax.weekend_rule')}</Text>
      </FormSection>
      <FormSection>
        <ToggleRow title={t('common.status_active')} value={form.enabled} onChange={(enabled) => set({ enabled })} />
        <ToggleRow title={t('tax.confirmed')} value={form.confirmed} onChange={(confirmed) => set({ confirmed })} />
        <Field multiline label={t('tax.note')} value={form.note} onChangeText={(note) => set({ note })} />
      </FormSection>
    </FormScreen>
  );
}
