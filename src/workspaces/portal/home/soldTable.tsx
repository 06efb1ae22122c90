import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import type { PortalSoldRow } from '@/core/portal';
import { fmtDate, joined, money, NONE, serverQty } from '@/ui/format';
import { Group } from '@/ui/groupedList';
import { InnerRow } from '@/ui/innerRow';
import { kit } from '@/ui/styles';

/** What was sold of the goods on deposit; nothing given is not yet known. */
export function SoldTable({ rows }: { rows: readonly PortalSoldRow[] | null | undefined }) {
  const { t } = useTranslation();
  if (!rows) return <Text style={kit.muted}>{NONE}</Text>;
  if (rows.length === 0) return <Text style={kit.muted}>{t('portal.no_sold')}</Text>;
  return (
    <Group>
      {rows.map(({ product_name, date, doc_no, qty, unit_price, amount }, i) => (
        <InnerRow
          key={i}
          first={i === 0}
          title={product_name || NONE}
          sub={joined(fmtDate(date), doc_no, `${serverQty(qty)} × ${money(unit_price)}`)}
          value={money(amount)}
        />
      ))}
    </Group>
  );
}
