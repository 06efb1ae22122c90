import type { Company } from '../demo/company';
import { day } from '../demo/kit';

type Tables = Company['tables'];

/** Who looks at the routes below a path; everywhere else it is the owner. */
export const PEOPLE_OF: [prefix: string, person: string][] = [
  ['/connect', 'none'],
  ['/login', 'none'],
  ['/field/payment-approvals', 'owner'],
  ['/field', 'agent'],
  ['/courier', 'courier'],
  ['/avto/mechanic', 'mechanic'],
  ['/portal/users', 'customer-admin'],
  ['/portal', 'customer-editor'],
];

type AssetAddress = [status: string, addressOf: (id: string) => string];
const assetAddresses = (routes: Record<string, AssetAddress>) =>
  Object.fromEntries(
    Object.entries(routes).map(([route, [status, addressOf]]) => [
      `/manage/finance/fixed-assets/${route}`,
      ({ fixedAssets }: Tables) =>
        `/manage/finance/fixed-assets/${addressOf(
          (fixedAssets.find((card) => card.status === status && card.quantity > 1) ??
            fixedAssets.find((card) => card.status === status))!.id,
        )}`,
    ]),
  );

const runIn = (runs: Tables[string], status: string) => runs.find((run) => run.status === status)?.id;

/**
 * Addresses for routes with a name in brackets. `/manage/price-lists/[id]` needs none: it opens the first record of
 * the demo company's table `priceLists`.
 */
export const ADDRESSES: Record<string, (tables: Tables) => string> = {
  ...Object.fromEntries(
    ['[id]', 'menu', 'pay'].map((page) => [
      `/restaurant/pos/${page}`,
      ({ restOrders: [first] }: Tables) =>
        page === '[id]' ? `/restaurant/pos/${first.id}` : `/restaurant/pos/${page}?order=${first.id}`,
    ]),
  ),
  '/restaurant/pos/new': ({ restaurants }) => `/restaurant/pos/new?mode=delivery&rid=${restaurants[0].id}`,
  '/restaurant/floor/[id]': ({ restaurants }) => `/restaurant/floor/${restaurants[0].id}`,
  '/restaurant/menu-item/[id]': ({ menuItems }) => `/restaurant/menu-item/${menuItems[0].id}`,
  '/restaurant/modifiers/[id]': ({ modifierGroups }) => `/restaurant/modifiers/${modifierGroups[0].id}`,
  '/restaurant/recipes/[id]': ({ restRecipes }) => `/restaurant/recipes/${restRecipes[2].id}`,
  '/restaurant/counts/[id]': ({ restCounts }) => `/restaurant/counts/${restCounts[1].id}`,
  ...Object.fromEntries(
    [
      ['order/[id]', (id: string) => `order/${id}`],
      ['job', (id: string) => `job?wo=${id}`],
      ['part', (id: string) => `part?wo=${id}`],
      ['sign', (id: string) => `sign?wo=${id}&name=Röya`],
    ].map(([page, addressOf]) => [
      `/avto/service/${page}`,
      ({ workOrders }: Tables) =>
        `/avto/service/${(addressOf as (id: string) => string)(workOrders.find((order) => order.wo_no === 'NR-2404')!.id)}`,
    ]),
  ),
  ...Object.fromEntries(
    ['[id]', 'edit', 'link', 'history'].map((page) => [
      `/avto/parts/${page}`,
      ({ avtoParts }: Tables) =>
        page === '[id]' ? `/avto/parts/${avtoParts[4].id}` : `/avto/parts/${page}?id=${avtoParts[4].id}`,
    ]),
  ),
  '/avto/service/move': ({ workOrders }) => {
    const { id, planned_start, bay_id } = workOrders.find((order) => order.wo_no === 'NR-2404')!;
    return `/avto/service/move?type=order&id=${id}&bay=${bay_id}&start=${planned_start}&label=NR-2404`;
  },
  '/portal/cars/[id]': ({ avtoCars, customers }) =>
    `/portal/cars/${avtoCars.find(({ owner }) => owner?.id === customers[0].id)?.id}`,
  '/portal/cars/book': ({ bookingSettings }) => `/portal/cars/book?path=${bookingSettings[0].path}&plate=10-AB-417`,
  '/avto/mechanic/order/[id]': ({ workOrders }) =>
    `/avto/mechanic/order/${workOrders.find((order) => order.wo_no === 'NR-2404')?.id}`,
  '/avto/car/[id]': ({ avtoCars }) => `/avto/car/${avtoCars.find((car) => car.stage === 'customs')?.id}`,
  '/avto/car/edit': ({ avtoCars }) => `/avto/car/edit?id=${avtoCars.find((car) => car.stage === 'prep')?.id}`,
  '/avto/car/cost': ({ avtoShipments }) => `/avto/car/cost?shipment=${avtoShipments[0].id}&n=3`,
  '/avto/sales/lead/[id]': ({ avtoLeads }) => `/avto/sales/lead/${avtoLeads[4].id}`,
  '/avto/sales/drive/[id]': ({ avtoDrives }) =>
    `/avto/sales/drive/${avtoDrives.find((drive) => drive.status === 'started')?.id}`,
  '/avto/sales/deal/[id]': ({ avtoDeals }) =>
    `/avto/sales/deal/${avtoDeals.find((deal) => deal.status === 'deposit')?.id}`,
  '/avto/sales/deal/print': ({ avtoDeals }) =>
    `/avto/sales/deal/print?id=${avtoDeals.find((deal) => deal.status === 'deposit')?.id}&doc=contract`,
  '/avto/car/scrap': ({ avtoScraps }) => `/avto/car/scrap?id=${avtoScraps[0].vehicle_id}`,
  '/avto/dashboard-detail': () => '/avto/dashboard-detail?metric=cars&period=year',
  '/avto/shipment/[id]': ({ avtoShipments }) => `/avto/shipment/${avtoShipments[0].id}`,
  '/avto/car/stage': ({ avtoCars }) => `/avto/car/stage?id=${avtoCars.find((car) => car.stage === 'prep')?.id}`,
  ...Object.fromEntries(
    ['', '/edit', '/board', '/billing', '/milestone', '/golive'].map((page) => [
      `/projects/project/[id]${page}`,
      ({ projects }: Tables) => `/projects/project/${projects[0].id}${page}`,
    ]),
  ),
  ...Object.fromEntries(
    ['files', 'timeline'].map((page) => [
      `/projects/project/[id]/${page}`,
      ({ projects }: Tables) => `/projects/project/${projects[0].id}/${page}`,
    ]),
  ),
  '/projects/project/[id]/list': ({ projects }) => `/projects/project/${projects[0].id}/list?key=changes`,
  '/projects/project/[id]/sub': ({ projects: [{ id, migration }] }) =>
    `/projects/project/${id}/sub?key=migration&item=${migration[0].id}`,
  '/projects/project/[id]/task': ({ projects: [{ id, tasks }] }) => `/projects/project/${id}/task?task=${tasks[0].id}`,
  '/projects/item/[id]': ({ projects: [{ id, issues }] }) => `/projects/item/${issues[0].id}?pid=${id}&kind=issues`,
  '/projects/task/[id]': ({ projects: [{ id, tasks }] }) => `/projects/task/${tasks[1].id}?pid=${id}`,
  '/projects/acceptance/[id]': ({ acceptances }) => `/projects/acceptance/${acceptances[0].id}`,
  '/projects/correction': ({ projectTimes }) =>
    `/projects/correction?day=${projectTimes.find(({ status }) => status === 'approved')!.week_start}`,
  '/projects/approval': ({ projectTimes }) => {
    const { project_id, user_id, week_start } = projectTimes.find(({ status }) => status === 'submitted')!;
    return `/projects/approval?project=${project_id}&user=${user_id}&week=${week_start}`;
  },
  '/subs/contracts/[id]': ({ subsContracts }) => `/subs/contracts/${subsContracts[0].id}`,
  '/subs/contracts/[id]/edit': ({ subsContracts }) => `/subs/contracts/${subsContracts[0].id}/edit`,
  '/subs/contracts/[id]/lines': ({ subsContracts }) => `/subs/contracts/${subsContracts[0].id}/lines`,
  '/subs/contracts/[id]/status': ({ subsContracts }) => `/subs/contracts/${subsContracts[0].id}/status?action=cancel`,
  '/service/work-orders/[id]': ({ serviceOrders }) => `/service/work-orders/${serviceOrders[0].id}`,
  '/service/work-orders/line': ({ serviceOrders }) =>
    `/service/work-orders/line?id=${serviceOrders[0].id}&type=purchase`,
  '/service/work-orders/schedule': ({ serviceOrders }) => `/service/work-orders/schedule?id=${serviceOrders[0].id}`,
  '/service/requests/[id]': ({ serviceRequests }) => `/service/requests/${serviceRequests[0].id}`,
  '/service/quotations/[id]': ({ serviceQuotes }) => `/service/quotations/${serviceQuotes[0].id}`,
  '/service/templates/[id]': ({ serviceTemplates }) => `/service/templates/${serviceTemplates[0].id}`,
  '/manufacturing/production/[id]': ({ productionOrders }) => `/manufacturing/production/${productionOrders[0].id}`,
  '/manufacturing/shopfloor/[woId]': ({ productionSteps }) =>
    `/manufacturing/shopfloor/${productionSteps.find(({ status }) => status === 'in_progress')?.id}`,
  '/manufacturing/labels/[receiptId]': ({ productionOrders }) =>
    `/manufacturing/labels/${productionOrders.flatMap((one) => one.receipts)[0].id}`,
  '/manufacturing/subcontracting/[id]': ({ subcontracts }) => `/manufacturing/subcontracting/${subcontracts[2].id}`,
  '/manufacturing/routings/[id]': ({ routings }) =>
    `/manufacturing/routings/${routings.find((one) => !one.bom_id)?.id}`,
  '/manufacturing/eco/[id]': ({ ecos }) => `/manufacturing/eco/${ecos[0].id}`,
  '/manufacturing/quality/checks/[id]': ({ qualityChecks }) => `/manufacturing/quality/checks/${qualityChecks[0].id}`,
  '/manufacturing/quality/ncr/[id]': ({ ncrs }) => `/manufacturing/quality/ncr/${ncrs[0].id}`,
  '/manufacturing/quality/points/[id]': ({ qualityPoints }) => `/manufacturing/quality/points/${qualityPoints[0].id}`,
  '/crm/settings/item': () => '/crm/settings/item?list=statuses',
  '/courier/order/[id]': ({ deliveries, couriers }) =>
    `/courier/order/${deliveries.find((one) => one.courier_id === couriers[0].id && one.status === 'on_the_way')?.id}`,
  '/manage/purchasing/orders/[id]': ({ purchaseOrders }) =>
    `/manage/purchasing/orders/${purchaseOrders.find((one) => one.status === 'received')?.id}`,
  '/manage/purchasing/orders/[id]/edit': ({ purchaseOrders }) =>
    `/manage/purchasing/orders/${purchaseOrders.find((one) => one.status === 'draft')?.id}/edit`,
  '/manage/purchasing/orders/[id]/pay': ({ purchaseOrders }) =>
    `/manage/purchasing/orders/${purchaseOrders.find((one) => one.status === 'received')?.id}/pay`,
  '/manage/purchasing/orders/[id]/receive': ({ purchaseOrders }) =>
    `/manage/purchasing/orders/${purchaseOrders.find((one) => one.status === 'confirmed')?.id}/receive`,
  '/manage/purchasing/orders/[id]/extra-costs': ({ purchaseOrders }) =>
    `/manage/purchasing/orders/${purchaseOrders.find((one) => one.status === 'received')?.id}/extra-costs`,
  '/manage/purchasing/supplier-payments/[id]': ({ supplierPayments }) =>
    `/manage/purchasing/supplier-payments/${supplierPayments[0].id}`,
  '/manage/purchasing/supplier-payments/edit/[id]': ({ supplierPayments }) =>
    `/manage/purchasing/supplier-payments/edit/${supplierPayments[0].id}`,
  '/manage/purchasing/supplier-payments/cancel/[id]': ({ supplierPayments }) =>
    `/manage/purchasing/supplier-payments/cancel/${supplierPayments[0].id}`,
  '/manage/finance/receipt/[id]': ({ payments }) =>
    `/manage/finance/receipt/${payments.find((one) => one.replaced_by_id)?.id}`,
  '/manage/finance/receipt/edit/[id]': ({ payments }) =>
    `/manage/finance/receipt/edit/${payments.find((one) => one.reference_no && !one.business_payment_id)?.id}`,
  '/manage/finance/receipt/cancel/[id]': ({ payments }) =>
    `/manage/finance/receipt/cancel/${payments.find((one) => one.reference_no && !one.business_payment_id)?.id}`,
  '/manage/finance/business-payment/[id]': ({ businessPayments }) =>
    `/manage/finance/business-payment/${businessPayments[0].business_customer_id}`,
  '/manage/finance/business-payment/view/[id]': ({ businessPayments }) =>
    `/manage/finance/business-payment/view/${businessPayments.find((one) => one.edit_count > 0)?.id}`,
  '/manage/finance/business-payment/cancel/[id]': ({ businessPayments }) =>
    `/manage/finance/business-payment/cancel/${businessPayments.find((one) => one.status !== 'cancelled')?.id}`,
  '/manage/purchasing/returns/[id]': ({ purchaseReturns }) => `/manage/purchasing/returns/${purchaseReturns[0].id}`,
  '/manage/purchasing/orders/[id]/events': ({ purchaseOrders }) =>
    `/manage/purchasing/orders/${purchaseOrders.find((one) => one.status === 'received')?.id}/events`,
  '/manage/purchasing/vendors/[id]': ({ suppliers }) => `/manage/purchasing/vendors/${suppliers[1].id}`,
  '/manage/purchasing/vendors/[id]/edit': ({ suppliers }) => `/manage/purchasing/vendors/${suppliers[1].id}/edit`,
  '/manage/purchasing/payables/[id]': ({ payables }) => `/manage/purchasing/payables/${payables[0].id}`,
  '/manage/finance/cash-locations/[id]': ({ moneyNodes }) => `/manage/finance/cash-locations/${moneyNodes[0].id}`,
  '/manage/finance/cash-desk-account/[id]': ({ moneyNodes }) => `/manage/finance/cash-desk-account/${moneyNodes[0].id}`,
  '/manage/finance/bank-accounts/[id]': ({ moneyNodes }) =>
    `/manage/finance/bank-accounts/${moneyNodes.find((node) => node.kind === 'bank')?.id}`,
  '/manage/finance/currency-rates/[id]': ({ currencyRates }) =>
    `/manage/finance/currency-rates/${currencyRates.find((one) => !one.used_at)?.id}`,
  '/manage/finance/fx/revaluation/[id]': ({ fxRuns }) => `/manage/finance/fx/revaluation/${fxRuns[0].id}`,
  '/manage/finance/expenses/[id]': ({ expenses }) =>
    `/manage/finance/expenses/${expenses.find((one) => one.campaign_id)?.id}`,
  '/manage/finance/expenses/cancel/[id]': ({ expenses }) =>
    `/manage/finance/expenses/cancel/${expenses.find((one) => one.status === 'posted')?.id}`,
  '/manage/finance/funds-snapshot/[id]': ({ moneyNodes }) => `/manage/finance/funds-snapshot/${moneyNodes[0].id}`,
  '/manage/finance/cash-order': ({ moneyNodes }) => `/manage/finance/cash-order?node=${moneyNodes[0].id}`,
  '/manage/finance/counterparties/[type]/[id]': ({ customers }) =>
    `/manage/finance/counterparties/customer/${customers[0].id}`,
  '/manage/finance/counterparties/requisites': ({ customers }) =>
    `/manage/finance/counterparties/requisites?type=customer&id=${customers[0].id}`,
  '/manage/finance/counterparties/bank-account': ({ customers }) =>
    `/manage/finance/counterparties/bank-account?type=customer&id=${customers[0].id}`,
  '/manage/finance/contracts/[id]': ({ contracts }) => `/manage/finance/contracts/${contracts[0].id}`,
  '/manage/finance/accounting/accounts/[id]': ({ accounts }) =>
    `/manage/finance/accounting/accounts/${accounts.find((one) => one.code === '1030')?.id}`,
  '/manage/finance/accounting/dimensions/[id]': ({ dimensionTypes }) =>
    `/manage/finance/accounting/dimensions/${dimensionTypes.at(-1)?.id}`,
  '/manage/finance/accounting/journal/[id]': ({ moneyMoves }) =>
    `/manage/finance/accounting/journal/${moneyMoves[0].id}`,
  '/manage/finance/closing/step': () => '/manage/finance/closing/step?no=1',
  '/manage/finance/closing/locks/[period]': () => `/manage/finance/closing/locks/${day(-95).slice(0, 7)}`,
  '/manage/finance/accounting/account/[id]': ({ accounts }) =>
    `/manage/finance/accounting/account/${accounts.find((one) => one.code === '1010')?.id}`,
  '/manage/finance/tax/[tax]/[period]': () => `/manage/finance/tax/vat/${day(-95).slice(0, 7)}`,
  '/manage/finance/tax/purchase/[id]': ({ purchaseOrders }) =>
    `/manage/finance/tax/purchase/${purchaseOrders.find((one) => one.eqaime_no)?.id}`,
  '/manage/finance/tax/nka/[id]': ({ nkaRegisters }) => `/manage/finance/tax/nka/${nkaRegisters[0].id}`,
  '/manage/finance/tax/fixed-assets/[id]': ({ taxAssets }) => `/manage/finance/tax/fixed-assets/${taxAssets[0].id}`,
  '/manage/finance/tax/land-plots/[id]': ({ landPlots }) => `/manage/finance/tax/land-plots/${landPlots[0].id}`,
  '/manage/finance/tax/rule/[id]': ({ taxRules }) => `/manage/finance/tax/rule/${taxRules[0].id}`,
  '/manage/finance/tax/rate/[id]': ({ taxRates }) => `/manage/finance/tax/rate/${taxRates[0].id}`,
  '/manage/finance/tax-codes/[codeId]': ({ taxCodes }) => `/manage/finance/tax-codes/${taxCodes[0].id}`,
  '/manager/[kind]': () => '/manager/debt',
  '/order-control/[id]': ({ customers }) => `/order-control/${customers[2].id}`,
  '/order-control/[id]/assign': ({ customers }) => `/order-control/${customers[2].id}/assign`,
  '/order-control/[id]/snooze': ({ customers }) => `/order-control/${customers[2].id}/snooze`,
  '/order-control/[id]/more': ({ customers }) => `/order-control/${customers[2].id}/more`,
  '/order-control/[id]/interval': ({ customers }) => `/order-control/${customers[2].id}/interval`,
  '/manager/approval/[type]/[id]': ({ settlements }) =>
    `/manager/approval/settlement/${settlements.find((one) => one.status === 'pending_approval')?.id}`,
  '/manage/distribution/store/[id]': ({ stores }) => `/manage/distribution/store/${stores[0].id}`,
  '/manage/distribution/opening-corrections/[id]': ({ openingCorrections }) =>
    `/manage/distribution/opening-corrections/${openingCorrections.find((doc) => doc.status === 'draft')?.id}`,
  '/manage/distribution/exp-pay/[userId]': ({ expPayDocs: [doc] }) =>
    `/manage/distribution/exp-pay/${doc.user_id}?month=${doc.month}`,
  '/manage/distribution/exp-pay/line': ({ expPayDocs: [doc], expPayPlans: [plan] }) =>
    `/manage/distribution/exp-pay/line?plan=${plan.id}&user=${doc.user_id}&type=${doc.doc_type}&doc=${doc.id}&month=${doc.month}`,
  '/manage/delivery/order/[id]': ({ deliveries }) =>
    `/manage/delivery/order/${deliveries.find((one) => one.status === 'on_the_way')?.id}`,
  '/manage/delivery/order/edit/[id]': ({ deliveries }) =>
    `/manage/delivery/order/edit/${deliveries.find((one) => one.status === 'new')?.id}`,
  '/manage/delivery/courier/[id]': ({ couriers }) => `/manage/delivery/courier/${couriers[0].id}`,
  '/manage/delivery/cash/[id]': ({ couriers }) => `/manage/delivery/cash/${couriers[0].id}`,
  '/field/activity': () => '/field/activity?period=month',
  '/field/activity-split': () => `/field/activity-split?m=cash&from=${day(-30)}&to=${day()}`,
  '/field/[id]': ({ customers }) => `/field/${customers[0].id}`,
  '/field/payment': ({ payments }) =>
    `/field/payment?kind=request&id=${payments.find((row) => row.kind === 'request')?.id}`,
  '/field/handed/deliver': ({ salesOrders }) =>
    `/field/handed/deliver?id=${salesOrders.find((order) => order.status === 'expeditor_received')?.id}`,
  '/field/order': ({ customers }) => `/field/order?customer=${customers[30].id}&name=${customers[30].name}`,
  '/field/orders/[id]': ({ salesOrders }) =>
    `/field/orders/${salesOrders.find((order) => order.source === 'expeditor' && order.status === 'confirmed')?.id}`,
  '/field/stock-transfers/[id]': ({ fieldStockTransfers }) =>
    `/field/stock-transfers/${fieldStockTransfers.find(({ status }) => status === 'pending')?.id}`,
  '/field/van-sale': ({ customers }) => `/field/van-sale?customer=${customers[30].id}&name=${customers[30].name}`,
  '/field/qaytarma': ({ customers }) => `/field/qaytarma?customer=${customers[0].id}`,
  '/field/pin': ({ customers }) => `/field/pin?customer=${customers[0].id}`,
  '/field/request': ({ customerRequests }) =>
    `/field/request?kind=customer&id=${customerRequests.find((one) => one.status === 'rejected' && !one.resubmitted_by_id)?.id}`,
  '/field/prices': ({ customers }) => `/field/prices?customer=${customers[30].id}`,
  '/manage/customers/prices/[id]': ({ customers }) => `/manage/customers/prices/${customers[30].id}`,
  '/manage/customers/assignments/[id]': ({ employees }) =>
    `/manage/customers/assignments/${employees.find((one) => one.role_title === 'Satış agenti')?.user_id}`,
  '/manage/customers/edit/[id]': ({ customers }) => `/manage/customers/edit/${customers[4].id}`,
  '/manage/customers/portal-invite': ({ customers }) => `/manage/customers/portal-invite?customer=${customers[4].id}`,
  '/manage/sales/orders/[id]': ({ salesOrders }) =>
    `/manage/sales/orders/${salesOrders.find((order) => order.gift_approval === 'pending')?.id}`,
  '/portal/orders/[id]': ({ salesOrders }) =>
    `/portal/orders/${salesOrders.find((order) => order.status === 'expeditor_received')?.id}`,
  '/portal/orders/new': ({ salesOrders }) =>
    `/portal/orders/new?edit=${salesOrders.find((order) => order.status === 'submitted')?.id}`,
  '/archive/[id]': ({ archiveDocuments }) => `/archive/${archiveDocuments[0].id}`,
  '/archive/supplier/[id]': ({ suppliers }) => `/archive/supplier/${suppliers[0].id}`,
  '/archive/deposit/[id]': ({ customers }) => `/archive/deposit/${customers[0].id}`,
  '/pos/done': ({ sales: [{ id, doc_no, grand_total }] }) =>
    `/pos/done?id=${id}&doc=${doc_no}&total=${grand_total}&change=0&sent=1`,
  '/pos/return/[id]': ({ sales }) => `/pos/return/${sales[0].id}`,
  '/manage/customers/opening-debt/[id]': ({ customers }) => `/manage/customers/opening-debt/${customers[1].id}`,
  '/manage/inventory/catalog/[id]': ({ products }) => `/manage/inventory/catalog/${products[60].id}`,
  '/manage/inventory/catalog/cost/[id]': ({ products }) => `/manage/inventory/catalog/cost/${products[60].id}`,
  '/manage/inventory/catalog/movements/[id]': ({ products }) => `/manage/inventory/catalog/movements/${products[0].id}`,
  '/manage/inventory/catalog/archive/[id]': ({ products }) => `/manage/inventory/catalog/archive/${products[0].id}`,
  '/manage/inventory/product/[id]': ({ products }) => `/manage/inventory/product/${products[60].id}`,
  '/manage/inventory/adjust': ({ products, locations }) =>
    `/manage/inventory/adjust?product_id=${products[60].id}&location_id=${locations[0].id}`,
  '/manage/inventory/costing/changes/[id]': ({ costDocs }) =>
    `/manage/inventory/costing/changes/${costDocs.find((doc) => doc.new_method === 'standard')?.id}`,
  '/manage/inventory/costing/standard/[id]': ({ costDocs }) =>
    `/manage/inventory/costing/standard/${costDocs.find((doc) => doc.kind === 'standard')?.id}`,
  '/manage/inventory/transfers/[id]': ({ stockTransfers }) => `/manage/inventory/transfers/${stockTransfers[0].id}`,
  '/manage/inventory/transfers/edit': ({ stockTransfers }) =>
    `/manage/inventory/transfers/edit?id=${stockTransfers[1].id}`,
  '/manage/inventory/write-offs/[id]': ({ writeOffs }) => `/manage/inventory/write-offs/${writeOffs[0].id}`,
  '/manage/inventory/count/[id]': ({ stockCounts }) =>
    `/manage/inventory/count/${stockCounts.find(({ status }) => status === 'draft')?.id}`,
  '/manage/inventory/labels/[id]': () => '/manage/inventory/labels/tpl-shelf',
  '/manage/inventory/scales/groups/[id]': ({ scaleGroups }) => `/manage/inventory/scales/groups/${scaleGroups[0].id}`,
  '/manage/inventory/scales/plu-edit': ({ products }) =>
    `/manage/inventory/scales/plu-edit?id=${products.find((product) => product.active_for_scale)?.id}`,
  '/manage/sales/[id]': ({ sales, saleReturns }) =>
    `/manage/sales/${saleReturns.find(({ sale_id }) => sales.some(({ id }) => id === sale_id))?.sale_id}`,
  '/manage/sales/channels/[id]': ({ salesChannels }) => `/manage/sales/channels/${salesChannels[0].id}`,
  '/manage/sales/credit-notes/[id]': ({ creditNotes: [{ id, doc_no }] }) =>
    `/manage/sales/credit-notes/${id}?doc=${doc_no}`,
  '/manage/admin/units/[id]': ({ uoms }) => `/manage/admin/units/${uoms[0].id}`,
  '/manage/admin/regions/[name]': ({ regions }) => `/manage/admin/regions/${encodeURIComponent(regions[0].name)}`,
  '/manage/admin/users/overrides/[id]': ({ users }) => `/manage/admin/users/overrides/${users[1].id}`,
  '/credit/partners/[id]': ({ creditPartners }) => `/credit/partners/${creditPartners[0].id}`,
  '/credit/settlements/[id]': ({ creditSettlements }) => `/credit/settlements/${creditSettlements[0].id}`,
  '/credit/internal/[id]': ({ internalCredits }) => `/credit/internal/${internalCredits[0].id}`,
  '/credit/internal/[id]/contract': ({ internalCredits }) => `/credit/internal/${internalCredits[0].id}/contract`,
  ...assetAddresses({
    'asset/[id]': ['in_use', (id) => `asset/${id}`],
    'asset-form': ['in_use', (id) => `asset-form?id=${id}`],
    'act/commission': ['not_in_use', (id) => `act/commission?id=${id}`],
    'act/transfer': ['in_use', (id) => `act/transfer?id=${id}`],
    'act/ic-transfer': ['in_use', (id) => `act/ic-transfer?id=${id}`],
    'act/pause': ['paused', (id) => `act/pause?id=${id}`],
    'act/split': ['in_use', (id) => `act/split?id=${id}`],
    'act/modernise': ['in_use', (id) => `act/modernise?id=${id}`],
    'act/repair': ['in_use', (id) => `act/repair?id=${id}`],
    'act/revalue': ['in_use', (id) => `act/revalue?id=${id}`],
    'act/dispose': ['in_use', (id) => `act/dispose?id=${id}`],
  }),
  '/manage/finance/fixed-assets/disposal/[id]': ({ assetDisposals }) =>
    `/manage/finance/fixed-assets/disposal/${assetDisposals.find((one) => one.status === 'pending')?.id}`,
  '/manage/finance/fixed-assets/category': ({ assetCategories }) =>
    `/manage/finance/fixed-assets/category?id=${assetCategories[0].id}`,
  '/manage/finance/fixed-assets/[id]': ({ fixedAssets: _, assetCounts }) =>
    `/manage/finance/fixed-assets/${assetCounts[0].id}`,
  '/manage/finance/fixed-assets/note': ({ fixedAssets: _, assetCounts: [count] }) =>
    `/manage/finance/fixed-assets/note?count=${count.id}&line=${count.lines.at(-1).id}&code=4760012345678`,
  '/manage/reports/product-margin/[id]': ({ products }) => `/manage/reports/product-margin/${products[2].id}`,
  '/manage/reports/cost-movements': ({ products }) => `/manage/reports/cost-movements?product=${products[2].id}`,
  '/manage/hr/employees/edit': ({ employees }) => `/manage/hr/employees/edit?id=${employees[3].id}`,
  '/manage/hr/employees/record': ({ employees }) =>
    `/manage/hr/employees/record?id=${employees[3].id}&section=schedule`,
  '/manage/hr/calendar/day': () => `/manage/hr/calendar/day?date=${day(3)}`,
  '/manage/hr/calendar/holiday': () => `/manage/hr/calendar/holiday?year=${day().slice(0, 4)}`,
  '/manage/hr/calendar/norm': () => `/manage/hr/calendar/norm?year=${day().slice(0, 4)}&month=8`,
  '/manage/hr/leave/type': ({ leaveTypes }) => `/manage/hr/leave/type?id=${leaveTypes[0].id}`,
  '/manage/hr/leave/balances': ({ employees }) => `/manage/hr/leave/balances?employee=${employees[0].id}`,
  '/manage/hr/leave/balance': ({ employees, leaveTypes }) =>
    `/manage/hr/leave/balance?employee=${employees[0].id}&type=${leaveTypes[0].id}&mode=set`,
  '/manage/hr/my/correction': () => {
    const [y, m] = day(-35).split('-').map(Number);
    return `/manage/hr/my/correction?y=${y}&m=${m}&date=${day(-35)}`;
  },
  '/manage/hr/timesheets/[employee]': ({ timesheets }) => {
    const { employee_id, month } = timesheets.find((one) => one.status === 'SUBMITTED')!;
    const [y, m] = month.split('-').map(Number);
    return `/manage/hr/timesheets/${employee_id}?y=${y}&m=${m}`;
  },
  '/manage/hr/trips/pay': ({ businessTrips }) =>
    `/manage/hr/trips/pay?id=${businessTrips.find((one) => one.status === 'approved')?.id}`,
  '/manage/hr/payroll/[id]': ({ payrollRuns }) => `/manage/hr/payroll/${runIn(payrollRuns, 'CALCULATED')}`,
  '/manage/hr/payroll/result': ({ payrollRuns, employees }) =>
    `/manage/hr/payroll/result?run=${runIn(payrollRuns, 'PAID')}&emp=${employees[3].id}`,
  '/manage/hr/payroll/bank': ({ payrollRuns }) => `/manage/hr/payroll/bank?run=${runIn(payrollRuns, 'APPROVED')}`,
  '/manage/hr/payroll/mark-paid': ({ payrollRuns }) =>
    `/manage/hr/payroll/mark-paid?run=${runIn(payrollRuns, 'APPROVED')}`,
  '/manage/hr/pay-rule': ({ payRules }) => `/manage/hr/pay-rule?id=${payRules[0].id}`,
  ...Object.fromEntries(
    ['', '/edit', '/status', '/convert', '/offer'].map((page) => [
      `/crm/lead/[id]${page}`,
      ({ crmDeals }: Tables) => `/crm/lead/${crmDeals[0].lead_id}${page}`,
    ]),
  ),
  '/crm/call-result': ({ crmLeads }) => `/crm/call-result?lead=${crmLeads[0].id}&minutes=4`,
  '/crm/activity/new': ({ crmLeads }) => `/crm/activity/new?lead=${crmLeads[0].id}&kind=meeting`,
  '/crm/activity/[id]/result': ({ crmActivities }) =>
    `/crm/activity/${crmActivities.find((one) => one.kind === 'meeting' && one.status === 'open')?.id}/result`,
  ...Object.fromEntries(
    ['', '/edit', '/lines', '/offer', '/stage'].map((page) => [
      `/crm/deal/[id]${page}`,
      ({ crmDeals }: Tables) =>
        `/crm/deal/${crmDeals.find((deal) => deal.lead_id && deal.lines.length > 0)?.id}${page}`,
    ]),
  ),
  '/crm/intake/[id]': ({ crmChannels }) => `/crm/intake/${crmChannels[0].id}`,
};

/** Routes that only lead on to another one. */
export const LEADS_TO: Record<string, string> = { '/restaurant': '/restaurant/dashboard' };
