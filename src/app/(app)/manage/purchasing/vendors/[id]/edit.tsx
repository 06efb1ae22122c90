import { useParams } from '@/ui/useParams';
import { VendorForm } from '@/workspaces/purchasing/supplier/vendorForm';

export default function EditVendorScreen() {
  const { id } = useParams<{ id: string }>();
  return <VendorForm key={id} id={id} />;
}
