/*
 * Sets up the service part of a company: its tables, one settings row, the order book, the routes,
 * the parts and finally `tellService`. The tables must come first, because the book and the routes
 * take hold of the arrays when they are created.
 */
import type { Company } from '../company';
import { uuid } from '../kit';
import { COMPANY } from '../people';
import { tellService } from './exampleService';
import { serviceOffice } from './office';
import { orderBook } from './orderBook';
import { addParts } from './parts';
import { workOrders } from './workOrders';

const TABLES = ['serviceOrders', 'serviceRequests', 'serviceQuotes', 'serviceTemplates'];

/** Repairs in the customers' shops: from the call to the bill. */
export function service(company: Company) {
  const { tables } = company;
  for (const name of TABLES) tables[name] = [];
  // At least one location must exist by now; the first becomes the source for issued materials.
  tables.serviceSettings = [
    {
      id: uuid('service settings'),
      ...{ profile: company.name === COMPANY ? 'general' : 'avto', enabled: true },
      ...{ default_hourly_cost: '9.00', default_billing_rate: '25.50', default_material_markup_pct: '20.00' },
      default_source_location_id: tables.locations[0].id,
      ...{ require_time_approval: false, require_expense_approval: true, enable_accounting_posting: true },
    },
  ];
  // One book serves both sets of routes and `tellService`.
  const book = orderBook(company);
  workOrders(company, book);
  serviceOffice(company, book);
  addParts(company);
  tellService(company, book);
}
