import { useLocalSearchParams } from 'expo-router';
import { VendorForm } from '@/workspaces/purchasing/supplier/vendorForm';

export default function EditVendorScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <VendorForm key={id} id={id} />;
}
