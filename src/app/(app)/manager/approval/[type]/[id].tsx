import { useLocalSearchParams } from 'expo-router';
import { CustomerRequestDecision } from '@/workspaces/manager/approvals/customerRequest';
import { ReturnDecision } from '@/workspaces/manager/approvals/depositReturn';
import { OrderDecision } from '@/workspaces/manager/approvals/order';
import { SettlementDecision } from '@/workspaces/manager/approvals/settlement';

export default function ApprovalDecision() {
  const { type, id } = useLocalSearchParams<{ type: string; id: string }>();
  if (type === 'customer_request') return <CustomerRequestDecision key={id} id={id} />;
  if (type === 'deposit_return') return <ReturnDecision key={id} id={id} />;
  if (type === 'settlement') return <SettlementDecision key={id} id={id} />;
  return <OrderDecision key={id} id={id} />;
}
