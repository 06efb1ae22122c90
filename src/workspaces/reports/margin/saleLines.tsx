import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { fmtDate, joined, money, NONE } from '@/ui/format';
import { Pill } from '@/ui/rows';
import type { Press } from '@/ui/tap';
import type { PmSaleLine } from '../productMargin';
import { pct, qty } from '../report/format';
import { FactRow } from '../report/rows';
import type { PmDocument } from './rules';

const RETURN = 'return';
type Props<T> = { of: T; first: boolean; costs: boolean; onPress?: Press };

function useTitle() {
  const { t } = useTranslation();
  return ({ doc_no, customer }: Pick<PmSaleLine, 'doc_no' | 'customer'>) =>
    joined(doc_no || NONE, customer || t('mobile.rep3.pm.retail'));
}

export function SaleLineRow({ of, costs, ...row }: Props<PmSaleLine>) {
  const { t } = useTranslation();
  const titleOf = useTitle();
  return (
    <FactRow
      {...row}
      title={titleOf(of)}
      sub={joined(fmtDate(of.date), codeText('mobile.rep3.pm.ch.', of.channel), of.user)}
      badge={
        of.kind === RETURN ? (
          <Pill label={t('mobile.rep3.pm.return')} tone="red" />
        ) : (
          of.is_gift && <Pill label={t('mobile.rep3.pm.gift')} tone="pink" />
        )
      }
      value={money(of.sales)}
      facts={[
        [t('mobile.rep3.pm.c_qty'), qty(of.qty)],
        [t('mobile.rep3.pm.c_price'), money(of.unit_price)],
        [t('mobile.rep3.pm.c_discount'), pct(of.discount_pct)],
        costs && [t('mobile.rep3.pm.c_cost'), money(of.cost)],
        costs && [t('mobile.rep3.pm.c_margin'), money(of.margin)],
      ]}
    />
  );
}

export function SaleDocumentRow({ of, costs, ...row }: Props<PmDocument>) {
  const { t } = useTranslation();
  const titleOf = useTitle();
  return (
    <FactRow
      {...row}
      title={titleOf(of)}
      sub={fmtDate(of.date)}
      badge={of.kind === RETURN && <Pill label={t('mobile.rep3.pm.return')} tone="red" />}
      value={money(of.sales)}
      facts={[[t('mobile.rep3.pm.c_qty'), qty(of.qty)], costs && [t('mobile.rep3.pm.c_margin'), money(of.margin)]]}
    />
  );
}
