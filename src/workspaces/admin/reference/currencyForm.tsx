import { useTranslation } from 'react-i18next';
import { type Currency, deleteCurrency, fetchCurrencies, saveCurrency } from '@/core/company/currencies';
import { Across, Field, FormSection, ToggleRow } from '@/ui/form';
import { RecordForm } from '@/ui/listRecordForm';
import { DigitField } from '@/ui/numberField';

const toForm = ({ code, symbol, decimals, is_base, active }: Currency) => ({
  code,
  symbol: symbol ?? '',
  decimals: String(decimals ?? 2),
  is_base: is_base ?? false,
  active,
});

export function CurrencyForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  return (
    <RecordForm
      home="/manage/admin/currencies"
      id={id}
      list={fetchCurrencies}
      toForm={toForm}
      start={{ code: '', symbol: '', decimals: '2', is_base: false, active: true }}
      check={({ code, symbol }) =>
        !code.trim()
          ? t('mobile.currencies_form.required_code')
          : !symbol.trim()
            ? t('mobile.currencies_form.required_symbol')
            : null
      }
      save={({ code, symbol, decimals, ...flags }) =>
        saveCurrency(id, {
          ...flags,
          code: code.trim().toUpperCase(),
          symbol: symbol.trim(),
          decimals: decimals === '' ? 2 : Math.min(6, Number(decimals)),
        })
      }
      saveLabel={t('mobile.currencies_form.save')}
      remove={{
        title: () => t('mobile.currencies_form.delete_confirm_title'),
        message: t('mobile.currencies_form.delete_confirm_message'),
        yes: t('mobile.currencies_form.delete'),
        no: t('mobile.currencies_form.cancel'),
        run: deleteCurrency,
      }}
    >
      {(form, set) => (
        <>
          <FormSection
            icon="currency-usd"
            title={t('mobile.mgmt.sec_currency')}
            subtitle={t('mobile.mgmt.sec_currency_sub')}
          >
            <Across>
              <Field
                required
                label={t('mobile.currencies_form.code')}
                placeholder="USD"
                maxLength={10}
                autoCapitalize="characters"
                autoCorrect={false}
                value={form.code}
                onChangeText={(code) => set({ code: code.toUpperCase() })}
              />
              <Field
                required
                label={t('mobile.currencies_form.symbol')}
                placeholder="$"
                maxLength={10}
                value={form.symbol}
                onChangeText={(symbol) => set({ symbol })}
              />
            </Across>
            <DigitField
              label={t('mobile.currencies_form.decimals')}
              maxLength={1}
              value={form.decimals}
              onChange={(decimals) => set({ decimals })}
            />
          </FormSection>
          <FormSection icon="cog-outline" title={t('mobile.mgmt.settings')}>
            <ToggleRow
              title={t('mobile.currencies_form.is_base')}
              subtitle={t('mobile.mgmt.currency_base_sub')}
              value={form.is_base}
              onChange={(is_base) => set({ is_base })}
            />
            <ToggleRow
              title={t('mobile.currencies_form.active')}
              value={form.active}
              onChange={(active) => set({ active })}
            />
          </FormSection>
        </>
      )}
    </RecordForm>
  );
}
