import { useRef } from 'react';
import { errorText } from '@/ui/errors';
import { PageState } from '@/ui/pageState';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { createSettlement, EDITABLE, fetchSettlement, fetchSettlements, type SettlementDetail } from '../settlements';
import { SettlementForm } from './settlementForm';
import { StoreGate } from './storeGate';

/** The store's settlement that is under way: one that waits for the office, else one to go on with, else a new one. */
async function open(id: string | undefined, store: string | undefined): Promise<SettlementDetail> {
  if (id) return fetchSettlement(id);
  if (!store) throw new Error('no store');
  const rows = await fetchSettlements({ store });
  const there =
    rows.find((row) => row.status === 'pending_approval') ?? rows.find((row) => EDITABLE.includes(row.status));
  return there ? fetchSettlement(there.id) : createSettlement(store);
}
const openError = (e: unknown) =>
  errorText(e, { keys: (code) => (code === 'nothing_at_store' ? ['mobile.field.no_deposit'] : []) });

export const SettleScreenRoute = () => (
  <StoreGate>
    <SettleScreen />
  </StoreGate>
);

function SettleScreen() {
  const { id, store } = useParams<{ id?: string; store?: string }>();
  const question = `${id ?? ''} ${store ?? ''}`;
  const opened = useRef({ question: '', id });
  const load = async () => {
    // Another language loads it anew: the same one, whatever has become of it.
    const settlement = await open(opened.current.question === question ? opened.current.id : id, store);
    opened.current = { question, id: settlement.id };
    return settlement;
  };
  const { data, error, reload } = useFresh(load, { question, focus: false, errorText: openError });
  if (!data) return <PageState error={error} onRetry={() => reload()} />;
  return <SettlementForm key={data.id} loaded={data} />;
}
