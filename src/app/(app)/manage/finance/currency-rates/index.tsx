import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { ChipSet } from '@/ui/chipSet';
import { fmtDate, joined } from '@/ui/format';
import { HeaderActions, HeaderSquare } from '@/ui/header';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { ListRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { BankImport } from '@/workspaces/finance/rate/bankImport';
import { fetchCurrencyRates, fmtRate, RATE_CURRENCIES } from '@/workspaces/finance/rates';

/** What a unit of each currency is worth in manats, day by day. */
export default function CurrencyRatesScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const manages = useAuthStore(({ claims }) => hasPerm(claims, 'fx.rate.manage'));
  const [currency, setCurrency] = useState<string | null>(null);
  const { data, error, refreshing, reload } = useFresh(() => fetchCurrencyRates(currency), {
    question: currency ?? '',
  });
  useHeader({
    headerRight: () =>
      manages && (
        <HeaderActions>
          <HeaderSquare
            icon="calendar-today"
            label={t('mobile.fin2.cr.today_short')}
            onPress={() => router.navigate('/manage/finance/currency-rates/today')}
          />
        </HeaderActions>
      ),
  });
  const open = (id: string) => router.navigate({ pathname: '/manage/finance/currency-rates/[id]', params: { id } });
  return (
    <ListFrame
      items={data}
      keyOf={(rate) => rate.id}
      row={({ id, currency_code, rate_date, rate, source, note, used_at }) => (
        <ListRow
          icon="swap-horizontal"
          tint={source === 'cbar' ? 'blue' : 'orange'}
          title={joined(currency_code, fmtDate(rate_date))}
          subtitle={joined(source === 'cbar' ? 'CBAR' : t('mobile.fin2.cr.source_manual'), note)}
          value={fmtRate(rate)}
          badge={used_at ? { label: t('mobile.fin2.cr.locked'), tone: 'orange' } : null}
          onPress={manages && !used_at ? () => open(id) : undefined}
        />
      )}
      head={
        <>
          {manages && <AddButton label={t('mobile.fin2.cr.rate_add')} onPress={() => open('new')} />}
          <ChipSet
            options={[null, ...RATE_CURRENCIES]}
            value={currency}
            onChange={(code) => setCurrency(code === currency ? null : code)}
            labelOf={(code) => code ?? t('mobile.fin2.all')}
            look="tint"
          />
          {manages && <BankImport onDone={() => reload()} />}
        </>
      }
      foot={data?.some((rate) => rate.used_at) && <Text style={kit.muted}>{t('mobile.fin2.cr.used_hint')}</Text>}
      error={error}
      errorAbove
      empty={t('mobile.fin2.cr.no_rates')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}
