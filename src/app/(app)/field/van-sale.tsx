import { useParams } from '@/ui/useParams';
import { CustomerGate } from '@/workspaces/field/gates';
import { VanSale } from '@/workspaces/field/van/vanSale';

/** A sale from the car, to a customer who is asked for first. */
export default function VanSaleRoute() {
  const { customer, name } = useParams<{ customer?: string; name?: string }>();
  return <CustomerGate>{customer ? <VanSale key={customer} customer={customer} name={name} /> : null}</CustomerGate>;
}
