import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { dmy } from '@/ui/days';
import { joined, money } from '@/ui/format';
import { ListRow } from '@/ui/rows';
import { DocList } from '@/workspaces/finance/docList';
import { statusBadge, statusText, useWritesInvoices } from '@/workspaces/finance/supplierInvoice/facts';
import { fetchSupplierInvoices, INVOICE_STATUSES } from '@/workspaces/finance/supplierInvoices';

export default function SupplierInvoicesScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const writes = useWritesInvoices();
  return (
    <DocList
      load={fetchSupplierInvoices}
      statuses={INVOICE_STATUSES}
      labelOf={statusText}
      placeholder={t('mobile.fin2.si.search')}
      empty={t('mobile.fin2.si.empty')}
      add={writes ? { label: t('mobile.fin2.si.new'), to: '/manage/finance/supplier-invoices/new' } : null}
      row={(x) => (
        <ListRow
          icon="file-document-outline"
          tint="blue"
          title={joined(x.doc_no || t('mobile.fin2.si.draft_no'), dmy(x.invoice_date))}
          subtitle={joined(x.supplier_name, x.invoice_no, x.po_doc_no)}
          badge={statusBadge(x.status)}
          value={money(x.total)}
          onPress={() => router.navigate({ pathname: '/manage/finance/supplier-invoices/[id]', params: { id: x.id } })}
        />
      )}
    />
  );
}
