import { useTranslation } from 'react-i18next';
import { money } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { TINT } from '@/ui/theme';
import { isFinished, type RestaurantOrder } from '../orders';
import { payTypeText } from '../texts';
import { dueOf } from './rules';

/** What an order comes to, and each payment that was taken. */
export function Totals({ order }: { order: RestaurantOrder }) {
  const { t } = useTranslation();
  const { subtotal, service_charge, total, paid_total, payments } = order;
  return (
    <Panel gap={2}>
      <Pair label={t('mobile.rest2.pos.subtotal')} value={money(subtotal)} />
      {numberOf(service_charge) > 0 && <Pair label={t('mobile.rest2.pos.service')} value={money(service_charge)} />}
      <Pair label={t('mobile.rest2.pos.total')} value={money(total)} bold="both" />
      {numberOf(paid_total) > 0 && (
        <Pair label={t('mobile.rest2.pos.paid')} value={money(paid_total)} color={TINT.green.fg} />
      )}
      {payments.map(({ id, type, amount, tip }) => (
        <Pair
          key={id}
          label={`· ${payTypeText(type)}`}
          value={numberOf(tip) > 0 ? `${money(amount)} + ${t('mobile.rest2.pos.tip')} ${money(tip)}` : money(amount)}
        />
      ))}
      {!isFinished(order) && dueOf(order) < 0 && (
        <Pair label={t('mobile.pos2.returns.refund_total')} value={money(-dueOf(order))} bold="both" />
      )}
    </Panel>
  );
}
