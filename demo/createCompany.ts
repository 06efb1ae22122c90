/*
 * Builds an in-memory server that answers web requests for several companies at once. The token of
 * a request picks the company, whose own Hono app then does the work, with repeated writes and
 * test faults handled around it. Sessions and faults are shared by all companies, while tables,
 * app and the record of writes belong to one. The main company is built at once and the others
 * when first asked for. Modules are applied in list order, because they share tables and the first
 * matching route answers.
 */
import { Hono } from 'hono';
import { accounts } from './accounting/accounts';
import { chart } from './accounting/chart';
import { journal } from './accounting/journal';
import { monthEnd } from './accounting/monthEnd';
import { ledgerReports } from './accounting/reports';
import { access } from './admin/access';
import { integrations } from './admin/integrations';
import { reference } from './admin/reference';
import { archive } from './archive/archive';
import { fixedAssets } from './assets/fixedAssets';
import { auth, Sessions } from './auth';
import { dealership } from './avto/dealership';
import { partsCounter } from './avto/partsCounter';
import { workshop } from './avto/workshop';
import { catalog } from './catalog/catalog';
import { scales } from './catalog/scales';
import type { Company } from './company';
import { costing } from './costing/costing';
import { credit } from './credit/credit';
import { campaigns } from './crm/campaigns';
import { crm } from './crm/crm';
import { customerAccounts } from './customers/accounts';
import { customerCard } from './customers/card';
import { customers } from './customers/customers';
import { customerOffice } from './customers/office';
import { priceLists } from './customers/priceLists';
import { courier } from './delivery/courier';
import { deliveryOffice } from './delivery/office';
import { planning } from './delivery/planning';
import { wholesale } from './delivery/wholesale';
import { settlementApprovals } from './distribution/approvals';
import { expeditorPay } from './distribution/expPay';
import { depositOpening } from './distribution/opening';
import { openingCorrections } from './distribution/openingCorrections';
import { depositPlacements } from './distribution/placements';
import { depositReturnRequests } from './distribution/returns';
import { distributionRules } from './distribution/rules';
import { shelves } from './distribution/shelves';
import { depositStores } from './distribution/stores';
import { Faults } from './faults';
import { fieldActivity } from './field/activity';
import { kassa } from './field/kassa';
import { customerMap } from './field/map';
import { fieldOrders } from './field/orders';
import { fieldPayments } from './field/payments';
import { fieldReports } from './field/reports';
import { fieldRequests } from './field/requests';
import { fieldReturns } from './field/returns';
import { aging } from './finance/aging';
import { businessPayments } from './finance/businessPayments';
import { cashBook } from './finance/cashBook';
import { cashOrders } from './finance/cashOrders';
import { contracts } from './finance/contracts';
import { expenses } from './finance/expenses';
import { fx } from './finance/fx';
import { parties } from './finance/parties';
import { moneyPlaces } from './finance/places';
import { currencyRates } from './finance/rates';
import { receipts } from './finance/receipts';
import { fxStory } from './finance/revaluation';
import { financeStory } from './finance/story';
import { supplierInvoices } from './finance/supplierInvoices';
import { home } from './home/home';
import { employees } from './hr/employees';
import { counts } from './inventory/counts';
import { inventory } from './inventory/inventory';
import { places } from './inventory/places';
import { reorder } from './inventory/reorder';
import { stock } from './inventory/stock';
import { transfers } from './inventory/transfers';
import { writeoffs } from './inventory/writeoffs';
import { type App, done, type Env, Refusal, uuid } from './kit';
import { managerDashboard } from './manager/dashboard';
import { officeHome } from './manager/office';
import { orderControl } from './manager/orderControl';
import { manufacturing } from './manufacturing/manufacturing';
import { unjudged } from './outbox';
import { payroll } from './payroll/payroll';
import { COMPANY, PEOPLE, type Person } from './people';
import { portal } from './portal/portal';
import { shifts } from './pos/shifts';
import { till } from './pos/till';
import { projects } from './projects/projects';
import { promotions } from './promotions/promotions';
import { purchaseOrders } from './purchasing/orders';
import { payables } from './purchasing/payables';
import { quickBuys } from './purchasing/quickBuy';
import { purchaseReceipts } from './purchasing/receipts';
import { purchaseReturns } from './purchasing/returns';
import { reports } from './reports/reports';
import { restaurant } from './restaurant/restaurant';
import { salesOffice } from './sales/orders';
import { salesPapers } from './sales/papers';
import { sales } from './sales/sales';
import { service } from './service/service';
import { makeStory } from './story/story';
import { subscriptions } from './subs/subscriptions';
import { taxAssets } from './tax/assets';
import { cashRegisters } from './tax/cashRegisters';
import { taxCounterparties } from './tax/counterparties';
import { taxDeclarations } from './tax/declarations';
import { eInvoices } from './tax/eInvoices';
import { filingBook } from './tax/filingBook';
import { taxFilings } from './tax/filings';
import { taxForms } from './tax/forms';
import { taxLists } from './tax/lists';
import { taxLock } from './tax/lock';
import { taxMapping } from './tax/mapping';
import { moneyHistory } from './tax/money';
import { otherTaxes } from './tax/otherTaxes';
import { profitTax } from './tax/profit';
import { purchaseInvoices } from './tax/purchases';
import { taxSettings } from './tax/settings';
import { financialStatements } from './tax/statements';
import { taxCodes } from './tax/taxCodes';
import { tradeHistory } from './tax/trade';
import { vatReport } from './tax/vat';
import { vatRegisters } from './tax/vatRegisters';
import { readWrite, Writes } from './writes';

/** One module a workspace: it adds its tables, and its endpoints to the app. Of two that fit a path the first one answers. */
const MODULES = [
  taxLock, // before all that posts VAT
  auth,
  home,
  scales,
  payables, // a supplier's record tells more than the catalogue's
  catalog,
  inventory,
  places,
  purchaseOrders,
  purchaseReceipts,
  purchaseReturns,
  quickBuys,
  stock,
  reorder,
  counts,
  transfers,
  promotions,
  till,
  shifts,
  accounts,
  chart,
  costing,
  writeoffs, // for the purposes of the shifts' expenses
  employees,
  payroll,
  credit,
  archive,
  priceLists,
  customerAccounts,
  kassa, // "/customer-card/inventory" before a customer's id
  customerMap, // "/customers/map", too
  customerCard,
  customerOffice,
  customers,
  fieldOrders,
  salesOffice,
  sales, // for the sales that orders have become
  salesPapers,
  fieldPayments,
  fieldReturns,
  fieldActivity,
  fieldReports,
  fieldRequests,
  courier,
  deliveryOffice,
  planning,
  wholesale,
  distributionRules,
  openingCorrections,
  depositOpening,
  depositStores,
  settlementApprovals,
  depositReturnRequests,
  shelves,
  depositPlacements,
  expeditorPay,
  moneyPlaces,
  cashBook,
  cashOrders, // for what the tills' own orders leave
  currencyRates,
  fx,
  contracts,
  parties,
  aging,
  receipts,
  businessPayments,
  campaigns, // before what is charged to them
  crm,
  subscriptions, // for the price plans and the deals
  projects,
  expenses,
  supplierInvoices,
  financeStory, // after all that has paid something
  fxStory,
  taxSettings,
  tradeHistory,
  moneyHistory,
  taxLists,
  taxMapping,
  taxCounterparties,
  filingBook,
  taxFilings,
  vatReport,
  vatRegisters,
  eInvoices,
  purchaseInvoices,
  taxDeclarations,
  financialStatements,
  profitTax,
  otherTaxes,
  cashRegisters,
  taxAssets,
  taxCodes,
  taxForms,
  managerDashboard,
  officeHome,
  reports,
  orderControl,
  access,
  integrations,
  reference,
  journal,
  ledgerReports,
  monthEnd,
  fixedAssets,
  manufacturing, // after all whose stories count the products
  dealership,
  restaurant, // cooks with its goods, too
  service, // the same
  partsCounter, // the same
  workshop, // for its parts
  portal,
];

/** A company's own server, in memory: `/api` and what lies below it. Without `judges` it takes whatever phones have queued. */
export function createCompany({ products = 3000, judges = true } = {}): Company {
  // Sessions and faults live outside any company, since a token must be resolved before its
  // company is known.
  const sessions = new Sessions();
  const faults = new Faults(sessions);
  // Holds each company under its name once built, so that its changed tables last from request to
  // request.
  const companies = new Map<string, Company>();

  /** The main company, or one of the small ones that share its server but not its data. */
  function companyOf(person: Person | undefined): Company {
    // Nobody signed in, or a person without a company of their own, means the main company.
    const name = person?.company ?? COMPANY;
    const known = companies.get(name);
    if (known) return known;
    // Both the story and the modules may draw ids while the company is built, so the whole build
    // runs inside. The name is part of each id's seed, which keeps two companies from getting the
    // same ones.
    return withSameIds(name, () => {
      // Only the main company follows the products option; the small ones are started with 200.
      const { tables, books } = makeStory(name === COMPANY ? products : 200);
      // The list must exist before the next line hands it to Writes.
      tables.received = [];
      const writes = new Writes(tables.received);
      // The app comes with its middleware already registered, ahead of the modules' routes,
      // because Hono runs handlers in the order they were added.
      const app = makeApp(sessions, faults);
      // fetch and companyOf are the same functions for every company. Calling fetch on a small
      // company still chooses by the request's token, not by the object it was called on.
      const company = { name, people: PEOPLE, app, tables, books, sessions, faults, writes, companyOf, fetch };
      // Entered before the modules run, so a module that asks companyOf for this name gets this
      // object instead of starting a second build.
      companies.set(name, company);
      // What a module returns is ignored, so its setup has to be finished when it returns.
      // unjudged goes to the front of the list, before any module has added a route.
      for (const module of judges ? MODULES : [unjudged, ...MODULES]) module(company);
      return company;
    });
  }

  async function fetch(request: Request): Promise<Response> {
    const url = new URL(request.url);
    // Takes off the prefix only as a whole segment: /api/sales becomes /sales, while /apiary stays
    // as it is.
    const path = url.pathname.replace(/^\/api(?=\/|$)/, '');
    // Passing the old request as the second argument carries its method, headers and body over to
    // the shortened address.
    const inner = new Request(new URL(path + url.search, url), request);
    const token = tokenOf(inner);
    const { app, writes } = companyOf(sessions.owner(token));
    // Kept as a function so that the app runs only when the write record or the faults call for
    // it, not already here.
    const work = async () => app.fetch(inner);
    // The test switches go straight to the app, so an active fault cannot get in the way of
    // clearing it.
    if (path.startsWith('/demo/')) return work();

    // A null here means the request is not treated as a write; it then skips the record of writes
    // and counts as not accepted.
    const sent = await readWrite(inner);
    const write = sent && { ...sent, sent_by: sessions.whose(token)?.id };
    const accepted = write !== null && (await writes.accepted(inner, write));
    // Only a write from somebody signed in goes through the record; everything else runs directly.
    const once = () => (write && sessions.whose(token) ? writes.once(inner, write, work) : work());
    return faults.around(inner.method, path + url.search, once, accepted);
  }
  // Builds the main company now, so that the caller gets its tables and app before any request.
  return companyOf(undefined);
}

/** What a company has from its start gets the same ids each time, so that addresses of its records hold in another process. */
function withSameIds<T>(name: string, start: () => T): T {
  // Keeps whatever function is in place, which in a nested build is the outer company's. Each
  // level thus puts back exactly what it found.
  const random = crypto.randomUUID;
  let made = 0;
  // Ids follow from the name and a running count, so one more id drawn early in the build shifts
  // all later ones. The replacement is global, so start must be synchronous: work left for later
  // would draw ids from the restored function.
  crypto.randomUUID = () => uuid(`${name} ${made++}`) as ReturnType<typeof random>;
  try {
    return start();
  } finally {
    // In finally, so that a build that throws does not leave the whole process with the counting
    // ids.
    crypto.randomUUID = random;
  }
}

/**
 * Cuts seven characters, the length of "Bearer " with its space, without looking at the scheme. No
 * header gives an empty token.
 */
const tokenOf = (request: Request) => request.headers.get('Authorization')?.slice(7) ?? '';

function makeApp(sessions: Sessions, faults: Faults): App {
  const app: App = new Hono<Env>();
  // A Refusal thrown anywhere in a handler becomes its own status and detail, so handlers need no
  // error paths of their own. Anything else is logged and answered with 500. The cast to 400 only
  // satisfies the type checker; the real status is sent.
  app.onError((error, c) => {
    if (error instanceof Refusal) return c.json({ detail: error.detail }, error.status as 400);
    console.error(error);
    return c.json({ detail: String(error) }, 500);
  });
  // Names the method and path in the answer, which tells a route nobody serves from a record that
  // was not found.
  app.notFound((c) => c.json({ detail: `${c.req.method} ${c.req.path} is not served` }, 404));
  // Runs before the routes added after it. If refuseReplaced throws, onError answers and no
  // handler is reached; otherwise the handlers find the person in the context.
  app.use(async (c, next) => {
    const token = tokenOf(c.req.raw);
    sessions.refuseReplaced(token);
    c.set('person', sessions.whose(token));
    await next();
  });
  app.get('/healthz', (c) => c.json({ status: 'ok' }));

  // The switches for a test that drives a browser.
  app.post('/demo/faults', async (c) => {
    // The fault object is shared, so what is set here applies to requests of every company.
    faults.next(await c.req.json());
    return done(c);
  });
  app.delete('/demo/faults', (c) => {
    faults.clear();
    return done(c);
  });
  return app;
}
