import { Stack } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ToggleRow } from '@/ui/form';
import { fmtDateTime, joined, serverQty } from '@/ui/format';
import { GroupedList, numbered } from '@/ui/groupedList';
import { MovementRow } from '@/ui/movementRow';
import { Panel } from '@/ui/panel';
import { SelectField } from '@/ui/picker';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { type DepositMovement, fetchDepositTimeline } from '@/workspaces/archive/archive';
import { SourceMark, useKindLabel, useOpenDocument } from '@/workspaces/archive/kit';
import { productsOf, shownDeposits } from '@/workspaces/archive/timeline';

/** What has come to and gone from the goods that stand with a customer. */
export default function DepositTimelineScreen() {
  const { t, i18n } = useTranslation();
  const { id, name } = useParams<{ id: string; name?: string }>();
  const [withArchive, setWithArchive] = useState(true);
  const [notInBalance, setNotInBalance] = useState(false);
  const [product, setProduct] = useState<{ id: string; label: string } | null>(null);
  const { data, ...load } = useFresh(() => fetchDepositTimeline(id, withArchive), {
    question: `${id} ${withArchive}`,
    focus: false,
  });
  const rows = data?.items ?? [];
  const uncounted = withArchive && rows.some((row) => row.in_balance === false);
  const items = data && numbered(shownDeposits(rows, product?.id ?? null, uncounted && notInBalance));
  const products = productsOf(rows, i18n.language);
  // The chosen one keeps its name while other rows load, and when they no longer hold it.
  const offered = product && !products.some(({ id }) => id === product.id) ? [product, ...products] : products;
  return (
    <>
      <Stack.Screen options={{ title: name || t('mobile.arch3.tl.deposit_title') }} />
      <GroupedList
        list={{ ...load, items }}
        keyOf={({ at }) => String(at)}
        row={({ row }, first) => <DepositRow row={row} withArchive={withArchive} first={first} />}
        lookOf={({ row }) => ({ dim: row.in_balance === false })}
        head={
          <Panel>
            <SelectField
              title={t('mobile.arch3.line_product')}
              options={[{ id: null, label: t('mobile.arch3.tl.all_products') }, ...offered]}
              selectedId={product?.id ?? null}
              onSelect={(picked) => setProduct(offered.find(({ id }) => id === picked) ?? null)}
            />
            <ToggleRow title={t('mobile.arch3.include')} value={withArchive} onChange={setWithArchive} />
            {uncounted && (
              <ToggleRow title={t('mobile.arch3.tl.show_opening')} value={notInBalance} onChange={setNotInBalance} />
            )}
          </Panel>
        }
      />
    </>
  );
}

function DepositRow({ row, withArchive, first }: { row: DepositMovement; withArchive: boolean; first: boolean }) {
  const { t } = useTranslation();
  const kindLabel = useKindLabel();
  const openDocument = useOpenDocument();
  const opening = row.source === 'opening' && withArchive;
  return (
    <MovementRow
      first={first}
      title={row.product_name || '—'}
      notes={[
        joined(opening ? t('mobile.arch3.tl.opening_sum') : kindLabel(row.kind), row.doc_no),
        row.source === 'unexplained' ? '—' : fmtDateTime(row.ts),
        row.in_balance === false && row.archive_sum != null
          ? t('mobile.arch3.tl.opening_note', { n: serverQty(row.archive_sum) })
          : null,
      ]}
      mark={<SourceMark source={row.source} />}
      out={Number(row.delta) < 0}
      quantity={row.delta}
      balance={row.balance}
      onPress={openDocument(row.archive_document_id)}
    />
  );
}
