import { sharePdf } from '@/core/files';
import { i18n } from '@/i18n/i18n';
import { tell } from '@/ui/dialog';
import { receiptPdfPath } from '../receipts';

export const shareReceipt = (id: string, doc_no: string | null) =>
  sharePdf(receiptPdfPath(id), `${doc_no || 'odenis'}.pdf`).catch((e) =>
    tell(i18n.t('mobile.misc4.br.pdf_failed'), e instanceof Error && e.message ? e.message : undefined),
  );
