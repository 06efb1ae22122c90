import { useTranslation } from 'react-i18next';
import { PageScroll } from '@/ui/pageScroll';
import { TileGroup, tile } from '@/ui/tileGroup';
import { useHeader } from '@/ui/useHeader';

const SEES = 'accounting.view';
const TAX = 'finance.tax_reports.view';

export default function AccountingHub() {
  const { t } = useTranslation();
  useHeader({ title: t('mobile.acc3.hub.title') });
  const ledger = (screen: string, icon: Parameters<typeof tile>[1], title: string) =>
    tile(`finance/accounting/${screen}`, icon, title, SEES);
  return (
    <PageScroll>
      <TileGroup
        label={t('mobile.acc3.hub.overview')}
        tiles={[ledger('dashboard', 'view-dashboard-outline', t('mobile.acc3.hub.dashboard'))]}
      />
      <TileGroup
        label={t('mobile.acc3.hub.ledger')}
        tiles={[
          ledger('journal', 'notebook-outline', t('mobile.fin2.gl.journal_title')),
          ledger('approvals', 'check-decagram-outline', t('mobile.acc3.hub.approvals')),
          ledger('accounts', 'file-tree-outline', t('mobile.acc3.hub.coa')),
          ledger('dimensions', 'shape-outline', t('mobile.acc3.hub.dimensions')),
          ledger('trial-balance', 'table-large', t('mobile.fin2.gl.tb_title')),
          ledger('income-statement', 'chart-line', t('mobile.fin2.gl.is_title')),
          ledger('balance-sheet', 'scale-balance', t('mobile.fin2.gl.bs_title')),
        ]}
      />
      <TileGroup
        label={t('mobile.acc3.hub.closing_group')}
        tiles={[
          tile('finance/closing', 'calendar-check-outline', t('mobile.acc3.hub.closing'), SEES),
          tile('finance/closing/locks', 'lock-outline', t('mobile.acc3.hub.locks'), SEES),
          ledger('fiscal-periods', 'calendar-range', t('mobile.acc3.hub.fiscal')),
          tile('finance/opening', 'cash-plus', t('mobile.acc3.hub.opening'), SEES, 'accounting.post', 'cash.write'),
          ledger('settings', 'cog-outline', t('mobile.acc3.hub.settings')),
        ]}
      />
      <TileGroup
        label={t('mobile.acc3.hub.tax_group')}
        tiles={[
          tile('finance/tax/centre', 'bank-outline', t('tax.centre_title'), TAX),
          tile('finance/tax', 'calendar-clock', t('tax.calendar_title'), TAX),
          tile('finance/tax-codes', 'percent-box-outline', t('mobile.tax4.codes.tax_codes'), SEES, TAX),
          tile('finance/tax/lines', 'format-list-numbered', t('tax.settings_tab.lines'), TAX),
          tile('finance/vat', 'percent-outline', t('mobile.acc3.hub.vat_registers'), SEES, TAX),
          tile('finance/edocs', 'file-send-outline', t('mobile.acc3.hub.edocs'), SEES, 'eqf.export', TAX),
        ]}
      />
    </PageScroll>
  );
}
