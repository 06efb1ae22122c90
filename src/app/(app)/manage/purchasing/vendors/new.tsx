import { VendorForm } from '@/workspaces/purchasing/vendor/vendorForm';

export default function NewVendorScreen() {
  return <VendorForm />;
}
