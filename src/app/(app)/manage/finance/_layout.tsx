import { Stack } from 'expo-router';
import type { ParseKeys } from 'i18next';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

/** What each screen is called until it knows better. */
const TITLES: Record<string, ParseKeys> = {
  index: 'modules.finance.name',
  expense: 'mobile.expense.title',
  'expenses/index': 'mobile.fin2.exp.list_title',
  'expenses/[id]': 'mobile.fin2.exp.title',
  'expenses/cancel/[id]': 'apc.expense_cancel_short',
  'cash-book': 'mobile.fin2.cb.title',
  'cash-order': 'mobile.fin2.co.title',
  cash: 'mobile.fin2.cash.title',
  receipts: 'mobile.fin2.rc.title',
  'customer-payment': 'mobile.fin2.pay.title',
  aging: 'mobile.fin2.ag.title',
  'business-payment/[id]': 'mobile.fin2.bp.title',
  'supplier-invoices/index': 'mobile.fin2.si.title',
  'supplier-invoices/[id]': 'mobile.fin2.si.one',
  'counterparties/index': 'mobile.fin2.cp.title',
  'counterparties/[type]/[id]': 'mobile.fin2.cp.title',
  'counterparties/requisites': 'mobile.fin2.cp.requisites',
  'counterparties/bank-account': 'mobile.fin2.cp.bank_new',
  'contracts/[id]': 'mobile.fin2.cp.contract',
  'cash-desk-account/[id]': 'mobile.fin2.da.link',
  'cash-locations/index': 'mobile.fin2.cl.title',
  'cash-locations/[id]': 'mobile.fin2.cl.title',
  'bank-accounts/index': 'mobile.fin2.ba.title',
  'bank-accounts/[id]': 'mobile.fin2.ba.title',
  'funds-snapshot/index': 'mobile.fin2.fs.title',
  'funds-snapshot/[id]': 'mobile.fin2.fs.movements_title',
  'currency-rates/index': 'mobile.fin2.cr.title',
  'currency-rates/today': 'mobile.fin2.cr.today_title',
  'currency-rates/[id]': 'mobile.fin2.cr.rate_add',
  'fx/revaluation/index': 'mobile.fin2.fx.reval_title',
  'fx/revaluation/[id]': 'mobile.fin2.fx.reval_title',
  'fx/differences': 'mobile.fin2.fx.report_title',
  'fx/open-items': 'mobile.fin2.fx.open_title',
  'accounting/trial-balance': 'mobile.fin2.gl.tb_title',
  'accounting/income-statement': 'mobile.fin2.gl.is_title',
  'accounting/balance-sheet': 'mobile.fin2.gl.bs_title',
  'accounting/approvals': 'mobile.acc3.gl.approvals_title',
  'accounting/accounts/index': 'mobile.acc3.acc.coa',
  'accounting/accounts/[id]': 'mobile.acc3.acc.add_account',
  'accounting/dimensions/index': 'mobile.acc3.gl.dimensions_title',
  'accounting/dimensions/[id]': 'mobile.acc3.hub.dimensions',
  'accounting/settings': 'mobile.acc3.acc.settings_title',
  'accounting/journal/index': 'mobile.fin2.gl.journal_title',
  'accounting/journal/[id]': 'mobile.fin2.gl.entry',
  'accounting/account/[id]': 'mobile.fin2.gl.card_title',
  'accounting/fiscal-periods': 'mobile.acc3.fiscal.title',
  'closing/index': 'mobile.acc3.close.nav',
  'closing/step': 'mobile.acc3.close.nav',
  'closing/locks/index': 'mobile.acc3.hub.locks',
  'closing/locks/[period]': 'mobile.acc3.hub.locks',
  vat: 'mobile.acc3.hub.vat_registers',
  edocs: 'mobile.acc3.hub.edocs',
  'tax/index': 'tax.calendar_title',
  'tax/centre': 'tax.centre_title',
  'tax/declarations': 'tax.decl_title',
  'tax/fs': 'tax.fs_title',
  'tax/profit': 'tax.profit_title',
  'tax/other': 'tax.other_title',
  'tax/vat': 'tax.vat_title',
  'tax/vat-deposit': 'tax.deposit_title',
  'tax/vat-untyped': 'tax.untyped_title',
  'tax/eqaime': 'tax.eqaime_title',
  'tax/purchase/[id]': 'tax.purchase',
  'tax/nka/index': 'tax.nka_title',
  'tax/nka/[id]': 'tax.nka_register',
  'tax/counterparties': 'tax.counterparties_title',
  'tax/related-parties': 'tax.code.transfer_pricing',
  'tax/fixed-assets/index': 'tax.fixed_assets_title',
  'tax/fixed-assets/[id]': 'tax.new_asset',
  'tax/land-plots/index': 'tax.land_title',
  'tax/land-plots/[id]': 'tax.new_plot',
  'tax/settings': 'tax.settings_title',
  'tax/rule/[id]': 'tax.new_rule',
  'tax/rate/[id]': 'tax.new_rate',
  'tax/lines': 'tax.settings_tab.lines',
  'tax/mapping': 'tax.account_mapping_title',
  'tax/forms': 'mobile.tax4.forms.page_title',
  'tax-codes/index': 'mobile.tax4.codes.tax_codes',
  'tax-codes/[codeId]': 'mobile.tax4.codes.tax_codes',
  'fixed-assets/index': 'fa.cnt.title',
  'fixed-assets/new': 'fa.cnt.new',
  'fixed-assets/note': 'fa.note',
  'fixed-assets/find': 'mobile.fa.find_by_qr',
};
/** These wait for what they show. */
const NAMELESS = ['tax/[tax]/[period]', 'fixed-assets/[id]', 'fixed-assets/asset/[id]'];

export default function FinanceLayout() {
  const { t } = useTranslation();
  return (
    <Stack
      screenOptions={({ route: { name } }) => ({
        ...manageStackOptions,
        // The name of the page below would leave a document's number no room.
        ...(name.includes('[') && { headerBackTitle: t('mobile.common.back') }),
        title: NAMELESS.includes(name) ? '' : TITLES[name] && t(TITLES[name]),
      })}
    />
  );
}
