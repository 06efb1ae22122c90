import { useLocalSearchParams } from 'expo-router';
import { CustomerForm } from '@/workspaces/customers/form/customerForm';

export default function EditCustomer() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <CustomerForm key={id} id={id} />;
}
