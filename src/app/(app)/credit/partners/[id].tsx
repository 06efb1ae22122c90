import { useParams } from '@/ui/useParams';
import { PartnerForm } from '@/workspaces/credit/partnerForm';

export default function EditPartnerScreen() {
  const { id } = useParams<{ id: string }>();
  return <PartnerForm key={id} id={id} />;
}
