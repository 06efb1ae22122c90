import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { DataList } from '@/ui/dataList';
import { fmtDate, joined, money, qty, uom } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { ListRow } from '@/ui/rows';
import { returnTone } from '@/workspaces/purchasing/return/pick';
import { fetchReturnPage } from '@/workspaces/purchasing/returns';

export default function PurchaseReturnsList() {
  const { t } = useTranslation();
  const router = useRouter();
  const writes = useAuthStore(({ claims }) => hasPerm(claims, 'po.write'));
  return (
    <DataList
      loadPage={fetchReturnPage}
      keyExtractor={(row) => row.id}
      add={writes ? { label: t('mobile.pur2.ret.new_title'), to: '/manage/purchasing/returns/new' } : null}
      searchText={(row) => joined(row.doc_no, row.po_doc_no, row.supplier_name, row.product_name)}
      emptyText={t('mobile.pur2.ret.empty')}
      renderItem={(row) => (
        <ListRow
          icon="keyboard-return"
          tint="teal"
          title={row.product_name || row.doc_no || '—'}
          subtitle={joined(
            row.doc_no,
            fmtDate(row.return_date),
            row.po_doc_no,
            row.supplier_name,
            [qty(numberOf(row.qty)), uom(row.unit)].filter(Boolean).join(' '),
          )}
          badge={{ label: codeText('mobile.pur2.ret.status_', row.status), tone: returnTone(row.status) }}
          value={money(row.return_value)}
          onPress={() => router.navigate({ pathname: '/manage/purchasing/returns/[id]', params: { id: row.id } })}
        />
      )}
    />
  );
}
