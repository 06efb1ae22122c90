import type { Company } from '../company';
import { crmActivities } from './activities';
import { crmChannels } from './channels';
import { crmDeals } from './deals';
import { tellCrm } from './exampleCrm';
import { leadImport } from './leadImport';
import { crmLeads } from './leads';
import { crmMeta } from './meta';

/** The work of selling: leads, what is done for them, deals and their offers. The campaigns stand before the expenses. */
export function crm(company: Company) {
  crmMeta(company);
  leadImport(company); // "/crm/leads/import" before a lead's id
  crmLeads(company);
  crmActivities(company);
  crmDeals(company);
  tellCrm(company);
  const { receive } = crmChannels(company);
  const [website, whatsapp] = company.tables.crmChannels;
  receive(website, { name: 'Rüfət Nəbili', phone: '+994 70 455 12 12', message: 'Çatdırılma neçəyədir?' });
  receive(whatsapp, { name: 'Ayşən', phone: '+994 70 455 13 13', message: 'Salam' });
}
