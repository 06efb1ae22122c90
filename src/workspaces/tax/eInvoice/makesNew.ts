import { i18n } from '@/i18n/i18n';
import { ask } from '@/ui/dialog';
import { joined, money, unbroken } from '@/ui/format';
import type { EqaimeMatchRow } from '../eInvoices';

/**
 * Whether a document is made of an e-invoice that no purchase has. Asks first where the books have a purchase of this vendor
 * and amount without a match: as a rule the same one, which only lacks the e-invoice's number.
 */
export async function makesNew({ voen, net_amount }: EqaimeMatchRow, rows: readonly EqaimeMatchRow[]) {
  const same = rows.find(
    (row) =>
      row.result === 'only_tarquen' && !!voen && row.voen === voen && Number(row.tarquen_net) === Number(net_amount),
  );
  if (!same) return true;
  const what = unbroken(joined(same.po_no, same.supplier_name, money(same.tarquen_net)));
  return ask({
    title: i18n.t('tax.recon.same'),
    message: i18n.t('tax.recon.same_hint', { what }),
    yes: i18n.t('tax.recon.make_new'),
  });
}
