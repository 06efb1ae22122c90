import { useParams } from '@/ui/useParams';
import { CampaignForm } from '@/workspaces/crm/campaign/campaignForm';

export default function EditCampaign() {
  const { id = '' } = useParams();
  return <CampaignForm key={id} id={id} />;
}
