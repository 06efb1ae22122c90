import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { DateField } from '@/ui/dateField';
import { ask } from '@/ui/dialog';
import { anyError } from '@/ui/errors';
import { Field, FormSection } from '@/ui/form';
import { fmtDate, joined } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { DecimalField } from '@/ui/numberField';
import { dec, num } from '@/ui/numbers';
import { SelectField, withOwn } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { rateError } from '@/workspaces/finance/rate/errors';
import {
  type CurrencyRate,
  deleteCurrencyRate,
  fetchCurrencyRate,
  RATE_CURRENCIES,
  saveCurrencyRate,
} from '@/workspaces/finance/rates';

const FAILED = { save: 'mobile.fin2.cr.rate_save_failed', delete: 'mobile.fin2.cr.delete_failed' } as const;

/** An empty day is today. */
const NEW = { day: '', currency: 'USD', rate: '', note: '' };
const toForm = ({ rate_date, currency_code, rate, note }: CurrencyRate) => ({
  day: rate_date,
  currency: currency_code,
  rate: dec(rate),
  note: note ?? '',
});

export default function CurrencyRateScreen() {
  const { id } = useParams<{ id?: string }>();
  return <RateForm key={id} id={id === 'new' ? undefined : id} />;
}

function RateForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/finance/currency-rates');
  const now = useToday();
  const manages = useAuthStore(({ claims }) => hasPerm(claims, 'fx.rate.manage'));
  const record = useForm(id ? () => fetchCurrencyRate(id) : null, toForm, NEW, {
    errorText: (e, action) => (action ? rateError(e, FAILED[action as keyof typeof FAILED]) : anyError(e)),
  });
  const { data: saved, form, set } = record;
  useHeader({ title: t(id ? 'mobile.fin2.cr.rate_edit' : 'mobile.fin2.cr.rate_add') });
  const used = Boolean(saved?.used_at);
  const locked = used || !manages;
  const day = form.day || now;
  const rate = num(form.rate);

  const save = () => {
    const note = form.note.trim() || null;
    const body = { rate_date: day, currency_code: form.currency, rate, note };
    return record.act('save', () => saveCurrencyRate(id, body), close);
  };
  const remove = async ({ id, currency_code, rate_date }: CurrencyRate) => {
    const agreed = await ask({
      title: t('mobile.fin2.cr.delete_confirm'),
      message: joined(currency_code, fmtDate(rate_date)),
      yes: t('common.delete'),
      no: t('mobile.fin2.back'),
      danger: true,
    });
    if (agreed) await record.act('delete', () => deleteCurrencyRate(id), close);
  };
  return (
    <FormScreen
      saveLabel={t('common.save')}
      onSave={save}
      record={record}
      disabled={locked || !(rate > 0)}
      onDelete={saved && !locked ? () => remove(saved) : undefined}
      deleteLabel={t('common.delete')}
    >
      <FormSection>
        <DateField
          sheet
          required
          label={t('mobile.fin2.cr.date')}
          value={day}
          onChange={(picked) => set({ day: picked })}
          disabled={locked}
        />
        <SelectField
          required
          captioned
          title={t('mobile.fin2.fx.currency')}
          options={withOwn(
            RATE_CURRENCIES.map((code) => ({ id: code, label: code })),
            form.currency,
            form.currency,
          )}
          selectedId={form.currency}
          onSelect={(code) => code && set({ currency: code })}
          disabled={locked}
        />
        <DecimalField
          required
          label={t('mobile.fin2.cr.rate_azn')}
          helper={t('mobile.fin2.cr.rate_hint', { cur: form.currency })}
          comma="first"
          value={form.rate}
          onChange={(text) => set({ rate: text })}
          editable={!locked}
        />
        <Field
          multiline
          label={t('mobile.fin2.cr.note')}
          placeholder={t('mobile.fin2.cr.note_ph')}
          maxLength={500}
          value={form.note}
          onChangeText={(note) => set({ note })}
          editable={!locked}
        />
      </FormSection>
      {used && <Text style={kit.muted}>{t('mobile.fin2.cr.used_hint')}</Text>}
    </FormScreen>
  );
}
