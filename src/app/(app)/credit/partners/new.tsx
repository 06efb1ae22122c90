import { PartnerForm } from '@/workspaces/credit/partnerForm';

export default function NewPartnerScreen() {
  return <PartnerForm />;
}
