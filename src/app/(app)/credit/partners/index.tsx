import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { DataList } from '@/ui/dataList';
import { joined } from '@/ui/format';
import { ListRow } from '@/ui/rows';
import { fetchAllCreditPartners } from '@/workspaces/credit/calls';

export default function PartnersScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const edits = useAuthStore((session) => hasPerm(session.claims, 'credit.setup'));
  const months = (count: number) => t('mobile.kredit4.months', { count });
  return (
    <DataList
      load={fetchAllCreditPartners}
      keyExtractor={(row) => row.id}
      searchText={(row) => row.name}
      emptyText={t('mobile.kredit4.partners.empty')}
      add={edits ? { label: t('mobile.kredit4.partners.new'), to: '/credit/partners/new' } : null}
      renderItem={(row) => (
        <ListRow
          icon="bank-outline"
          tint={row.terms.length > 0 ? 'orange' : 'red'}
          title={row.name}
          subtitle={joined(
            codeText('mobile.kredit4.kind.', row.kind),
            row.terms.map(months).join(', ') || t('mobile.kredit4.partners.no_terms'),
            row.cash_location_name,
          )}
          subLines={6}
          value={t('mobile.kredit4.partners.days_short', { count: row.pay_days })}
          badge={row.active ? null : { label: t('mobile.kredit4.partners.inactive'), tone: 'grey' }}
          onPress={
            edits ? () => router.navigate({ pathname: '/credit/partners/[id]', params: { id: row.id } }) : undefined
          }
        />
      )}
    />
  );
}
