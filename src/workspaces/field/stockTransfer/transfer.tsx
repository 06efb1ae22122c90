import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { fmtDateTime, joined, serverQty } from '@/ui/format';
import { ListRow } from '@/ui/rows';
import { type Tone, toneOf } from '@/ui/theme';
import type { FieldStockTransfer } from '../stockTransfers';

const TONES: Record<string, Tone> = { pending: 'orange', accepted: 'green', rejected: 'red', cancelled: 'grey' };

export const statusOf = ({ status }: FieldStockTransfer) => ({
  label: codeText('mobile.xfer.status_', status),
  tone: toneOf(TONES, status),
});

/** The agent on the other side. */
export const otherOf = ({ direction, from_user_name, to_user_name }: FieldStockTransfer): string =>
  (direction === 'in' ? from_user_name : to_user_name) ?? '';

export function TransferRow({ transfer }: { transfer: FieldStockTransfer }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { id, doc_no, direction, line_count, total_qty, created_at } = transfer;
  const comes = direction === 'in';
  return (
    <ListRow
      icon={comes ? 'arrow-down' : 'arrow-up'}
      tint={comes ? 'blue' : 'purple'}
      title={`${doc_no ?? ''} ${comes ? '←' : '→'} ${otherOf(transfer)}`.trim()}
      subtitle={joined(
        t('mobile.xfer.st_summary', { n: line_count, q: serverQty(total_qty) }),
        fmtDateTime(created_at),
      )}
      badge={statusOf(transfer)}
      onPress={() => router.navigate({ pathname: '/field/stock-transfers/[id]', params: { id } })}
    />
  );
}
