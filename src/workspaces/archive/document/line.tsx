import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import type { Amount } from '@/core/amount';
import { joined, money, serverQty, unbroken, uom } from '@/ui/format';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import type { ArchiveLine, FullDocument } from '../archive';
import { archStyles } from '../kit';

export const nonzero = (value: Amount | null | undefined) => value != null && value !== '' && Number(value) !== 0;

/** The server sends costs only to those who may see them. */
export const showsCost = (doc: FullDocument) =>
  doc.cost_total != null || doc.lines.some((line) => line.cost_price != null);

export function DocumentLine({ line, withCost, first }: { line: ArchiveLine; withCost: boolean; first: boolean }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { product_id: id, name, price, cost_price } = line;
  const amounts = [
    `${serverQty(line.quantity)} ${uom(line.uom)}${price == null ? '' : ` × ${money(price)}`}`,
    nonzero(line.discount) ? `${t('archive.field.discount')} ${money(line.discount)}` : null,
    withCost && cost_price != null ? `${t('mobile.arch3.field.cost')} ${money(cost_price)}` : null,
  ];
  return (
    <Tap
      style={[s.row, !first && kit.divided]}
      onPress={
        id
          ? () =>
              router.navigate({
                pathname: '/manage/inventory/catalog/archive/[id]',
                params: { id, name: name ?? '' },
              })
          : undefined
      }
    >
      <View style={s.texts}>
        <Text style={[kit.title, id && { color: colors.primary }]} numberOfLines={2}>
          {name || line.sku || line.barcode || '—'}
        </Text>
        {!id && <Text style={archStyles.warn}>{t('mobile.arch3.unlinked')}</Text>}
        {(line.barcode || line.sku) && <Text style={kit.muted}>{line.barcode || line.sku}</Text>}
        <Text style={kit.muted}>{unbroken(joined(...amounts))}</Text>
      </View>
      {line.line_total != null && <Text style={kit.amount}>{money(line.line_total)}</Text>}
    </Tap>
  );
}

const s = StyleSheet.create({
  row: { ...kit.row, paddingVertical: 10 },
  texts: { flex: 1, gap: 2 },
});
