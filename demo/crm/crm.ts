import type { Company } from '../company';
import { crmActivities } from './activities';
import { crmChannels } from './channels';
import { crmDeals } from './deals';
import { tellCrm } from './exampleCrm';
import { leadImport } from './leadImport';
import { leadOffers } from './leadOffers';
import { crmLeads } from './leads';
import { leadWork } from './leadWork';
import { crmMeta } from './meta';
import { crmReports } from './reports';
import { crmSettings } from './settings';

/** The work of selling: leads, what is done for them, deals and their offers. The campaigns stand before the expenses. */
export function crm(company: Company) {
  crmMeta(company);
  leadImport(company); // "/crm/leads/import" before a lead's id
  leadWork(company); // "/crm/leads/bulk-owner" before a lead's id
  leadOffers(company);
  crmLeads(company);
  crmActivities(company);
  crmDeals(company);
  tellCrm(company);
  crmSettings(company);
  crmReports(company);
  const { receive } = crmChannels(company);
  const [website, whatsapp] = company.tables.crmChannels;
  receive(website, { name: 'Rüfət Nəbili', phone: '+994 70 455 12 12', message: 'Çatdırılma neçəyədir?' });
  receive(whatsapp, { name: 'Ayşən', phone: '+994 70 455 13 13', message: 'Salam' });
}
