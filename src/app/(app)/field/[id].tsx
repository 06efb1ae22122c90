import { Redirect } from 'expo-router';
import { isRecordId } from '@/core/features';
import { useParams } from '@/ui/useParams';
import { CustomerCard } from '@/workspaces/customerCard/customerCard';

/** The customer's card. Any other word stands for a screen that this version of the app doesn't have. */
export default function FieldCustomer() {
  const { id } = useParams<{ id: string }>();
  return isRecordId(id) ? <CustomerCard /> : <Redirect href="/feature-off" />;
}
