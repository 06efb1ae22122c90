import { useTranslation } from 'react-i18next';
import { PageState } from '@/ui/pageState';
import { RecordPage } from '@/ui/recordPage';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { invoiceErr, useWritesInvoices } from '@/workspaces/finance/supplierInvoice/facts';
import { formOf, linesOf } from '@/workspaces/finance/supplierInvoice/form';
import { InvoiceCard } from '@/workspaces/finance/supplierInvoice/invoiceCard';
import { InvoiceForm } from '@/workspaces/finance/supplierInvoice/invoiceForm';
import { fetchInvoiceFromPo, fetchSupplierInvoice } from '@/workspaces/finance/supplierInvoices';

type Params = { id: string; po?: string; campaign?: string };

export default function SupplierInvoiceScreen() {
  const { id, po, campaign } = useParams<Params>();
  return id === 'new' ? <NewInvoice key={po} po={po} campaign={campaign} /> : <SavedInvoice key={id} id={id} />;
}

function NewInvoice({ po, campaign }: Omit<Params, 'id'>) {
  const { t } = useTranslation();
  const writes = useWritesInvoices();
  useHeader({ title: t('mobile.fin2.si.new') });
  const record = useRecord(po ? () => fetchInvoiceFromPo(po) : null, {
    errorText: invoiceErr,
    terms: (order) => [formOf(null, order), linesOf(null, order, null)],
  });
  if (!writes) return <PageState error={t('mobile.acc3.ui.no_perm')} />;
  if (record.missing) return <PageState error={record.error} onRetry={() => record.reload()} />;
  return <InvoiceForm order={record.data} campaign={campaign} record={record} />;
}

function SavedInvoice({ id }: { id: string }) {
  const { t } = useTranslation();
  const writes = useWritesInvoices();
  const record = useRecord(() => fetchSupplierInvoice(id), {
    errorText: invoiceErr,
    terms: (doc, action) => (action === 'campaign' ? undefined : [formOf(doc, null), linesOf(doc, null, null)]),
  });
  const { data } = record;
  const no = data?.doc_no;
  useHeader({ title: data && !no ? t('mobile.fin2.si.new') : [t('mobile.fin2.si.one'), no].filter(Boolean).join(' ') });
  if (data?.status === 'draft' && writes) return <InvoiceForm doc={data} record={record} />;
  return <RecordPage record={record}>{(doc) => <InvoiceCard key={doc.status} doc={doc} record={record} />}</RecordPage>;
}
