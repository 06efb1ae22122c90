import { i18n } from '@/i18n/i18n';
import { alert } from '@/platform/alert';
import { joined, money, unbroken } from '@/ui/format';
import type { EqaimeMatchRow } from '../eInvoices';

/**
 * Whether a document is made of an e-invoice that no purchase has. Asks first where the books have a purchase of this vendor
 * and amount without a match: as a rule the same one, which only lacks the e-invoice's number. `open` leads there.
 */
export async function makesNew(
  { voen, net_amount }: EqaimeMatchRow,
  rows: readonly EqaimeMatchRow[],
  open: ((purchase: string) => void) | false,
) {
  const same = rows.find(
    (row) =>
      row.result === 'only_tarquen' && !!voen && row.voen === voen && Number(row.tarquen_net) === Number(net_amount),
  );
  if (!same) return true;
  const what = unbroken(joined(same.po_no, same.supplier_name, money(same.tarquen_net)));
  const { po_id } = same;
  return new Promise<boolean>((resolve) => {
    const goThere = open &&
      po_id && {
        text: i18n.t('mobile.common.open'),
        onPress: () => {
          resolve(false);
          open(po_id);
        },
      };
    alert(i18n.t('tax.recon.same'), i18n.t('tax.recon.same_hint', { what }), [
      { text: i18n.t('common.cancel'), style: 'cancel', onPress: () => resolve(false) },
      ...(goThere ? [goThere] : []),
      { text: i18n.t('tax.recon.make_new'), onPress: () => resolve(true) },
    ]);
  });
}
