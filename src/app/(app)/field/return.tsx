import { useParams } from '@/ui/useParams';
import { ReturnSalePicker } from '@/workspaces/field/return/salePicker';
import { SoldReturnForm } from '@/workspaces/field/return/soldReturnForm';

/** Takes back goods of one sale, which is looked for first. */
export default function FieldReturn() {
  const { customer, sale } = useParams<{ customer?: string; sale?: string }>();
  if (customer && sale) return <SoldReturnForm key={sale} customer={customer} sale={sale} />;
  return <ReturnSalePicker customerId={customer} />;
}
