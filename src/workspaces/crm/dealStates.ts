import type { CrmDeal } from './records';

type Deal = Pick<CrmDeal, 'won_at' | 'stage'>;
export const isLost = ({ stage }: Deal) => stage?.kind === 'lost';
export const isClosed = (deal: Deal) => !!deal.won_at || isLost(deal);

/** Why some of a deal can no longer be changed; null for one that is open. */
export const lockText = (deal: Deal) =>
  isLost(deal) ? 'crm.deal.lost_locked' : deal.won_at ? 'crm.deal.won_locked' : null;
