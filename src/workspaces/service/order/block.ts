import type { useRecord } from '@/ui/useRecord';
import type { ServiceWorkOrder } from '../workOrders';

/** What each part of the card gets of the order and its record. */
export type BlockProps = { order: ServiceWorkOrder } & Pick<
  ReturnType<typeof useRecord<ServiceWorkOrder>>,
  'busy' | 'refusal' | 'refuse' | 'act'
>;
