import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { ErrorLine } from '@/ui/errorLine';
import { PageState } from '@/ui/pageState';
import { RecordPage } from '@/ui/recordPage';
import { useAction } from '@/ui/useAction';
import { useLeave } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { invoiceErr, useWritesInvoices } from '@/workspaces/finance/supplierInvoice/facts';
import { InvoiceCard } from '@/workspaces/finance/supplierInvoice/invoiceCard';
import { InvoiceForm } from '@/workspaces/finance/supplierInvoice/invoiceForm';
import {
  fetchInvoiceFromPo,
  fetchSupplierInvoice,
  type InvoiceInput,
  saveSupplierInvoice,
} from '@/workspaces/finance/supplierInvoices';

type Params = { id: string; po?: string; campaign?: string };

export default function SupplierInvoiceScreen() {
  const { id, po, campaign } = useParams<Params>();
  return id === 'new' ? <NewInvoice key={po} po={po} campaign={campaign} /> : <SavedInvoice key={id} id={id} />;
}

function NewInvoice({ po, campaign }: Omit<Params, 'id'>) {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const action = useAction(invoiceErr);
  useHeader({ title: t('mobile.fin2.si.new') });
  const order = useFresh(po ? () => fetchInvoiceFromPo(po) : null, { errorText: invoiceErr });
  if (po && !order.data) return <PageState error={order.error} onRetry={() => order.reload()} />;
  const save = async (body: InvoiceInput) => {
    const { id, doc_no } = await saveSupplierInvoice(null, body);
    leave(() => router.replace({ pathname: '/manage/finance/supplier-invoices/[id]', params: { id } }));
    return doc_no;
  };
  return <InvoiceForm order={order.data} campaign={campaign} action={action} save={save} />;
}

function SavedInvoice({ id }: { id: string }) {
  const { t } = useTranslation();
  const writes = useWritesInvoices();
  const action = useAction(invoiceErr);
  const record = useFresh(() => fetchSupplierInvoice(id), { errorText: invoiceErr });
  const { data, setData, reload } = record;
  const no = data?.doc_no;
  useHeader({ title: data && !no ? t('mobile.fin2.si.new') : [t('mobile.fin2.si.one'), no].filter(Boolean).join(' ') });
  const save = async (body: InvoiceInput) => {
    const saved = await saveSupplierInvoice(id, body);
    setData(saved);
    return saved.doc_no;
  };
  if (data?.status === 'draft' && writes) {
    return <InvoiceForm doc={data} action={action} save={save} onCancelled={setData} onFailed={reload} />;
  }
  return (
    <RecordPage record={record}>
      {(doc) => (
        <>
          {action.error && <ErrorLine text={action.error} />}
          <InvoiceCard key={doc.status} doc={doc} onChange={setData} onFailed={reload} />
        </>
      )}
    </RecordPage>
  );
}
