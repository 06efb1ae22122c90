import { uuid } from './kit';

export type Person = {
  id: string;
  /** What `npm run look -- --as` and the tests call this person. */
  key: string;
  name: string | null;
  email: string;
  phone: string;
  role: string;
  title: string;
  perms: string[];
  /** The workspaces on the home screen, by their keys in demo/home/home.ts. */
  modules: string[];
  company: string;
  branch: string | null;
  mfa?: boolean;
  /** What the person's screens leave out. */
  hidden?: string[];
  /** The car in which an agent or a courier carries goods: a place like a warehouse. */
  car?: string;
  /** The money that an agent or a courier carries; who has none has no kassa. */
  kassa?: number;
  /** Not among the company's own staff. */
  outside?: boolean;
};

export const PASSWORD = 'tarquen';
export const CODE = '123456'; // by text message and from the authenticator

/** The company that the demo is about; the others only share its server. */
export const COMPANY = 'Xəzər Ticarət';

type Rights = { title: string; modules?: string; perms?: string } & Partial<Omit<Person, 'modules' | 'perms'>>;
const words = (text = '') => text.split(/\s+/).filter(Boolean);

const person = (key: string, name: string | null, role: string, { modules, perms, ...more }: Rights): Person => ({
  id: uuid(`person ${key}`),
  key,
  name,
  email: `${key}@tarquen.example`,
  phone: `+99450${1_000_000 + parseInt(uuid(key).slice(0, 5), 16)}`,
  role,
  perms: words(perms),
  modules: words(modules),
  company: COMPANY,
  branch: 'Nərimanov filialı',
  ...more,
});

export const PEOPLE: Person[] = [
  person('owner', 'Leyla Məmmədova', 'owner', {
    title: 'Direktor',
    branch: null,
    modules:
      'manager pos field customers sales inventory purchasing delivery distribution credit finance hr crm subs admin manufacturing restaurant service projects avto',
    perms: '*',
  }),
  person('manager', 'Elçin Quliyev', 'manager', {
    title: 'Satış müdiri',
    modules: 'manager pos customers sales inventory credit finance reports',
    perms: `pos.use pos.refund pos.discount_override cash.read cash.write reports.view
      customers.read customers.write customers.assign customers.reorder.view customers.reorder.edit
      customers.requests.approve sales.read sales_orders.read sales_orders.write sales_orders.approve
      sales_orders.handover.reset sales.gift.approve sales.order.delete_draft catalog.read catalog.write
      stock.read stock.adjust ar.read ar.write inventory.cost.view credit.sell credit.view_profit scale.read
      payment.approve consignment.settlements.approve order_control.postpone`,
  }),
  person('accountant', 'Günay Əliyeva', 'accountant', {
    title: 'Mühasib',
    modules: 'finance customers sales purchasing distribution credit',
    perms: `accounting.view accounting.post accounting.close cash.read cash.write ar.read ar.write ap.read ap.write
      customers.read sales.read finance.tax_reports.view finance.tax_reports.edit finance.tax_reports.lock
      backdate.customer_payment credit.view_profit
      customers.opening_advance ar.due_date.extend ap.payment.edit ap.payment.cancel backdate.supplier_payment
      vendors.read eqf.export exp_pay.view exp_pay.approve accounting.approve ar.payment.edit ar.payment.cancel
      expense.cancel backdate.cash_entry backdate.journal_entry fx.rate.override fx.rate.manage fx.report.view fx.revaluation.post`,
  }),
  person('chief-accountant', 'Nigar Əliyeva', 'accountant', {
    title: 'Baş mühasib',
    modules: 'finance',
    perms: `accounting.view accounting.post accounting.close accounting.approve accounting.period_reopen cash.read
      cash.write ar.read ap.read ap.write po.read sales.read vendors.read customers.read eqf.export
      finance.tax_reports.view finance.tax_reports.edit finance.tax_reports.lock finance.tax_reports.unlock`,
  }),
  person('tax-reader', 'Səməd Vəliyev', 'accountant', {
    title: 'Vergi məsləhətçisi',
    modules: 'finance',
    perms: 'finance.tax_reports.view',
  }),
  person('finance-reader', 'Aygün Cəfərli', 'accountant', {
    title: 'Auditor',
    modules: 'finance',
    perms: 'cash.read ar.read accounting.view',
  }),
  person('admin', 'Ramil Səfərov', 'manager', {
    title: 'Sistem inzibatçısı',
    modules: 'admin',
    perms: 'admin.users.manage admin.roles.manage admin.settings admin.config settings.write registers.manage',
  }),
  person('agent', 'Rəşad Həsənov', 'expeditor', {
    title: 'Satış agenti',
    modules: 'field customers',
    perms: `customers.read customers.reorder.own sales_orders.read sales_orders.write catalog.read field.use ar.write
      consignment.settle consignment.manage sales.order.edit_pending sales.order.delete_draft sales.price_override`,
    car: 'Furqon 10-RH-417',
    kassa: 386.5,
  }),
  person('agent2', 'Elşən Vəliyev', 'expeditor', {
    title: 'Satış agenti',
    modules: 'field',
    perms: 'customers.read customers.reorder.own sales_orders.read sales_orders.write catalog.read',
    car: 'Furqon 90-EV-208',
    kassa: 142,
  }),
  person('field-manager', 'Murad Əlizadə', 'manager', {
    title: 'Ekspeditorların rəhbəri',
    modules: 'manager field customers sales distribution',
    perms: `customers.read customers.write customers.assign customers.requests.approve customers.reorder.view
      customers.reorder.edit sales_orders.read sales_orders.write sales.read sales.order.edit_pending
      sales.order.delete_draft sales.price_override payment.approve ar.read ar.write catalog.read stock.read field.use
      reports.view consignment.view consignment.manage consignment.settle consignment.settlements.approve
      consignment.returns.approve consignment.limit.override consignment.opening.correct exp_pay.view exp_pay.manage
      exp_pay.approve`,
  }),
  person('cashier', 'Nigar İsmayılova', 'cashier', {
    title: 'Kassir',
    modules: 'pos',
    perms: 'pos.use',
    hidden: ['pos.button.clear_basket'],
  }),
  person('clerk', 'Səbinə Kərimli', 'office', {
    title: 'Operator',
    modules: 'inventory customers',
    perms: 'catalog.read catalog.write customers.read customers.write stock.read',
  }),
  person('reader', 'Orxan Babayev', 'office', { title: 'Təcrübəçi', modules: 'inventory', perms: 'catalog.read' }),
  person('scales', 'Tural Nəbiyev', 'office', { title: 'Tərəzi ustası', modules: 'inventory', perms: 'scale.read' }),
  person('courier', 'Kamran Şirinov', 'courier', {
    title: 'Kuryer',
    modules: 'courier',
    perms: 'courier.use',
    kassa: 0,
  }),
  person('dispatcher', 'Lalə Hacıyeva', 'office', {
    title: 'Dispetçer',
    modules: 'delivery sales',
    perms: `delivery.dispatch delivery.reports wholesale.upload sales_orders.read sales_orders.write customers.read
      customers.write catalog.read stock.read`,
  }),
  person('buyer', 'Emin Rüstəmov', 'office', {
    title: 'Təchizatçı menecer',
    modules: 'purchasing inventory',
    perms: 'po.read po.write po.approve vendors.read vendors.write ap.read catalog.read stock.read inventory.cost.view',
  }),
  person('storekeeper', 'Vaqif Məlikov', 'office', {
    title: 'Anbardar',
    modules: 'inventory',
    perms: 'catalog.read stock.read stock.adjust inventory.writeoff.create sales_orders.read po.read',
  }),
  person('cost-accountant', 'Rövşən Tağıyev', 'accountant', {
    title: 'Maya dəyəri üzrə mühasib',
    modules: 'inventory',
    perms: 'inventory.cost.view cost.settings cost.method.change cost.standard stock.read catalog.read',
  }),
  person('secured', 'Aysel Rzayeva', 'manager', {
    title: 'Filial müdiri',
    modules: 'manager sales',
    perms: 'sales.read reports.view',
    mfa: true,
  }),
  person('nobody', null, 'office', { title: 'Yeni işçi', branch: null }),
  person('deliverer', 'Samir Qasımov', 'courier', {
    title: 'Çatdırıcı',
    modules: 'courier',
    perms: 'courier.use',
    company: 'Sürət Kuryer',
    branch: null,
  }),
  person('neighbour', 'Fuad Cəfərov', 'owner', {
    title: 'Sahibkar',
    modules: 'pos inventory service',
    perms: '*',
    company: 'Bakı Market',
    branch: null,
  }),
  person('asset-accountant', 'Xalidə Nəcəfova', 'accountant', {
    title: 'Əsas vəsaitlər üzrə mühasib',
    modules: 'finance',
    perms: `fixed_assets.view fixed_assets.manage fixed_assets.run fixed_assets.settings accounting.view
      catalog.read stock.read`,
  }),
  person('asset-keeper', 'Tofiq Əsədov', 'office', {
    title: 'Təsərrüfat müdiri',
    modules: 'finance inventory',
    perms: 'fixed_assets.manage catalog.read stock.read',
  }),
  person('asset-reader', 'Həcər Mirzəyeva', 'office', {
    title: 'İqtisadçı',
    modules: 'finance',
    perms: 'fixed_assets.view',
  }),
  person('hr-head', 'Şəfiqə Rəhimova', 'office', {
    title: 'Kadrlar şöbəsinin müdiri',
    modules: 'hr',
    perms: `hr.read hr.write hr.settings timesheet.approve payroll.run payroll.approve payroll.view_amounts
      backdate.salary_payment backdate.salary_advance admin.users.manage`,
  }),
  person('hr-clerk', 'İlqar Süleymanov', 'office', {
    title: 'Kadrlar üzrə mütəxəssis',
    modules: 'hr',
    perms: 'hr.read hr.write',
  }),
  person('hr-reader', 'Zöhrə Abdullayeva', 'office', { title: 'Katibə', modules: 'hr', perms: 'hr.read' }),
  person('hr-adviser', 'Vəfa Sultanlı', 'office', {
    title: 'Kadrlar üzrə məsləhətçi',
    modules: 'hr',
    perms: 'hr.read hr.write',
    outside: true,
  }),
  person('timekeeper', 'Nəriman Orucov', 'office', {
    title: 'Tabelçi',
    modules: 'hr',
    perms: 'timesheet.approve',
  }),
  person('payroll-clerk', 'Aidə Bağırova', 'office', {
    title: 'Əmək haqqı üzrə mühasib',
    modules: 'hr',
    perms: 'payroll.run hr.settings hr.read',
  }),
  person('payroll-head', 'Natiq Cavadov', 'office', {
    title: 'Maliyyə direktoru',
    modules: 'hr finance',
    perms: 'payroll.approve payroll.view_amounts finance.tax_reports.view cash.read',
  }),
  person('seller', 'Fidan Axundova', 'office', {
    title: 'Satış meneceri',
    modules: 'crm',
    perms: 'customers.read',
  }),
  person('sales-head', 'Rauf Talıbov', 'office', {
    title: 'Satış şöbəsinin müdiri',
    modules: 'crm customers',
    perms: 'crm.view crm.leads.all crm.campaigns crm.settings customers.read',
  }),
  person('subs-head', 'Könül Səlimova', 'office', {
    title: 'Abunəliklər üzrə menecer',
    modules: 'subs crm',
    perms: 'subs.view subs.manage subs.billing.run customers.read sales_orders.read crm.view crm.leads.all',
    outside: true,
  }),
  person('subs-biller', 'Pərvin Qəhrəmanov', 'accountant', {
    title: 'Hesablar üzrə mühasib',
    modules: 'subs',
    perms: 'subs.billing.run',
    outside: true,
  }),
  person('subs-reader', 'Ülkər Mirzəzadə', 'office', {
    title: 'Abunəliklər üzrə operator',
    modules: 'subs',
    perms: 'subs.view',
    outside: true,
  }),
  person('analyst', 'Toğrul Sadıqov', 'office', {
    title: 'Analitik',
    modules: 'reports',
    perms: 'reports.view',
    outside: true,
  }),
  person('category-manager', 'Aytac Vəliyeva', 'office', {
    title: 'Kateqoriya meneceri',
    modules: 'reports',
    perms: 'report.sales.product',
    outside: true,
  }),
  person('production-head', 'Əlövsət Bədəlov', 'manager', {
    title: 'İstehsalat müdiri',
    modules: 'manufacturing inventory',
    perms: `manufacturing.view manufacturing.manage manufacturing.plan manufacturing.quality manufacturing.maintenance
      manufacturing.eco manufacturing.settings.manage manufacturing.subcontract bom.view bom.create bom.update bom.approve
      bom.delete production_order.view production_order.create production_order.release production_order.issue
      production_order.receive production_order.close repacking.view repacking.create disassembly.view disassembly.create
      catalog.read stock.read inventory.cost.view`,
    outside: true,
  }),
  person('planner', 'Gülər Nağıyeva', 'office', {
    title: 'İstehsalat planlayıcısı',
    modules: 'manufacturing',
    perms: `manufacturing.view manufacturing.plan manufacturing.shopfloor manufacturing.eco po.read po.write
      production_order.view production_order.create bom.view bom.create`,
    outside: true,
  }),
  person('inspector', 'Cavid Şükürov', 'office', {
    title: 'Keyfiyyət müfəttişi',
    modules: 'manufacturing',
    perms: 'manufacturing.view manufacturing.quality manufacturing.eco bom.view',
    outside: true,
  }),
  person('operator', 'Əli Səmədov', 'office', {
    title: 'Dəzgah operatoru',
    modules: 'manufacturing',
    perms: 'manufacturing.shopfloor',
    outside: true,
  }),
  person('kiosk', 'Sex planşeti', 'office', {
    title: 'Sexin ortaq planşeti',
    modules: 'manufacturing',
    perms: 'manufacturing.shopfloor',
    outside: true,
  }),
  person('production-reader', 'Sevil Yusifova', 'office', {
    title: 'Texnoloq köməkçisi',
    modules: 'manufacturing',
    perms: 'manufacturing.view bom.view',
    outside: true,
  }),
  person('service-dispatcher', 'Nailə Qasımova', 'office', {
    title: 'Servis dispetçeri',
    modules: 'service',
    perms: `service.view service.settings.manage service_request.manage service_quotation.manage work_order.view
      work_order.create work_order.assign work_order.complete work_order.bill work_order.material work_order.time
      work_order.expense work_order.purchase customers.read catalog.read stock.read`,
    outside: true,
  }),
  person('technician', 'Ruslan Əliyev', 'office', {
    title: 'Servis texniki',
    modules: 'service',
    perms: `work_order.view work_order.create work_order.complete work_order.material work_order.time
      work_order.expense catalog.read`,
    outside: true,
  }),
  person('technician2', 'Ömər Quliyev', 'office', {
    title: 'Servis texniki',
    modules: 'service',
    perms: 'work_order.view work_order.complete work_order.material work_order.time work_order.expense catalog.read',
    outside: true,
  }),
  person('service-reader', 'Təranə Babayeva', 'office', {
    title: 'Keyfiyyət üzrə mütəxəssis',
    modules: 'service',
    perms: 'service.view work_order.view',
    outside: true,
  }),
  person('project-head', 'Mehriban Qasımova', 'manager', {
    title: 'Layihələr üzrə rəhbər',
    modules: 'projects crm',
    perms: 'projects.view projects.manage projects.time.approve customers.read',
    outside: true,
  }),
  person('biller', 'Cəmilə Rzayeva', 'accountant', {
    title: 'Layihələr üzrə mühasib',
    modules: 'projects',
    perms: 'projects.view projects.billing',
    outside: true,
  }),
  person('consultant', 'Kənan Həsənli', 'office', {
    title: 'Məsləhətçi',
    modules: 'projects',
    outside: true,
  }),
  person('car-adviser', 'Ceyhun Nağıyev', 'office', {
    title: 'Servis məsləhətçisi',
    modules: 'avto',
    perms: 'avto.service customers.read',
    outside: true,
  }),
  person('workshop-head', 'Rövşən İbrahimov', 'manager', {
    title: 'Servis mərkəzinin rəhbəri',
    modules: 'avto inventory purchasing',
    perms: `avto.service avto.manage avto.view avto.parts stock.adjust customers.read inventory.cost.view po.read
      vendors.read`,
    outside: true,
  }),
  person('mechanic', 'Anar Quliyev', 'office', {
    title: 'Avtomexanik',
    modules: 'avto',
    perms: 'avto.mechanic',
    outside: true,
  }),
  person('mechanic2', 'Tahir Səmədov', 'office', {
    title: 'Avtomexanik',
    modules: 'avto',
    perms: 'avto.mechanic',
    outside: true,
  }),
  person('parts-clerk', 'Sübhan Cəlilov', 'office', {
    title: 'Hissə anbarının müdiri',
    modules: 'avto inventory purchasing',
    perms: 'avto.parts stock.adjust stock.read po.read vendors.read inventory.cost.view',
    outside: true,
  }),
  person('parts-seller', 'Günel Abbasova', 'office', {
    title: 'Hissə satıcısı',
    modules: 'avto',
    perms: 'avto.parts',
    outside: true,
  }),
  person('restaurant-manager', 'Turqut Əkbərov', 'manager', {
    title: 'Restoran müdiri',
    modules: 'restaurant',
    perms: `restaurant.view restaurant.pos restaurant.kitchen restaurant.discount restaurant.dayclose
      restaurant.menu.manage restaurant.settings.manage catalog.read stock.read po.read po.write vendors.read`,
    outside: true,
  }),
  person('waiter', 'Kənan Mustafayev', 'office', {
    title: 'Ofisiant',
    modules: 'restaurant',
    perms: 'restaurant.view restaurant.pos',
    outside: true,
  }),
  person('head-waiter', 'Günay Salahova', 'office', {
    title: 'Baş ofisiant',
    modules: 'restaurant',
    perms: 'restaurant.view restaurant.pos restaurant.discount',
    outside: true,
  }),
  person('cook', 'Hikmət Zeynalov', 'office', {
    title: 'Aşpaz',
    modules: 'restaurant',
    perms: 'restaurant.kitchen',
    outside: true,
  }),
  person('car-owner', 'Azər Fərzəliyev', 'manager', {
    title: 'Avtosalonun sahibi',
    modules: 'avto',
    perms: `avto.view avto.manage avto.costs avto.approve avto.sales avto.service avto.parts customers.read catalog.read
      stock.read`,
    outside: true,
  }),
  person('car-clerk', 'Mətin Cəlilov', 'office', {
    title: 'İdxal üzrə mütəxəssis',
    modules: 'avto',
    perms: 'avto.view avto.manage',
    outside: true,
  }),
  person('car-seller', 'Aynur Zeynallı', 'office', {
    title: 'Avtomobil satıcısı',
    modules: 'avto',
    perms: 'avto.sales customers.read',
    outside: true,
  }),
  person('car-approver', 'Bəhruz Kazımov', 'office', {
    title: 'Ortaq',
    modules: 'avto',
    perms: 'avto.approve',
    outside: true,
  }),
];

export type PortalRole = 'viewer' | 'editor' | 'admin';

/** People of two trade customers, who order through the portal. The second one has only just begun. */
export const PORTAL_PEOPLE = (
  [
    ['customer', 'Zaur Əhmədov', '+994552223344', 'viewer', {}],
    ['customer-editor', 'Könül Ağayeva', '+994554445566', 'editor', {}],
    ['customer-admin', 'Sevda Hüseynova', '+994553334455', 'admin', {}],
    ['customer-invited', 'Orxan Məlikzadə', '+994557778899', 'editor', { must_change_password: true }],
    ['customer-new', 'Nicat Rzayev', '+994558889900', 'admin', { second: true }],
  ] as [string, string, string, PortalRole, { must_change_password?: boolean; second?: boolean }][]
).map(([key, name, phone, portal_role, more]) => ({
  id: uuid(`portal ${key}`),
  key,
  name,
  phone,
  portal_role,
  must_change_password: false,
  second: false,
  ...more,
}));
