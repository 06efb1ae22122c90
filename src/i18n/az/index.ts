import { sections } from '../sections';
import type accounts from './accounts.json';
import type apc from './apc.json';
import type app from './app.json';
import type archive from './archive.json';
import type avto from './avto.json';
import type bd from './bd.json';
import type brands from './brands.json';
import type catalog from './catalog.json';
import type catalog_ext from './catalog_ext.json';
import type common from './common.json';
import type cons from './cons.json';
import type crm from './crm.json';
import type custmap from './custmap.json';
import type customers from './customers.json';
import type custpage from './custpage.json';
import type custreorder from './custreorder.json';
import type custreq from './custreq.json';
import type delivery from './delivery.json';
import type dist from './dist.json';
import type expiry from './expiry.json';
import type export_ from './export.json';
import type fa from './fa.json';
import type import_ from './import.json';
import type inventory from './inventory.json';
import type landed from './landed.json';
import type lifeA from './lifeA.json';
import type mgmt from './mgmt.json';
import type mgrdash from './mgrdash.json';
import type mobile_acc3 from './mobile/acc3.json';
import type mobile_account from './mobile/account.json';
import type mobile_activity from './mobile/activity.json';
import type mobile_admin_extra from './mobile/admin_extra.json';
import type mobile_admin_lists from './mobile/admin_lists.json';
import type mobile_arch3 from './mobile/arch3.json';
import type mobile_avto from './mobile/avto.json';
import type mobile_avto2 from './mobile/avto2.json';
import type mobile_catalog_scan from './mobile/catalog_scan.json';
import type mobile_categories_form from './mobile/categories_form.json';
import type mobile_common from './mobile/common.json';
import type mobile_connect from './mobile/connect.json';
import type mobile_count from './mobile/count.json';
import type mobile_courier from './mobile/courier.json';
import type mobile_crm from './mobile/crm.json';
import type mobile_crm2 from './mobile/crm2.json';
import type mobile_currencies_form from './mobile/currencies_form.json';
import type mobile_cust2 from './mobile/cust2.json';
import type mobile_cust3 from './mobile/cust3.json';
import type mobile_customers from './mobile/customers.json';
import type mobile_customers_form from './mobile/customers_form.json';
import type mobile_dashboard from './mobile/dashboard.json';
import type mobile_deliv2 from './mobile/deliv2.json';
import type mobile_deliver from './mobile/deliver.json';
import type mobile_delivery from './mobile/delivery.json';
import type mobile_dist from './mobile/dist.json';
import type mobile_dist2 from './mobile/dist2.json';
import type mobile_dist4 from './mobile/dist4.json';
import type mobile_employees_form from './mobile/employees_form.json';
import type mobile_expense from './mobile/expense.json';
import type mobile_expense_cat from './mobile/expense_cat.json';
import type mobile_exppay2 from './mobile/exppay2.json';
import type mobile_fa from './mobile/fa.json';
import type mobile_fa3 from './mobile/fa3.json';
import type mobile_feature_off from './mobile/feature_off.json';
import type mobile_field from './mobile/field.json';
import type mobile_fin2 from './mobile/fin2.json';
import type mobile_home from './mobile/home.json';
import type mobile_hr2 from './mobile/hr2.json';
import type mobile_hr4 from './mobile/hr4.json';
import type mobile_hubu from './mobile/hubu.json';
import type mobile_inv2 from './mobile/inv2.json';
import type mobile_inventory from './mobile/inventory.json';
import type mobile_kredit4 from './mobile/kredit4.json';
import type mobile_locations_form from './mobile/locations_form.json';
import type mobile_login from './mobile/login.json';
import type mobile_logs from './mobile/logs.json';
import type mobile_map from './mobile/map.json';
import type mobile_mfg2 from './mobile/mfg2.json';
import type mobile_mfg4 from './mobile/mfg4.json';
import type mobile_mgmt from './mobile/mgmt.json';
import type mobile_mgr from './mobile/mgr.json';
import type mobile_misc4 from './mobile/misc4.json';
import type mobile_modules from './mobile/modules.json';
import type mobile_oc from './mobile/oc.json';
import type mobile_pay from './mobile/pay.json';
import type mobile_po_status from './mobile/po_status.json';
import type mobile_portal from './mobile/portal.json';
import type mobile_pos from './mobile/pos.json';
import type mobile_pos2 from './mobile/pos2.json';
import type mobile_prices from './mobile/prices.json';
import type mobile_prj from './mobile/prj.json';
import type mobile_prj2 from './mobile/prj2.json';
import type mobile_product_search from './mobile/product_search.json';
import type mobile_products from './mobile/products.json';
import type mobile_pur2 from './mobile/pur2.json';
import type mobile_purchasing from './mobile/purchasing.json';
import type mobile_push from './mobile/push.json';
import type mobile_reorder from './mobile/reorder.json';
import type mobile_rep3 from './mobile/rep3.json';
import type mobile_rest2 from './mobile/rest2.json';
import type mobile_roles_form from './mobile/roles_form.json';
import type mobile_route from './mobile/route.json';
import type mobile_sales from './mobile/sales.json';
import type mobile_sales2 from './mobile/sales2.json';
import type mobile_scan from './mobile/scan.json';
import type mobile_settings_form from './mobile/settings_form.json';
import type mobile_shift from './mobile/shift.json';
import type mobile_stock_counts from './mobile/stock_counts.json';
import type mobile_subs4 from './mobile/subs4.json';
import type mobile_svc2 from './mobile/svc2.json';
import type mobile_tax from './mobile/tax.json';
import type mobile_tax4 from './mobile/tax4.json';
import type mobile_ui from './mobile/ui.json';
import type mobile_units_form from './mobile/units_form.json';
import type mobile_users_form from './mobile/users_form.json';
import type mobile_vendors_form from './mobile/vendors_form.json';
import type mobile_xfer from './mobile/xfer.json';
import type modules from './modules.json';
import type monthend from './monthend.json';
import type nav from './nav.json';
import type partsA from './partsA.json';
import type payconfirm from './payconfirm.json';
import type po from './po.json';
import type portal from './portal.json';
import type pos from './pos.json';
import type prj from './prj.json';
import type promo_report from './promo_report.json';
import type promotions from './promotions.json';
import type rbac from './rbac.json';
import type receivables from './receivables.json';
import type retl from './retl.json';
import type returns from './returns.json';
import type sales_channels from './sales_channels.json';
import type salesA from './salesA.json';
import type so from './so.json';
import type stock_detail from './stock_detail.json';
import type svcA from './svcA.json';
import type tax from './tax.json';

const mobile = sections({
  acc3: (): typeof mobile_acc3 => require('./mobile/acc3.json'),
  account: (): typeof mobile_account => require('./mobile/account.json'),
  activity: (): typeof mobile_activity => require('./mobile/activity.json'),
  admin_extra: (): typeof mobile_admin_extra => require('./mobile/admin_extra.json'),
  admin_lists: (): typeof mobile_admin_lists => require('./mobile/admin_lists.json'),
  arch3: (): typeof mobile_arch3 => require('./mobile/arch3.json'),
  avto: (): typeof mobile_avto => require('./mobile/avto.json'),
  avto2: (): typeof mobile_avto2 => require('./mobile/avto2.json'),
  catalog_scan: (): typeof mobile_catalog_scan => require('./mobile/catalog_scan.json'),
  categories_form: (): typeof mobile_categories_form => require('./mobile/categories_form.json'),
  common: (): typeof mobile_common => require('./mobile/common.json'),
  connect: (): typeof mobile_connect => require('./mobile/connect.json'),
  count: (): typeof mobile_count => require('./mobile/count.json'),
  courier: (): typeof mobile_courier => require('./mobile/courier.json'),
  crm: (): typeof mobile_crm => require('./mobile/crm.json'),
  crm2: (): typeof mobile_crm2 => require('./mobile/crm2.json'),
  currencies_form: (): typeof mobile_currencies_form => require('./mobile/currencies_form.json'),
  cust2: (): typeof mobile_cust2 => require('./mobile/cust2.json'),
  cust3: (): typeof mobile_cust3 => require('./mobile/cust3.json'),
  customers: (): typeof mobile_customers => require('./mobile/customers.json'),
  customers_form: (): typeof mobile_customers_form => require('./mobile/customers_form.json'),
  dashboard: (): typeof mobile_dashboard => require('./mobile/dashboard.json'),
  deliv2: (): typeof mobile_deliv2 => require('./mobile/deliv2.json'),
  deliver: (): typeof mobile_deliver => require('./mobile/deliver.json'),
  delivery: (): typeof mobile_delivery => require('./mobile/delivery.json'),
  dist: (): typeof mobile_dist => require('./mobile/dist.json'),
  dist2: (): typeof mobile_dist2 => require('./mobile/dist2.json'),
  dist4: (): typeof mobile_dist4 => require('./mobile/dist4.json'),
  employees_form: (): typeof mobile_employees_form => require('./mobile/employees_form.json'),
  expense: (): typeof mobile_expense => require('./mobile/expense.json'),
  expense_cat: (): typeof mobile_expense_cat => require('./mobile/expense_cat.json'),
  exppay2: (): typeof mobile_exppay2 => require('./mobile/exppay2.json'),
  fa: (): typeof mobile_fa => require('./mobile/fa.json'),
  fa3: (): typeof mobile_fa3 => require('./mobile/fa3.json'),
  feature_off: (): typeof mobile_feature_off => require('./mobile/feature_off.json'),
  field: (): typeof mobile_field => require('./mobile/field.json'),
  fin2: (): typeof mobile_fin2 => require('./mobile/fin2.json'),
  home: (): typeof mobile_home => require('./mobile/home.json'),
  hr2: (): typeof mobile_hr2 => require('./mobile/hr2.json'),
  hr4: (): typeof mobile_hr4 => require('./mobile/hr4.json'),
  hubu: (): typeof mobile_hubu => require('./mobile/hubu.json'),
  inv2: (): typeof mobile_inv2 => require('./mobile/inv2.json'),
  inventory: (): typeof mobile_inventory => require('./mobile/inventory.json'),
  kredit4: (): typeof mobile_kredit4 => require('./mobile/kredit4.json'),
  locations_form: (): typeof mobile_locations_form => require('./mobile/locations_form.json'),
  login: (): typeof mobile_login => require('./mobile/login.json'),
  logs: (): typeof mobile_logs => require('./mobile/logs.json'),
  map: (): typeof mobile_map => require('./mobile/map.json'),
  mfg2: (): typeof mobile_mfg2 => require('./mobile/mfg2.json'),
  mfg4: (): typeof mobile_mfg4 => require('./mobile/mfg4.json'),
  mgmt: (): typeof mobile_mgmt => require('./mobile/mgmt.json'),
  mgr: (): typeof mobile_mgr => require('./mobile/mgr.json'),
  misc4: (): typeof mobile_misc4 => require('./mobile/misc4.json'),
  modules: (): typeof mobile_modules => require('./mobile/modules.json'),
  oc: (): typeof mobile_oc => require('./mobile/oc.json'),
  pay: (): typeof mobile_pay => require('./mobile/pay.json'),
  po_status: (): typeof mobile_po_status => require('./mobile/po_status.json'),
  portal: (): typeof mobile_portal => require('./mobile/portal.json'),
  pos: (): typeof mobile_pos => require('./mobile/pos.json'),
  pos2: (): typeof mobile_pos2 => require('./mobile/pos2.json'),
  prices: (): typeof mobile_prices => require('./mobile/prices.json'),
  prj: (): typeof mobile_prj => require('./mobile/prj.json'),
  prj2: (): typeof mobile_prj2 => require('./mobile/prj2.json'),
  product_search: (): typeof mobile_product_search => require('./mobile/product_search.json'),
  products: (): typeof mobile_products => require('./mobile/products.json'),
  pur2: (): typeof mobile_pur2 => require('./mobile/pur2.json'),
  purchasing: (): typeof mobile_purchasing => require('./mobile/purchasing.json'),
  push: (): typeof mobile_push => require('./mobile/push.json'),
  reorder: (): typeof mobile_reorder => require('./mobile/reorder.json'),
  rep3: (): typeof mobile_rep3 => require('./mobile/rep3.json'),
  rest2: (): typeof mobile_rest2 => require('./mobile/rest2.json'),
  roles_form: (): typeof mobile_roles_form => require('./mobile/roles_form.json'),
  route: (): typeof mobile_route => require('./mobile/route.json'),
  sales: (): typeof mobile_sales => require('./mobile/sales.json'),
  sales2: (): typeof mobile_sales2 => require('./mobile/sales2.json'),
  scan: (): typeof mobile_scan => require('./mobile/scan.json'),
  settings_form: (): typeof mobile_settings_form => require('./mobile/settings_form.json'),
  shift: (): typeof mobile_shift => require('./mobile/shift.json'),
  stock_counts: (): typeof mobile_stock_counts => require('./mobile/stock_counts.json'),
  subs4: (): typeof mobile_subs4 => require('./mobile/subs4.json'),
  svc2: (): typeof mobile_svc2 => require('./mobile/svc2.json'),
  tax: (): typeof mobile_tax => require('./mobile/tax.json'),
  tax4: (): typeof mobile_tax4 => require('./mobile/tax4.json'),
  ui: (): typeof mobile_ui => require('./mobile/ui.json'),
  units_form: (): typeof mobile_units_form => require('./mobile/units_form.json'),
  users_form: (): typeof mobile_users_form => require('./mobile/users_form.json'),
  vendors_form: (): typeof mobile_vendors_form => require('./mobile/vendors_form.json'),
  xfer: (): typeof mobile_xfer => require('./mobile/xfer.json'),
});

export default sections({
  accounts: (): typeof accounts => require('./accounts.json'),
  apc: (): typeof apc => require('./apc.json'),
  app: (): typeof app => require('./app.json'),
  archive: (): typeof archive => require('./archive.json'),
  avto: (): typeof avto => require('./avto.json'),
  bd: (): typeof bd => require('./bd.json'),
  brands: (): typeof brands => require('./brands.json'),
  catalog: (): typeof catalog => require('./catalog.json'),
  catalog_ext: (): typeof catalog_ext => require('./catalog_ext.json'),
  common: (): typeof common => require('./common.json'),
  cons: (): typeof cons => require('./cons.json'),
  crm: (): typeof crm => require('./crm.json'),
  custmap: (): typeof custmap => require('./custmap.json'),
  customers: (): typeof customers => require('./customers.json'),
  custpage: (): typeof custpage => require('./custpage.json'),
  custreorder: (): typeof custreorder => require('./custreorder.json'),
  custreq: (): typeof custreq => require('./custreq.json'),
  delivery: (): typeof delivery => require('./delivery.json'),
  dist: (): typeof dist => require('./dist.json'),
  expiry: (): typeof expiry => require('./expiry.json'),
  export: (): typeof export_ => require('./export.json'),
  fa: (): typeof fa => require('./fa.json'),
  import: (): typeof import_ => require('./import.json'),
  inventory: (): typeof inventory => require('./inventory.json'),
  landed: (): typeof landed => require('./landed.json'),
  lifeA: (): typeof lifeA => require('./lifeA.json'),
  mgmt: (): typeof mgmt => require('./mgmt.json'),
  mgrdash: (): typeof mgrdash => require('./mgrdash.json'),
  modules: (): typeof modules => require('./modules.json'),
  monthend: (): typeof monthend => require('./monthend.json'),
  nav: (): typeof nav => require('./nav.json'),
  partsA: (): typeof partsA => require('./partsA.json'),
  payconfirm: (): typeof payconfirm => require('./payconfirm.json'),
  po: (): typeof po => require('./po.json'),
  portal: (): typeof portal => require('./portal.json'),
  pos: (): typeof pos => require('./pos.json'),
  prj: (): typeof prj => require('./prj.json'),
  promo_report: (): typeof promo_report => require('./promo_report.json'),
  promotions: (): typeof promotions => require('./promotions.json'),
  rbac: (): typeof rbac => require('./rbac.json'),
  receivables: (): typeof receivables => require('./receivables.json'),
  retl: (): typeof retl => require('./retl.json'),
  returns: (): typeof returns => require('./returns.json'),
  sales_channels: (): typeof sales_channels => require('./sales_channels.json'),
  salesA: (): typeof salesA => require('./salesA.json'),
  so: (): typeof so => require('./so.json'),
  stock_detail: (): typeof stock_detail => require('./stock_detail.json'),
  svcA: (): typeof svcA => require('./svcA.json'),
  tax: (): typeof tax => require('./tax.json'),
  mobile: () => mobile,
});
