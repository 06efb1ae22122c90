import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { ChipSet } from '@/ui/chipSet';
import { fmtDateTime, joined, money, NONE, serverQty } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { numberOf } from '@/ui/numbers';
import { ListRow } from '@/ui/rows';
import { colors, TINT } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { fetchPartMovements, fetchPartSales, type PartMovement, type PartSale } from '@/workspaces/avto/parts';
import { avtoPartsErr } from '@/workspaces/avto/partsErrors';

const TABS = ['movements', 'sales'] as const;
type Tab = (typeof TABS)[number];
type Params = { id?: string; tab?: string };

export default function PartHistory() {
  const { id = '', tab } = useParams<Params>();
  return <History key={`${id} ${tab}`} id={id} first={tab === 'sales' ? 'sales' : 'movements'} />;
}

/** What came and went of a part, and to whom it was sold. */
function History({ id, first }: { id: string; first: Tab }) {
  const { t } = useTranslation();
  const [tab, setTab] = useState<Tab>(first);
  const options = { errorText: avtoPartsErr };
  const movements = useFresh(tab === 'movements' ? () => fetchPartMovements(id) : null, options);
  const sales = useFresh(tab === 'sales' ? () => fetchPartSales(id) : null, options);
  const head = (
    <ChipSet
      tabs
      look="segment"
      options={TABS}
      value={tab}
      onChange={setTab}
      labelOf={(one) => t(`partsA.tab_${one}`)}
    />
  );
  const { error, refreshing, reload } = tab === 'sales' ? sales : movements;
  const frame = {
    head,
    error,
    errorAbove: true,
    refreshing,
    onRefresh: () => reload(true),
    empty: t('mobile.avto2.no_history'),
    keyOf: (_: unknown, i: number) => String(i),
  };
  return tab === 'sales' ? (
    <ListFrame key="sales" {...frame} items={sales.data} row={(sale) => <SaleRow sale={sale} />} />
  ) : (
    <ListFrame key="movements" {...frame} items={movements.data} row={(one) => <MovementRow movement={one} />} />
  );
}

function MovementRow({ movement: { at, reason, location, note, delta } }: { movement: PartMovement }) {
  const by = numberOf(delta);
  return (
    <ListRow
      title={codeText('partsA.mv_', reason)}
      subtitle={joined(fmtDateTime(at), location, note)}
      value={(by > 0 ? '+' : '') + serverQty(by)}
      valueColor={by < 0 ? colors.danger : TINT.green.fg}
    />
  );
}

const SaleRow = ({ sale: { at, doc_no, customer, qty, unit_price, total } }: { sale: PartSale }) => (
  <ListRow
    title={joined(doc_no, customer) || NONE}
    subtitle={`${fmtDateTime(at)} · ${serverQty(qty)} × ${money(unit_price)}`}
    value={money(total)}
  />
);
