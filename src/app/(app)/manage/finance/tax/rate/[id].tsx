import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { DateField } from '@/ui/dateField';
import { Field, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { MoneyField } from '@/ui/numberField';
import { dec, dotted, isBadMoney, sendDec } from '@/ui/numbers';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { taxErr } from '@/workspaces/tax/errors';
import { EXCISE, rateCodes, rateName } from '@/workspaces/tax/setting/labels';
import { fetchTaxRate, fetchTaxRates, saveTaxRate, type TaxRate } from '@/workspaces/tax/settings';

/** An empty first day is today. */
const START = { code: 'vat', rate: '', threshold: '', valid_from: '', confirmed: false, note: '' };
const toForm = ({ code, rate, threshold, valid_from, confirmed, note }: TaxRate): typeof START => ({
  code,
  rate: dec(rate),
  threshold: dec(threshold),
  valid_from,
  confirmed,
  note: note ?? '',
});

export default function RateScreen() {
  const { id } = useParams();
  return <Rate key={id} id={id === 'new' ? undefined : id} />;
}

/** At which rate a tax is reckoned from a day on. */
function Rate({ id }: { id?: string }) {
  const { t } = useTranslation();
  const now = useToday();
  const close = useClose('/manage/finance/tax/settings');
  const edits = useAuthStore(({ claims }) => hasPerm(claims, 'finance.tax_reports.edit'));
  const known = useFresh(id ? null : fetchTaxRates, { focus: false });
  const rate = useForm(id ? () => fetchTaxRate(id) : null, toForm, START, { errorText: taxErr });
  const { form, set } = rate;
  const isExcise = form.code.startsWith(EXCISE);
  useHeader({ title: id ? (rate.data ? rateName(form.code) : '') : t('tax.new_rate') });
  const save = () => {
    if (isBadMoney(form.rate, form.threshold)) return rate.refuse(t('mobile.crm2.bad_number'));
    const body = {
      ...form,
      rate: dotted(form.rate),
      threshold: sendDec(form.threshold),
      valid_from: form.valid_from || now,
      note: form.note.trim() || null,
    };
    return rate.act('save', () => saveTaxRate(id, body), close);
  };
  return (
    <FormScreen saveLabel={t('common.save')} onSave={save} record={rate} disabled={!edits || !form.rate.trim()}>
      <FormSection icon="percent-outline" title={t('tax.rate_code')}>
        {id ? (
          <Text style={kit.text}>{rateName(form.code)}</Text>
        ) : (
          <>
            <SelectField
              title={t('tax.rate_code')}
              options={rateCodes((known.data ?? []).map(({ code }) => code)).map((code) => ({
                id: code,
                label: rateName(code),
              }))}
              selectedId={isExcise ? 'excise' : form.code}
              onSelect={(code) => code && set({ code: code === 'excise' ? EXCISE : code })}
            />
            {isExcise && (
              <Field
                label={t('tax.excise_code')}
                value={form.code.slice(EXCISE.length)}
                onChangeText={(code) => set({ code: EXCISE + code.trim() })}
                autoCapitalize="none"
                autoCorrect={false}
              />
            )}
          </>
        )}
        <MoneyField required label={t('tax.rate')} value={form.rate} onChange={(typed) => set({ rate: typed })} />
        <MoneyField label={t('tax.threshold')} value={form.threshold} onChange={(threshold) => set({ threshold })} />
        <DateField
          sheet
          required
          label={t('tax.valid_from')}
          value={form.valid_from || now}
          onChange={(valid_from) => set({ valid_from })}
        />
        <Text style={kit.muted}>{t('tax.rate_unit_hint')}</Text>
      </FormSection>
      <FormSection>
        <ToggleRow title={t('tax.confirmed')} value={form.confirmed} onChange={(confirmed) => set({ confirmed })} />
        <Field multiline label={t('tax.note')} value={form.note} onChangeText={(note) => set({ note })} />
      </FormSection>
    </FormScreen>
  );
}
