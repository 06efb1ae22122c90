import { CustomerForm } from '@/workspaces/customers/form/customerForm';

export default function NewCustomer() {
  return <CustomerForm />;
}
