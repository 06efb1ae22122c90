import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { sharePdf } from '@/core/files';
import { Button } from '@/ui/button';
import { tell } from '@/ui/dialog';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import type { SalesOrder } from '../orderRecord';
import { orderPdfPath } from '../orders';
import { EqfSheet } from './eqfSheet';

/** The papers of an order, as files to share. */
export function OrderDocuments({ order }: { order: SalesOrder }) {
  const { t } = useTranslation();
  const [invoicing, setInvoicing] = useState(false);
  const { busy, run } = useAction(() => {
    const text = t('mobile.sales2.file_failed');
    tell(text);
    return text;
  });
  const share = (key: 'pdf' | 'qaime', name: string) =>
    run(key, () => sharePdf(orderPdfPath(order.id, key === 'qaime'), `${name}-${order.doc_no || order.id}.pdf`));
  return (
    <View style={kit.wrap}>
      <Button
        look="soft"
        icon="file-pdf-box"
        label={t('mobile.sales2.pdf')}
        busy={busy === 'pdf'}
        onPress={() => share('pdf', 'sales-order')}
      />
      {order.delivery_method === 'courier' && (
        <Button
          look="soft"
          icon="file-document-outline"
          label={t('mobile.sales2.qaime_pdf')}
          busy={busy === 'qaime'}
          onPress={() => share('qaime', 'qaime')}
        />
      )}
      <Button look="soft" icon="file-code-outline" label={t('mobile.sales2.eqf')} onPress={() => setInvoicing(true)} />
      <EqfSheet orderId={order.id} docNo={order.doc_no ?? ''} visible={invoicing} onClose={() => setInvoicing(false)} />
    </View>
  );
}
