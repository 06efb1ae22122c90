import type { Company } from '../company';
import { need, uuid } from '../kit';

const CAMPAIGNS = ['Bahar endirimləri', 'Yeni müştərilər', 'Ramazan süfrəsi', 'Keçən ilin reklamı'];

/** What costs can be charged to. */
export function campaigns({ app, tables }: Company) {
  tables.campaigns = CAMPAIGNS.map((name, i) => ({
    id: uuid(`campaign ${i}`),
    doc_no: `KP-${1001 + i}`,
    name,
    closed: i === 3,
  }));
  app.get('/crm/campaigns/options', (c) => {
    need(c);
    const rows = tables.campaigns.filter((one) => !one.closed || c.req.query('include_closed') === 'true');
    return c.json(rows.map(({ id, doc_no, name }) => ({ id, doc_no, name })));
  });
}

/** The fields that name a campaign in a document or one of its lines. */
export const campaignOf = ({ campaigns }: Company['tables'], id: string | null | undefined) => {
  const one = campaigns.find((row) => row.id === id);
  return { campaign_id: id ?? null, campaign_doc_no: one?.doc_no ?? null, campaign_name: one?.name ?? null };
};
