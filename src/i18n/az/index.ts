import accounts from './accounts.json';
import apc from './apc.json';
import app from './app.json';
import archive from './archive.json';
import avto from './avto.json';
import bd from './bd.json';
import brands from './brands.json';
import catalog from './catalog.json';
import catalog_ext from './catalog_ext.json';
import common from './common.json';
import cons from './cons.json';
import crm from './crm.json';
import custmap from './custmap.json';
import customers from './customers.json';
import custpage from './custpage.json';
import custreorder from './custreorder.json';
import custreq from './custreq.json';
import delivery from './delivery.json';
import dist from './dist.json';
import expiry from './expiry.json';
import export_ from './export.json';
import fa from './fa.json';
import import_ from './import.json';
import inventory from './inventory.json';
import landed from './landed.json';
import lifeA from './lifeA.json';
import mgmt from './mgmt.json';
import mgrdash from './mgrdash.json';
import mobile_acc3 from './mobile/acc3.json';
import mobile_account from './mobile/account.json';
import mobile_activity from './mobile/activity.json';
import mobile_admin_extra from './mobile/admin_extra.json';
import mobile_admin_lists from './mobile/admin_lists.json';
import mobile_arch3 from './mobile/arch3.json';
import mobile_avto from './mobile/avto.json';
import mobile_avto2 from './mobile/avto2.json';
import mobile_catalog_scan from './mobile/catalog_scan.json';
import mobile_categories_form from './mobile/categories_form.json';
import mobile_common from './mobile/common.json';
import mobile_connect from './mobile/connect.json';
import mobile_count from './mobile/count.json';
import mobile_courier from './mobile/courier.json';
import mobile_crm from './mobile/crm.json';
import mobile_crm2 from './mobile/crm2.json';
import mobile_currencies_form from './mobile/currencies_form.json';
import mobile_cust2 from './mobile/cust2.json';
import mobile_cust3 from './mobile/cust3.json';
import mobile_customers from './mobile/customers.json';
import mobile_customers_form from './mobile/customers_form.json';
import mobile_dashboard from './mobile/dashboard.json';
import mobile_deliv2 from './mobile/deliv2.json';
import mobile_deliver from './mobile/deliver.json';
import mobile_delivery from './mobile/delivery.json';
import mobile_dist from './mobile/dist.json';
import mobile_dist2 from './mobile/dist2.json';
import mobile_dist4 from './mobile/dist4.json';
import mobile_employees_form from './mobile/employees_form.json';
import mobile_expense from './mobile/expense.json';
import mobile_expense_cat from './mobile/expense_cat.json';
import mobile_exppay2 from './mobile/exppay2.json';
import mobile_fa from './mobile/fa.json';
import mobile_fa3 from './mobile/fa3.json';
import mobile_feature_off from './mobile/feature_off.json';
import mobile_field from './mobile/field.json';
import mobile_fin2 from './mobile/fin2.json';
import mobile_home from './mobile/home.json';
import mobile_hr2 from './mobile/hr2.json';
import mobile_hr4 from './mobile/hr4.json';
import mobile_hubu from './mobile/hubu.json';
import mobile_inv2 from './mobile/inv2.json';
import mobile_inventory from './mobile/inventory.json';
import mobile_kredit4 from './mobile/kredit4.json';
import mobile_locations_form from './mobile/locations_form.json';
import mobile_login from './mobile/login.json';
import mobile_logs from './mobile/logs.json';
import mobile_map from './mobile/map.json';
import mobile_mfg2 from './mobile/mfg2.json';
import mobile_mfg4 from './mobile/mfg4.json';
import mobile_mgmt from './mobile/mgmt.json';
import mobile_mgr from './mobile/mgr.json';
import mobile_misc4 from './mobile/misc4.json';
import mobile_modules from './mobile/modules.json';
import mobile_oc from './mobile/oc.json';
import mobile_pay from './mobile/pay.json';
import mobile_po_status from './mobile/po_status.json';
import mobile_portal from './mobile/portal.json';
import mobile_pos from './mobile/pos.json';
import mobile_pos2 from './mobile/pos2.json';
import mobile_prices from './mobile/prices.json';
import mobile_prj from './mobile/prj.json';
import mobile_prj2 from './mobile/prj2.json';
import mobile_product_search from './mobile/product_search.json';
import mobile_products from './mobile/products.json';
import mobile_pur2 from './mobile/pur2.json';
import mobile_purchasing from './mobile/purchasing.json';
import mobile_push from './mobile/push.json';
import mobile_reorder from './mobile/reorder.json';
import mobile_rep3 from './mobile/rep3.json';
import mobile_rest2 from './mobile/rest2.json';
import mobile_roles_form from './mobile/roles_form.json';
import mobile_route from './mobile/route.json';
import mobile_sales from './mobile/sales.json';
import mobile_sales2 from './mobile/sales2.json';
import mobile_scan from './mobile/scan.json';
import mobile_settings_form from './mobile/settings_form.json';
import mobile_shift from './mobile/shift.json';
import mobile_stock_counts from './mobile/stock_counts.json';
import mobile_subs4 from './mobile/subs4.json';
import mobile_svc2 from './mobile/svc2.json';
import mobile_tax from './mobile/tax.json';
import mobile_tax4 from './mobile/tax4.json';
import mobile_ui from './mobile/ui.json';
import mobile_units_form from './mobile/units_form.json';
import mobile_users_form from './mobile/users_form.json';
import mobile_vendors_form from './mobile/vendors_form.json';
import mobile_xfer from './mobile/xfer.json';
import modules from './modules.json';
import monthend from './monthend.json';
import nav from './nav.json';
import partsA from './partsA.json';
import payconfirm from './payconfirm.json';
import po from './po.json';
import portal from './portal.json';
import pos from './pos.json';
import prj from './prj.json';
import promo_report from './promo_report.json';
import promotions from './promotions.json';
import rbac from './rbac.json';
import receivables from './receivables.json';
import retl from './retl.json';
import returns from './returns.json';
import sales_channels from './sales_channels.json';
import salesA from './salesA.json';
import so from './so.json';
import stock_detail from './stock_detail.json';
import svcA from './svcA.json';
import tax from './tax.json';

export default {
  accounts,
  apc,
  app,
  archive,
  avto,
  bd,
  brands,
  catalog,
  catalog_ext,
  common,
  cons,
  crm,
  custmap,
  customers,
  custpage,
  custreorder,
  custreq,
  delivery,
  dist,
  expiry,
  export: export_,
  fa,
  import: import_,
  inventory,
  landed,
  lifeA,
  mgmt,
  mgrdash,
  modules,
  monthend,
  nav,
  partsA,
  payconfirm,
  po,
  portal,
  pos,
  prj,
  promo_report,
  promotions,
  rbac,
  receivables,
  retl,
  returns,
  sales_channels,
  salesA,
  so,
  stock_detail,
  svcA,
  tax,
  mobile: {
    acc3: mobile_acc3,
    account: mobile_account,
    activity: mobile_activity,
    admin_extra: mobile_admin_extra,
    admin_lists: mobile_admin_lists,
    arch3: mobile_arch3,
    avto: mobile_avto,
    avto2: mobile_avto2,
    catalog_scan: mobile_catalog_scan,
    categories_form: mobile_categories_form,
    common: mobile_common,
    connect: mobile_connect,
    count: mobile_count,
    courier: mobile_courier,
    crm: mobile_crm,
    crm2: mobile_crm2,
    currencies_form: mobile_currencies_form,
    cust2: mobile_cust2,
    cust3: mobile_cust3,
    customers: mobile_customers,
    customers_form: mobile_customers_form,
    dashboard: mobile_dashboard,
    deliv2: mobile_deliv2,
    deliver: mobile_deliver,
    delivery: mobile_delivery,
    dist: mobile_dist,
    dist2: mobile_dist2,
    dist4: mobile_dist4,
    employees_form: mobile_employees_form,
    expense: mobile_expense,
    expense_cat: mobile_expense_cat,
    exppay2: mobile_exppay2,
    fa: mobile_fa,
    fa3: mobile_fa3,
    feature_off: mobile_feature_off,
    field: mobile_field,
    fin2: mobile_fin2,
    home: mobile_home,
    hr2: mobile_hr2,
    hr4: mobile_hr4,
    hubu: mobile_hubu,
    inv2: mobile_inv2,
    inventory: mobile_inventory,
    kredit4: mobile_kredit4,
    locations_form: mobile_locations_form,
    login: mobile_login,
    logs: mobile_logs,
    map: mobile_map,
    mfg2: mobile_mfg2,
    mfg4: mobile_mfg4,
    mgmt: mobile_mgmt,
    mgr: mobile_mgr,
    misc4: mobile_misc4,
    modules: mobile_modules,
    oc: mobile_oc,
    pay: mobile_pay,
    po_status: mobile_po_status,
    portal: mobile_portal,
    pos: mobile_pos,
    pos2: mobile_pos2,
    prices: mobile_prices,
    prj: mobile_prj,
    prj2: mobile_prj2,
    product_search: mobile_product_search,
    products: mobile_products,
    pur2: mobile_pur2,
    purchasing: mobile_purchasing,
    push: mobile_push,
    reorder: mobile_reorder,
    rep3: mobile_rep3,
    rest2: mobile_rest2,
    roles_form: mobile_roles_form,
    route: mobile_route,
    sales: mobile_sales,
    sales2: mobile_sales2,
    scan: mobile_scan,
    settings_form: mobile_settings_form,
    shift: mobile_shift,
    stock_counts: mobile_stock_counts,
    subs4: mobile_subs4,
    svc2: mobile_svc2,
    tax: mobile_tax,
    tax4: mobile_tax4,
    ui: mobile_ui,
    units_form: mobile_units_form,
    users_form: mobile_users_form,
    vendors_form: mobile_vendors_form,
    xfer: mobile_xfer,
  },
};
