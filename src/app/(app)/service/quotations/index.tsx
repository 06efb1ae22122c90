import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { DataList } from '@/ui/dataList';
import { fmtDate, joined, money } from '@/ui/format';
import { ListRow } from '@/ui/rows';
import { toneOf } from '@/ui/theme';
import { fetchQuotations, type QuotationRow } from '@/workspaces/service/quotations';
import { QUOTE_TONE, quoteStatusText } from '@/workspaces/service/texts';

/** What jobs would cost. */
export default function Quotations() {
  const { t } = useTranslation();
  const manages = useAuthStore(({ claims }) => hasPerm(claims, 'service_quotation.manage'));
  return (
    <DataList
      load={() => fetchQuotations()}
      keyExtractor={({ id }) => id}
      searchText={({ quote_no, customer_name, service_type }) => joined(quote_no, customer_name, service_type)}
      renderItem={(quote) => <QuoteRow quote={quote} />}
      emptyText={t('mobile.svc2.quote.empty')}
      add={manages ? { label: t('mobile.svc2.quote.new'), to: '/service/quotations/new' } : null}
    />
  );
}

function QuoteRow({ quote }: { quote: QuotationRow }) {
  const router = useRouter();
  const { id, status, created_at } = quote;
  return (
    <ListRow
      icon="file-document-edit-outline"
      tint="orange"
      title={quote.customer_name || '—'}
      subtitle={joined(quote.quote_no, quote.service_type, created_at && fmtDate(created_at))}
      value={money(quote.total)}
      badge={{ label: quoteStatusText(status), tone: toneOf(QUOTE_TONE, status) }}
      onPress={() => router.navigate({ pathname: '/service/quotations/[id]', params: { id } })}
    />
  );
}
