import type { Company } from '../company';

/** The fields that name a campaign in a document or one of its lines. */
export const campaignOf = ({ campaigns }: Company['tables'], id: string | null | undefined) => {
  const one = campaigns.find((row) => row.id === id);
  return { campaign_id: id ?? null, campaign_doc_no: one?.doc_no ?? null, campaign_name: one?.name ?? null };
};
