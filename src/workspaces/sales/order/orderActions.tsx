import { useState } from 'react';
import { ActionPanel } from './actionPanel';
import { awaitsDecision, isPortal } from './rules';
import { StockCheck } from './stockCheck';
import type { OrderCard } from './useOrderCard';

/** Whether the goods are there, and what can be done with the order. */
export function OrderActions({ card }: { card: OrderCard }) {
  const { order } = card;
  const [changing, setChanging] = useState(false);
  const decides = isPortal(order) && (awaitsDecision(order) || order.status === 'awaiting_customer');
  if (changing && !awaitsDecision(order)) setChanging(false); // sent, though its answer was lost, or decided by a colleague
  return (
    <>
      {(changing || decides) && <StockCheck card={card} changing={changing} onClose={() => setChanging(false)} />}
      <ActionPanel card={card} changing={changing} onChange={() => setChanging(true)} />
    </>
  );
}
