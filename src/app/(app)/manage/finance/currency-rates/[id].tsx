import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { ask } from '@/ui/dialog';
import { DateField } from '@/ui/docDate';
import { Field, FormSection } from '@/ui/form';
import { fmtDate, joined } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { DecimalField } from '@/ui/numberField';
import { dec, num } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { SelectField, withOwn } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { useClose } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useFill } from '@/ui/useFill';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useStay } from '@/ui/useStay';
import { rateError } from '@/workspaces/finance/rate/errors';
import {
  type CurrencyRate,
  deleteCurrencyRate,
  fetchCurrencyRate,
  RATE_CURRENCIES,
  saveCurrencyRate,
} from '@/workspaces/finance/rates';

/** An empty day is today. */
const NEW = { day: '', currency: 'USD', rate: '', note: '' };
const toForm = ({ rate_date, currency_code, rate, note }: CurrencyRate) => ({
  day: rate_date,
  currency: currency_code,
  rate: dec(rate),
  note: note ?? '',
});

export default function CurrencyRateScreen() {
  const { t } = useTranslation();
  const params = useParams<{ id?: string }>();
  const id = params.id === 'new' ? undefined : params.id;
  const found = useFresh(id ? () => fetchCurrencyRate(id) : null, { focus: false, question: id });
  useHeader({ title: t(id ? 'mobile.fin2.cr.rate_edit' : 'mobile.fin2.cr.rate_add') });
  if (!id) return <RateForm saved={null} />;
  if (!found.data) return <PageState error={found.error} onRetry={found.reload} />;
  return <RateForm saved={found.data} />;
}

function RateForm({ saved }: { saved: CurrencyRate | null }) {
  const { t } = useTranslation();
  const close = useClose('/manage/finance/currency-rates');
  const now = useToday();
  const manages = useAuthStore(({ claims }) => hasPerm(claims, 'fx.rate.manage'));
  const { busy, error, run } = useAction((e, name) =>
    rateError(e, name === 'save' ? 'mobile.fin2.cr.rate_save_failed' : 'mobile.fin2.cr.delete_failed'),
  );
  const { form, set } = useFill(saved, toForm, NEW);
  useStay(busy !== null);
  const used = Boolean(saved?.used_at);
  const locked = busy !== null || used || !manages;
  const day = form.day || now;
  const rate = num(form.rate);

  const save = () =>
    run('save', async () => {
      const note = form.note.trim() || null;
      await saveCurrencyRate(saved?.id, { rate_date: day, currency_code: form.currency, rate, note });
      close();
    });
  const remove = async ({ id, currency_code, rate_date }: CurrencyRate) => {
    const agreed = await ask({
      title: t('mobile.fin2.cr.delete_confirm'),
      message: joined(currency_code, fmtDate(rate_date)),
      yes: t('common.delete'),
      no: t('mobile.fin2.back'),
      danger: true,
    });
    if (!agreed) return;
    await run('delete', async () => {
      await deleteCurrencyRate(id);
      close();
    });
  };
  return (
    <FormScreen
      saveLabel={t('common.save')}
      onSave={save}
      saving={busy === 'save'}
      disabled={locked || !(rate > 0)}
      error={error}
      onDelete={saved && !locked ? () => remove(saved) : undefined}
      deleteLabel={t('common.delete')}
    >
      <FormSection>
        <DateField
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
