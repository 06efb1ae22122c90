import { CustomerCard } from '@/workspaces/customerCard/customerCard';

export default function CustomerDetail() {
  return <CustomerCard office />;
}
