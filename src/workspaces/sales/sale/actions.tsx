import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { sharePdf } from '@/core/files';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { tell } from '@/ui/dialog';
import { kit } from '@/ui/styles';
import { TextSheet } from '@/ui/textSheet';
import { useAction } from '@/ui/useAction';
import type { useRecord } from '@/ui/useRecord';
import type { Sale } from '@/workspaces/pos/till';
import { emailSale, salePdfPath } from '../sales';

const ADDRESS = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;

type ReceiptProps = { sale: Sale } & Pick<ReturnType<typeof useRecord>, 'busy' | 'act'>;

/** The receipt as a file, or sent to the customer. */
export function SaleReceipt({ sale: { id, doc_no }, busy, act }: ReceiptProps) {
  const { t } = useTranslation();
  const [asking, setAsking] = useState(false);
  const pdf = useAction(() => {
    const text = t('mobile.sales2.file_failed');
    tell(text);
    return text;
  });
  const email = async (recipient: string) => {
    if (!ADDRESS.test(recipient)) return tell(t('mobile.sales2.err.invalid_email'));
    setAsking(false);
    await act(
      'email',
      () => emailSale(id, recipient),
      () => tell(t('mobile.sales2.email_sent', { to: recipient })),
    );
  };
  return (
    <View style={s.buttons}>
      <View style={kit.fill}>
        <Button
          look="soft"
          icon="file-pdf-box"
          label={t('mobile.sales2.pdf')}
          busy={pdf.busy !== null}
          onPress={() => pdf.run('pdf', () => sharePdf(salePdfPath(id), `receipt-${doc_no || id}.pdf`))}
        />
      </View>
      <View style={kit.fill}>
        <Button
          look="soft"
          icon="email-outline"
          label={t('mobile.sales2.email')}
          busy={busy === 'email'}
          onPress={() => setAsking(true)}
        />
      </View>
      <TextSheet
        visible={asking}
        title={t('mobile.sales2.email')}
        placeholder="ad@example.com"
        confirm={t('mobile.sales2.email_send')}
        max={500}
        keyboard="email-address"
        onSubmit={email}
        onClose={() => setAsking(false)}
      />
    </View>
  );
}

/** Who takes goods back: the one who keeps the customer's debts or, without a customer, the till. */
export function ReturnButton({ sale: { id, status, customer_id: customer } }: { sale: Sale }) {
  const { t } = useTranslation();
  const router = useRouter();
  const may = useAuthStore(({ claims }) =>
    customer ? hasPerm(claims, 'ar.write') : hasPerm(claims, 'pos.use', 'pos.refund'),
  );
  if (!may || !['completed', 'partially_returned'].includes(status)) return null;
  return (
    <Button
      look="line"
      tone="red"
      icon="keyboard-return"
      label={t('mobile.sales2.return_goods')}
      leads
      onPress={() =>
        customer
          ? router.navigate({ pathname: '/field/return', params: { customer, sale: id } })
          : router.navigate({ pathname: '/pos/return/[id]', params: { id } })
      }
    />
  );
}

const s = StyleSheet.create({ buttons: { flexDirection: 'row', gap: 8 } });
