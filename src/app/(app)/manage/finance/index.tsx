import { useTranslation } from 'react-i18next';
import { useMenuAllowed } from '@/core/access';
import { type HubItem, UrgentRows } from '@/ui/hub';
import { PageScroll } from '@/ui/pageScroll';
import { TileGroup, tile } from '@/ui/tileGroup';
import { useFresh } from '@/ui/useFresh';
import { fetchTaxCalendar } from '@/workspaces/tax/filings';

const TAX = '/manage/finance/tax' as HubItem['href'];
export default function FinanceHub() {
  const { t } = useTranslation();
  const taxed = useMenuAllowed()(TAX);
  const { data, error, refreshing, reload } = useFresh(taxed ? fetchTaxCalendar : null);
  const due = data && !error ? data.due_in_3_days.length : null;
  const soon = due
    ? [{ to: TAX, icon: 'calendar-alert', tint: 'orange', text: t('mobile.hubu.tax_soon', { n: due }) } as const]
    : [];
  return (
    <PageScroll refreshing={refreshing} onRefresh={taxed ? () => reload(true) : undefined}>
      <UrgentRows items={due === null ? null : soon} />
      <TileGroup
        tiles={[
          tile('finance/expense', 'receipt-text-plus-outline', t('mobile.expense.title')),
          { ...tile('finance/tax', 'calendar-clock', t('tax.calendar_title')), badge: due ?? 0 },
          {
            ...tile('finance/fixed-assets/hub', 'qrcode-scan', t('mobile.fa3.title')),
            at: '/manage/finance/fixed-assets',
          },
        ]}
      />
      <TileGroup
        label={t('mobile.fin2.hub.money')}
        tiles={[
          tile(
            'finance/expenses',
            'receipt-text-outline',
            t('mobile.fin2.exp.list_title'),
            ...['accounting.view', 'cash.read', 'ap.read'],
          ),
          tile('admin/expense-categories', 'shape-outline', t('mobile.expense_cat.title'), 'admin.config'),
          tile(
            'finance/cash-book',
            'book-open-page-variant-outline',
            t('mobile.fin2.cb.title'),
            'accounting.view',
            'cash.read',
          ),
          tile('finance/cash', 'safe', t('mobile.fin2.cash.title'), 'cash.read', 'cash.write'),
          tile('customers/receivables', 'account-cash-outline', t('mobile.fin2.ar.title'), 'ar.read', 'ar.write'),
          tile('finance/receipts', 'cash-check', t('mobile.fin2.rc.title'), 'ar.read', 'ar.write'),
          tile('finance/customer-payment', 'cash-plus', t('mobile.fin2.pay.title'), 'ar.write'),
          tile('finance/aging', 'timer-sand', t('mobile.fin2.ag.title'), 'accounting.view', 'ar.read', 'ap.read'),
          tile(
            'finance/supplier-invoices',
            'file-document-outline',
            t('mobile.fin2.si.title'),
            ...['accounting.view', 'ap.read', 'ap.write', 'accounting.post'],
          ),
          tile(
            'finance/counterparties',
            'account-group-outline',
            t('mobile.fin2.cp.title'),
            ...['accounting.view', 'ar.read', 'ap.read'],
          ),
        ]}
      />
      <TileGroup
        label={t('mobile.fin2.hub.cash_group')}
        tiles={[
          tile('finance/funds-snapshot', 'chart-donut', t('mobile.fin2.fs.title'), 'cash.read', 'cash.write'),
          tile('finance/bank-accounts', 'bank-outline', t('mobile.fin2.ba.title'), 'cash.read', 'cash.write'),
          tile(
            'finance/cash-locations',
            'safe-square-outline',
            t('mobile.fin2.cl.title'),
            'accounting.view',
            'cash.write',
          ),
        ]}
      />
      <TileGroup
        label={t('mobile.fin2.hub.fx_group')}
        tiles={[
          tile(
            'finance/currency-rates',
            'swap-horizontal',
            t('mobile.fin2.cr.title'),
            ...['admin.config', 'accounting.view', 'cash.read', 'po.approve', 'fx.rate.manage'],
          ),
          tile(
            'finance/fx/revaluation',
            'scale-balance',
            t('mobile.fin2.fx.reval_title'),
            ...['fx.revaluation.post', 'fx.report.view'],
          ),
          tile(
            'finance/fx/differences',
            'chart-bar',
            t('mobile.fin2.fx.report_title'),
            ...['fx.report.view', 'fx.revaluation.post'],
          ),
          tile(
            'finance/fx/open-items',
            'earth',
            t('mobile.fin2.fx.open_title'),
            'fx.report.view',
            'fx.revaluation.post',
          ),
        ]}
      />
      <TileGroup
        label={t('mobile.fin2.hub.accounting_group')}
        tiles={[
          tile('finance/accounting', 'notebook-outline', t('mobile.fin2.hub.accounting_tile'), 'accounting.view'),
        ]}
      />
    </PageScroll>
  );
}
