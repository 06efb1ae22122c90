import type { Company } from '../company';
import { uuid } from '../kit';
import { planningBoard } from './board';
import { recipes } from './boms';
import { conversions, tellConversions } from './conversions';
import { demand } from './demand';
import { changeOrders } from './ecos';
import { tellFloor, tellQuality } from './exampleFloor';
import { tellRecipes } from './exampleRecipes';
import { floorLive } from './floorLive';
import { addMadeGoods } from './goods';
import { receiptLabels } from './labels';
import { maintenance } from './maintenance';
import { orderOperations } from './orderOperations';
import { orderSteps } from './orderSteps';
import { productionOrders } from './orders';
import { quality } from './quality';
import { productionReports } from './reports';
import { productRoutings } from './routings';
import { scrapLog } from './scrapLog';
import { productionSettings } from './settings';
import { shopfloor } from './shopfloor';
import { subcontracts, tellSubcontracts } from './subcontracts';
import { terminal } from './terminal';
import { lotTraces, tellTraces } from './traces';
import { workCenters } from './workCenters';

const TABLES = `boms ecos routings workCenters downtimeReasons forecasts reorderRules productionOrders productionSteps
  floorLogs qualityPoints qualityChecks ncrs equipment maintenance repackings disassemblies
  subcontracts materialLots lotSales`.split(/\s+/);

/** The company's own sweets: recipes, planning, quality and machines. */
export function manufacturing(company: Company) {
  const { tables } = company;
  const [main, , , , damaged] = tables.locations;
  for (const name of TABLES) tables[name] = [];
  tables.mfgSettings = [
    {
      id: uuid('manufacturing settings'),
      enabled: true,
      ...{ default_source_location_id: main.id, default_fg_location_id: main.id },
      ...{ default_wip_location_id: null, default_scrap_location_id: damaged.id },
      ...{ require_bom_approval: true, require_po_approval: false, allow_production_without_bom: false },
      ...{ allow_negative_stock: false, allow_partial_production: true, allow_overproduction: false },
      ...{ qc_required_default: false, enable_accounting_posting: true, costing_method: 'average' },
      ...{ include_scrap_in_cost: true, post_abnormal_scrap_to_expense: false, rejected_cost_policy: 'spread' },
      ...{ overhead_pct: '7.500', overhead_per_hour: '0.00', oee_target_pct: '85.00' },
      ...{ wip_account: '205.1', fg_account: '204', variance_account: null },
      ...{ tablet_pin_required: true, auto_receive_on_last_operation: true },
    },
  ];
  recipes(company);
  changeOrders(company);
  workCenters(company);
  productRoutings(company);
  productionOrders(company);
  const floor = terminal(company);
  orderOperations(company, orderSteps(company), floor);
  shopfloor(company, floor);
  receiptLabels(company);
  lotTraces(company);
  conversions(company);
  scrapLog(company);
  subcontracts(company);
  planningBoard(company);
  floorLive(company);
  demand(company);
  quality(company);
  maintenance(company);
  productionReports(company);
  productionSettings(company);

  addMadeGoods(company);
  tellRecipes(company);
  tellFloor(company);
  tellQuality(company);
  tellConversions(company);
  tellSubcontracts(company);
  tellTraces(company);
}
