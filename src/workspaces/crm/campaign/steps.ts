import type { CampaignStatus } from '../campaigns';

const STEPS = [
  { to: 'active', text: 'do_activate', icon: 'play-circle-outline', from: ['draft', 'completed'] },
  { to: 'completed', text: 'do_complete', icon: 'check-circle-outline', from: ['active'] },
  { to: 'cancelled', text: 'do_cancel', icon: 'close-circle-outline', from: ['draft', 'active', 'completed'] },
] as const satisfies { to: CampaignStatus; from: CampaignStatus[]; text: string; icon: string }[];

/** Where a campaign can be moved to without its form. */
export const stepsFrom = (status: CampaignStatus) =>
  STEPS.filter(({ from }) => (from as readonly CampaignStatus[]).includes(status));
