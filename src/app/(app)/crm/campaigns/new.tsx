import { CampaignForm } from '@/workspaces/crm/campaign/campaignForm';

export default function NewCampaign() {
  return <CampaignForm />;
}
