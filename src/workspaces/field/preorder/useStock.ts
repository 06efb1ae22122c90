import { useEffect, useRef, useState } from 'react';
import { numberOf } from '@/ui/numbers';
import { fetchFieldInventory } from '../stock';

const BATCH = 100;
type Figures = Readonly<Record<string, number>>;
const NONE: Figures = {};

/** What a warehouse has of these products. Each is asked for once, the first 100 at a time. */
export function useStock(warehouse: string | null, productIds: readonly string[]): Figures {
  const [known, setKnown] = useState({ warehouse, figures: NONE });
  const memory = useRef({ warehouse, asked: new Set<string>() });
  const ids = productIds.join(',');
  useEffect(() => {
    if (!warehouse) return;
    if (memory.current.warehouse !== warehouse) memory.current = { warehouse, asked: new Set() };
    const mine = memory.current;
    const batch = [...new Set(ids.split(','))].filter((id) => id && !mine.asked.has(id)).slice(0, BATCH);
    if (batch.length === 0) return;
    for (const id of batch) mine.asked.add(id);
    fetchFieldInventory({ warehouseId: warehouse, productIds: batch, limit: batch.length }).then(
      ({ items }) => {
        if (memory.current !== mine) return;
        const got: Record<string, number> = Object.fromEntries(batch.map((id) => [id, 0]));
        for (const row of items) if (row.warehouse_id === warehouse) got[row.product_id] = numberOf(row.available);
        setKnown((now) => ({ warehouse, figures: { ...(now.warehouse === warehouse ? now.figures : NONE), ...got } }));
      },
      () => {
        for (const id of batch) mine.asked.delete(id);
      },
    );
  }, [warehouse, ids]);
  return known.warehouse === warehouse ? known.figures : NONE;
}
