import type { Company } from '../company';
import { businessDays } from './day';
import { tellFloor, tellOffice, tellOrders } from './exampleEvening';
import { makeMenu } from './exampleMenu';
import { floor } from './floor';
import { frontDesk } from './frontDesk';
import { makeHouse } from './house';
import { kitchenDisplay } from './kitchen';
import { menu } from './menu';
import { orders } from './orders';
import { recipes } from './recipes';
import { restaurantReports } from './reports';
import { kitchenStock } from './stock';

const TABLES = `restaurants diningAreas restTables reservations waitlist restCounts requisitions restTransfers
  restWaste`.split(/\s+/);

/** The company's restaurants: floor, orders, kitchen, menu and store. */
export function restaurant(company: Company) {
  const { tables } = company;
  for (const name of TABLES) tables[name] = [];
  Object.assign(tables, makeMenu(tables.products));
  const house = makeHouse(company);
  tellFloor(company);
  tellOrders(company, house);
  tellOffice(company);

  const kitchen = recipes(company);
  floor(company, house);
  menu(company);
  orders(company, house, kitchen);
  kitchenDisplay(company, house);
  frontDesk(company, house);
  kitchenStock(company, house);
  businessDays(company, house);
  restaurantReports(company, house, kitchen);
}
