import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { Button } from '@/ui/button';
import { CardTitle, Rule } from '@/ui/cards';
import { numberOf } from '@/ui/numbers';
import type { InternalCreditQuote, PartnerCreditQuote } from '@/workspaces/credit/calls';
import { InternalCreditPanel } from '@/workspaces/credit/internalPanel';
import { PartnerCreditPanel } from '@/workspaces/credit/partnerPanel';
import {
  emptyInternalCredit,
  emptyPartnerCredit,
  internalCreditReady,
  partnerCreditReady,
} from '@/workspaces/credit/saleCredit';
import { completeOrderInternalCredit, completeOrderPartnerCredit } from '../orders';
import type { PayDesk } from './payDesk';
import type { FullOrder, OrderCard } from './useOrderCard';

type Props = { card: OrderCard; desk: PayDesk; onClose: () => void };

const toFinance = ({ total, lines }: FullOrder) => ({
  total: numberOf(total),
  lines: lines.map(({ product_id, qty, line_total }) => ({
    product_id,
    qty: numberOf(qty),
    line_total: numberOf(line_total),
  })),
});
/** Where a down payment goes; what is paid by card finds its account by itself. */
const cashPlace = ({ payment, id }: PayDesk) => (payment === 'cash' ? id : null);

/** The order becomes a sale that a partner finances. */
export function PartnerCreditForm({ card, desk, onClose }: Props) {
  const { t } = useTranslation();
  const [value, setValue] = useState(emptyPartnerCredit);
  const [quote, setQuote] = useState<PartnerCreditQuote | null>(null);
  const { order, act } = card;
  const about = toFinance(order);
  const { partner_id, term_months, contract_no, cash_part } = value;
  const confirm = () =>
    act(
      'pcredit',
      () =>
        completeOrderPartnerCredit(order.id, {
          partner_id,
          term_months: term_months ?? 0,
          contract_no: contract_no.trim() || null,
          down_payment: numberOf(cash_part),
          cash_location_id: cashPlace(desk),
        }),
      onClose,
    );
  return (
    <CreditForm
      title={t('mobile.sales2.cr.tab')}
      busy={card.busy === 'pcredit'}
      ready={desk.answered && partnerCreditReady(value, about.total, quote)}
      onConfirm={confirm}
      onClose={onClose}
    >
      <PartnerCreditPanel {...about} value={value} onChange={setValue} onQuote={setQuote} />
    </CreditForm>
  );
}

/** The order becomes a sale in instalments of the store itself. */
export function InternalCreditForm({ card, desk, onClose }: Props) {
  const { t } = useTranslation();
  const [value, setValue] = useState(emptyInternalCredit);
  const [quote, setQuote] = useState<InternalCreditQuote | null>(null);
  const { order, act } = card;
  const about = toFinance(order);
  const confirm = () =>
    act(
      'icredit',
      () =>
        completeOrderInternalCredit(order.id, {
          months: numberOf(value.months),
          rate_pct: numberOf(value.rate_pct),
          first_due: value.first_due || null,
          down_payment: numberOf(value.down_payment),
          cash_location_id: cashPlace(desk),
        }),
      onClose,
    );
  return (
    <CreditForm
      title={t('mobile.sales2.cr.int_tab')}
      busy={card.busy === 'icredit'}
      ready={desk.answered && internalCreditReady(value, about.total, Boolean(order.customer_id), quote)}
      onConfirm={confirm}
      onClose={onClose}
    >
      <InternalCreditPanel
        {...about}
        customerName={order.customer_name || null}
        value={value}
        onChange={setValue}
        onQuote={setQuote}
      />
    </CreditForm>
  );
}

type FrameProps = {
  title: string;
  busy: boolean;
  ready: boolean;
  onConfirm: () => Promise<unknown>;
  onClose: () => void;
  children: ReactNode;
};

function CreditForm({ title, busy, ready, onConfirm, onClose, children }: FrameProps) {
  const { t } = useTranslation();
  return (
    <View style={{ gap: 12 }}>
      <CardTitle>{title}</CardTitle>
      {children}
      <Button tone="green" label={t('mobile.sales2.cr.confirm')} disabled={!ready} busy={busy} onPress={onConfirm} />
      <Button look="soft" label={t('common.cancel')} onPress={onClose} />
      <Rule />
    </View>
  );
}
