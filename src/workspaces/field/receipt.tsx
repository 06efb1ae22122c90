import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { sharePdf } from '@/core/files';
import { Button } from '@/ui/button';
import { ErrorLine } from '@/ui/errorLine';
import { ownText } from '@/ui/errors';
import { type PaymentRow, receiptName, receiptPath } from './payments';

/** Sends the server's receipt of a payment to wherever the agent chooses. */
export function ReceiptButton({ row }: { row: Pick<PaymentRow, 'id' | 'kind' | 'doc_no'> }) {
  const { t } = useTranslation();
  const [error, setError] = useState<string | null>(null);
  const [busy, setBusy] = useState(false);
  const share = async () => {
    setBusy(true);
    setError(null);
    await sharePdf(receiptPath(row), receiptName(row)).catch((e) => setError(ownText(e)));
    setBusy(false);
  };
  return (
    <>
      <Button
        look="line"
        tone="green"
        icon="whatsapp"
        label={t('mobile.pay.send_receipt')}
        busy={busy}
        onPress={share}
      />
      {error && <ErrorLine text={error} />}
    </>
  );
}
