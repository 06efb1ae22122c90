import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { SectionLabel } from '@/ui/rows';
import { TINT } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { xferErr } from '@/workspaces/field/kassa';
import { TransferRow } from '@/workspaces/field/stockTransfer/transfer';
import { type FieldStockTransfer, fetchSettledTransfers } from '@/workspaces/field/stockTransfers';

type Section = 'st_incoming' | 'st_outgoing' | 'st_history';
const sectionOf = ({ status, direction }: FieldStockTransfer): Section =>
  status !== 'pending' ? 'st_history' : direction === 'in' ? 'st_incoming' : 'st_outgoing';
const SECTIONS: Section[] = ['st_incoming', 'st_outgoing', 'st_history'];

/** What agents hand to each other: what waits comes first. */
export default function StockTransfersScreen() {
  const { t } = useTranslation();
  const { data, error, refreshing, reload } = useFresh(fetchSettledTransfers, { errorText: xferErr });
  const rows = SECTIONS.flatMap((section) =>
    (data ?? [])
      .filter((transfer) => sectionOf(transfer) === section)
      .map((transfer, i) => ({ transfer, section, first: i === 0 })),
  );
  return (
    <ListFrame
      items={data && rows}
      keyOf={({ transfer }) => transfer.id}
      row={({ transfer, section, first }) => (
        <View style={s.row}>
          {first && <SectionLabel>{t(`mobile.xfer.${section}`)}</SectionLabel>}
          <View style={section === 'st_incoming' && s.incoming}>
            <TransferRow transfer={transfer} />
          </View>
        </View>
      )}
      head={<AddButton label={t('mobile.xfer.st_new')} to="/field/stock-transfers/new" />}
      error={error}
      errorAbove
      empty={t('mobile.xfer.st_empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

const s = StyleSheet.create({
  row: { gap: 8 },
  incoming: { borderWidth: 1.5, borderRadius: 15, borderColor: TINT.blue.fg },
});
