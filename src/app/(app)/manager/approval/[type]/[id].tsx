import { useParams } from '@/ui/useParams';
import { CustomerRequestDecision } from '@/workspaces/manager/approval/customerRequest';
import { ReturnDecision } from '@/workspaces/manager/approval/depositReturn';
import { OrderDecision } from '@/workspaces/manager/approval/order';
import { SettlementDecision } from '@/workspaces/manager/approval/settlement';

export default function ApprovalDecision() {
  const { type, id } = useParams<{ type: string; id: string }>();
  if (type === 'customer_request') return <CustomerRequestDecision key={id} id={id} />;
  if (type === 'deposit_return') return <ReturnDecision key={id} id={id} />;
  if (type === 'settlement') return <SettlementDecision key={id} id={id} />;
  return <OrderDecision key={id} id={id} />;
}
