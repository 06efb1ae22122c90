import { useParams } from '@/ui/useParams';
import { CustomerForm } from '@/workspaces/customers/form/customerForm';

export default function EditCustomer() {
  const { id } = useParams<{ id: string }>();
  return <CustomerForm key={id} id={id} />;
}
