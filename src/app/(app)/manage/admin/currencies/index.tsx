import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { type Currency, fetchCurrencies } from '@/core/company/currencies';
import { DataList } from '@/ui/dataList';
import { ListRow } from '@/ui/rows';
import { colors } from '@/ui/theme';

export default function CurrencyList() {
  const { t } = useTranslation();
  return (
    <DataList
      load={() => fetchCurrencies()}
      keyExtractor={({ id }) => id}
      renderItem={(row) => <Row row={row} />}
      emptyText={t('mobile.mgmt.empty_currencies')}
      add={{ label: t('mobile.currencies_form.new_title'), to: '/manage/admin/currencies/new' }}
    />
  );
}

function Row({ row }: { row: Currency }) {
  const { t } = useTranslation();
  const router = useRouter();
  return (
    <ListRow
      icon="currency-usd"
      tint="green"
      title={row.code}
      subtitle={t('mobile.mgmt.decimals', { count: row.decimals ?? 2 })}
      value={row.symbol ?? undefined}
      valueColor={row.active ? undefined : colors.textMuted}
      badge={
        row.is_base
          ? { label: t('mobile.mgmt.base'), tone: 'purple' }
          : row.active
            ? null
            : { label: t('mobile.mgmt.status_inactive'), tone: 'grey' }
      }
      onPress={() => router.navigate({ pathname: '/manage/admin/currencies/[id]', params: { id: row.id } })}
    />
  );
}
