import { OrderForm } from '@/workspaces/delivery/form/orderFormScreen';

export default function NewOrderScreen() {
  return <OrderForm />;
}
