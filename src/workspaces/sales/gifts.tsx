import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Button } from '@/ui/button';
import { Note, Rule } from '@/ui/cards';
import { money } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import type { OrderGiftSummary } from './orderRecord';

type BannerProps = {
  state?: string | null;
  approvedBy?: string | null;
  canApprove: boolean;
  busy: boolean;
  onApprove: () => void | Promise<unknown>;
};

/** Whether the gifts of an order have been approved, and by whom. */
export function GiftApprovalBanner({ state, approvedBy, canApprove, busy, onApprove }: BannerProps) {
  const { t } = useTranslation();
  if (state === 'approved') {
    return (
      <Panel fill="green">
        <Text style={[kit.strong, { color: TINT.green.fg }]}>
          {t('mobile.sales2.gift.approved', { name: approvedBy || '—' })}
        </Text>
      </Panel>
    );
  }
  if (state !== 'pending') return null;
  return (
    <Panel fill="orange">
      <Text style={[kit.strong, { color: colors.warning }]}>{`⏳ ${t('mobile.sales2.gift.pending')}`}</Text>
      {canApprove ? (
        <Button icon="gift-outline" label={t('mobile.sales2.gift.approve')} busy={busy} onPress={onApprove} />
      ) : (
        <Text style={[kit.muted, { color: colors.warning }]}>{t('mobile.sales2.gift.wait')}</Text>
      )}
    </Panel>
  );
}

/** What the gifts of an order are worth and, for people who may see costs, what they leave of its margin. */
export function GiftMarginPanel({ gifts }: { gifts?: OrderGiftSummary | null }) {
  const { t } = useTranslation();
  if (!gifts || gifts.count === 0) return null;
  const { count, qty, list_value, sales_cost, gift_cost, margin, margin_pct, gift_cost_expense } = gifts;
  const pct = margin_pct == null ? '' : ` (${margin_pct}%)`;
  return (
    <Panel>
      <Text style={[kit.strong, { color: colors.warning }]}>
        {t('mobile.sales2.gift.footer', {
          n: count,
          qty: String(numberOf(qty)).replace('.', ','),
          value: money(list_value),
        })}
      </Text>
      {margin != null && (
        <>
          <Pair label={t('mobile.sales2.gift.sales_cost')} value={money(sales_cost)} />
          {numberOf(gift_cost) > 0 && (
            <Pair label={t('mobile.sales2.gift.gift_cost')} value={money(gift_cost)} color={colors.warning} />
          )}
          <Rule />
          <Pair label={t('mobile.sales2.gift.order_margin')} value={`${money(margin)}${pct}`} bold="both" none="hide" />
          {numberOf(gift_cost_expense) > 0 && (
            <Note>{t('mobile.sales2.gift.expense_apart', { value: money(gift_cost_expense) })}</Note>
          )}
          <Note>{t('mobile.sales2.gift.cost_view_only')}</Note>
        </>
      )}
    </Panel>
  );
}
