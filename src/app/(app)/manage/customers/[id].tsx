import { CustomerCard } from '@/workspaces/customers/card/customerCard';

export default function CustomerDetail() {
  return <CustomerCard office />;
}
