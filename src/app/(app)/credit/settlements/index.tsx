import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { DataList } from '@/ui/dataList';
import { dmy } from '@/ui/days';
import { joined, money } from '@/ui/format';
import { ListRow } from '@/ui/rows';
import { colors } from '@/ui/theme';
import { fetchSettlements } from '@/workspaces/credit/calls';

export default function SettlementsScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const settles = useAuthStore((session) => hasPerm(session.claims, 'credit.setup'));
  return (
    <DataList
      load={fetchSettlements}
      keyExtractor={(row) => row.id}
      searchText={(row) => [row.doc_no, row.partner_name, row.cash_location_name].join(' ')}
      emptyText={t('mobile.kredit4.st.empty')}
      add={settles ? { label: t('mobile.kredit4.st.new'), to: '/credit/settlements/new' } : null}
      renderItem={(row) => {
        const differs = Number(row.difference) !== 0;
        return (
          <ListRow
            icon="bank-transfer-in"
            tint="blue"
            title={[row.doc_no, row.partner_name].join(' · ')}
            subtitle={joined(dmy(row.paid_on), row.cash_location_name)}
            value={money(row.received_amount)}
            valueColor={differs ? colors.danger : undefined}
            badge={differs ? { label: `${t('mobile.kredit4.st.diff')}: ${money(row.difference)}`, tone: 'red' } : null}
            onPress={() => router.navigate({ pathname: '/credit/settlements/[id]', params: { id: row.id } })}
          />
        );
      }}
    />
  );
}
