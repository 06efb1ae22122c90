/*
 * Sets up the car trade within a company: fills the tables with settings, example shipments and
 * cars, then lets each part of the trade register itself on the same company. The tables are
 * filled first and tellSales runs on them before the routes are added.
 */
import type { Company } from '../company';
import { uuid } from '../kit';
import { approvals } from './approvals';
import { cars } from './cars';
import { dashboard } from './dashboard';
import { carDeals } from './deals';
import { exampleCars, exampleShipments } from './exampleCars';
import { tellSales } from './exampleSales';
import { imports } from './imports';
import { carLeads } from './leads';
import { scrapping } from './scrap';
import { testDrives } from './testDrives';
import { CHECKLIST } from './workOrders';

/**
 * Amounts and percentages are kept as text with fixed decimals, while days and kilometres are
 * numbers.
 */
const SETTINGS = {
  id: uuid('car settings'),
  customs_alert_days: 14,
  aged_stock_days: 90,
  default_usd_rate: '1.7000',
  dead_stock_days: 180,
  service_markup_pct: '25.00',
  wholesale_discount_pct: '8.00',
  tier_discounts: { silver: '3.00', gold: '5.00', platinum: '8.00' },
  default_labour_rate: '40.00',
  comeback_days: 30,
  avg_km_per_day: 45,
  reminder_lead_days: 14,
  inspection_template: CHECKLIST,
};

/** Cars from the auction to their buyers, and to their parts. */
export function dealership(company: Company) {
  const { tables } = company;
  // Parts are kept at the company's first location; with no locations the id is null.
  tables.avtoSettings = [{ ...SETTINGS, parts_location_id: tables.locations[0]?.id ?? null }];
  tables.avtoShipments = exampleShipments();
  tables.avtoCars = exampleCars();
  tellSales(tables);
  cars(company);
  imports(company);
  approvals(company);
  carLeads(company);
  testDrives(company);
  carDeals(company);
  scrapping(company);
  dashboard(company);
}
