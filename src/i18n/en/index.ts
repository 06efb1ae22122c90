// Written by `npm run texts -- add`.
import accounts from './accounts.json';
import app from './app.json';
import bd from './bd.json';
import brands from './brands.json';
import catalog from './catalog.json';
import common from './common.json';
import crm from './crm.json';
import delivery from './delivery.json';
import inventory from './inventory.json';
import mobile_account from './mobile/account.json';
import mobile_admin_extra from './mobile/admin_extra.json';
import mobile_avto from './mobile/avto.json';
import mobile_common from './mobile/common.json';
import mobile_connect from './mobile/connect.json';
import mobile_courier from './mobile/courier.json';
import mobile_crm from './mobile/crm.json';
import mobile_crm2 from './mobile/crm2.json';
import mobile_dashboard from './mobile/dashboard.json';
import mobile_delivery from './mobile/delivery.json';
import mobile_feature_off from './mobile/feature_off.json';
import mobile_field from './mobile/field.json';
import mobile_home from './mobile/home.json';
import mobile_inv2 from './mobile/inv2.json';
import mobile_login from './mobile/login.json';
import mobile_logs from './mobile/logs.json';
import mobile_mgmt from './mobile/mgmt.json';
import mobile_oc from './mobile/oc.json';
import mobile_po_status from './mobile/po_status.json';
import mobile_portal from './mobile/portal.json';
import mobile_pos2 from './mobile/pos2.json';
import mobile_push from './mobile/push.json';
import mobile_sales2 from './mobile/sales2.json';
import mobile_scan from './mobile/scan.json';
import mobile_ui from './mobile/ui.json';
import modules from './modules.json';
import nav from './nav.json';
import portal from './portal.json';
import pos from './pos.json';
import rbac from './rbac.json';
import stock_detail from './stock_detail.json';

export default {
  accounts,
  app,
  bd,
  brands,
  catalog,
  common,
  crm,
  delivery,
  inventory,
  modules,
  nav,
  portal,
  pos,
  rbac,
  stock_detail,
  mobile: {
    account: mobile_account,
    admin_extra: mobile_admin_extra,
    avto: mobile_avto,
    common: mobile_common,
    connect: mobile_connect,
    courier: mobile_courier,
    crm: mobile_crm,
    crm2: mobile_crm2,
    dashboard: mobile_dashboard,
    delivery: mobile_delivery,
    feature_off: mobile_feature_off,
    field: mobile_field,
    home: mobile_home,
    inv2: mobile_inv2,
    login: mobile_login,
    logs: mobile_logs,
    mgmt: mobile_mgmt,
    oc: mobile_oc,
    po_status: mobile_po_status,
    portal: mobile_portal,
    pos2: mobile_pos2,
    push: mobile_push,
    sales2: mobile_sales2,
    scan: mobile_scan,
    ui: mobile_ui,
  },
};
