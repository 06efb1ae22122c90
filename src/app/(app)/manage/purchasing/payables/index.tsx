import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { DataList } from '@/ui/dataList';
import { fmtDate, inCurrency, joined, useStatusLabel } from '@/ui/format';
import { numberOf, roundMoney } from '@/ui/numbers';
import { ListRow } from '@/ui/rows';
import { colors, statusTone, TINT } from '@/ui/theme';
import { fetchPayables } from '@/workspaces/purchasing/payables';

export default function PayablesList() {
  const { t } = useTranslation();
  const router = useRouter();
  const statusLabel = useStatusLabel();
  return (
    <DataList
      loadPage={fetchPayables}
      keyExtractor={(debt) => debt.id}
      searchText={(debt) => joined(debt.doc_no, debt.supplier_name, debt.ref_doc_no, debt.grn_no)}
      emptyText={t('mobile.mgmt.empty_payables')}
      renderItem={(debt) => {
        const status = debt.display_status || debt.status;
        const left = roundMoney(numberOf(debt.amount) - numberOf(debt.paid_amount));
        return (
          <ListRow
            icon="file-document-outline"
            tint="red"
            title={debt.doc_no ?? debt.ref_type}
            subtitle={joined(
              debt.due_date && t('mobile.mgmt.due', { date: fmtDate(debt.due_date) }),
              debt.supplier_name,
              debt.ref_doc_no,
              debt.grn_no && `${t('landed.col_receipt')} ${debt.grn_no}`,
            )}
            badge={{ label: statusLabel(status), tone: statusTone(status) }}
            value={inCurrency(left, debt.currency_code)}
            valueColor={left > 0 ? colors.danger : TINT.green.fg}
            onPress={() => router.navigate({ pathname: '/manage/purchasing/payables/[id]', params: { id: debt.id } })}
          />
        );
      }}
    />
  );
}
