import { VendorForm } from '@/workspaces/purchasing/supplier/vendorForm';

export default function NewVendorScreen() {
  return <VendorForm />;
}
