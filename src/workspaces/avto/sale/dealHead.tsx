import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { fmtDateTime, joined, minus, money, unbroken } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts, TINT, toneOf } from '@/ui/theme';
import type { useRecord } from '@/ui/useRecord';
import { decideApproval } from '../approvals';
import { carTitle, vinTail } from '../cars';
import type { AvtoDeal } from '../deals';
import { DEAL_TONE, isOpenDeal } from '../salesKit';
import { balanceOf } from './dealRules';
import { Decision } from './decision';
import { warrantyText } from './paper';

export type DealRecord = ReturnType<typeof useRecord<AvtoDeal>>;
export type DealProps = { deal: AvtoDeal; record: DealRecord };

export function DealHead({ deal }: { deal: AvtoDeal }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { doc_no, status, vehicle, customer, salesperson, created_at, lead_id } = deal;
  return (
    <Panel gap={4}>
      <Text style={kit.heading}>{vehicle ? carTitle(vehicle) : doc_no}</Text>
      <Pill label={codeText('salesA.ds_', status)} tone={toneOf(DEAL_TONE, status)} />
      {vehicle && <Text style={kit.muted}>VIN {vinTail(vehicle)}</Text>}
      <Text style={kit.text}>{joined(customer?.name, customer?.phone)}</Text>
      <Text style={kit.muted}>{joined(doc_no, salesperson, created_at && fmtDateTime(created_at))}</Text>
      {lead_id && (
        <Tap onPress={() => router.navigate(`/avto/sales/lead/${encodeURIComponent(lead_id)}`)} style={s.link}>
          <Text style={kit.link}>{t('mobile.avto.open_lead')}</Text>
        </Tap>
      )}
    </Panel>
  );
}

/** What the owner was asked, and what he has said. */
export function Approval({ deal, record }: DealProps) {
  const { t } = useTranslation();
  const approves = useAuthStore((s) => hasPerm(s.claims, 'avto.approve'));
  const [reason, setReason] = useState('');
  const { approval_status, approval } = deal;
  if (approval_status === 'rejected') {
    const why = approval?.decision_note;
    return <Notice tone="red" icon="close-circle-outline" text={`${t('salesA.rejected')}${why ? `: ${why}` : ''}`} />;
  }
  if (approval_status !== 'pending') return null;
  const asked = codeText('salesA.ap_', approval?.kind || 'below_min');
  return (
    <Notice tone="orange" icon="timer-sand" text={`${asked} — ${t('salesA.waiting_owner')}`}>
      {approves && approval && (
        <Decision
          reason={reason}
          onReason={setReason}
          busy={record.busy}
          onApprove={() => record.act('approve', () => decideApproval(approval.id, true))}
          onReject={(why) => record.act('reject', () => decideApproval(approval.id, false, why))}
        />
      )}
    </Notice>
  );
}

export function Prices({ deal }: { deal: AvtoDeal }) {
  const { t } = useTranslation();
  const { list_price, discount, price, totals, margin } = deal;
  const isOwed = balanceOf(deal) > 0;
  const warranty = warrantyText(t, deal);
  return (
    <Panel gap={2}>
      <Pair label={t('salesA.list_price')} value={money(list_price)} />
      {numberOf(discount) > 0 && <Pair label={t('salesA.discount')} value={minus(discount)} />}
      <Pair bold="value" label={t('salesA.sale_price')} value={money(price)} />
      {numberOf(totals.extras) > 0 && <Pair label={t('mobile.avto.extras')} value={money(totals.extras)} />}
      <Pair bold="value" label={t('svcA.total')} value={money(totals.total)} />
      <Pair label={t('mobile.avto.covered')} value={money(totals.covered)} />
      {isOpenDeal(deal.status) && (
        <Pair
          bold="both"
          label={t('salesA.balance')}
          value={
            <Text style={[s.balance, { color: isOwed ? colors.warning : TINT.green.fg }]}>
              {unbroken(money(totals.balance))}
            </Text>
          }
        />
      )}
      {margin && (
        <Text style={kit.muted}>
          {unbroken(
            joined(
              `${t('salesA.kpi_cost')} ${money(margin.cost)}`,
              `${t('salesA.kpi_margin')} ${money(margin.margin)}${margin.margin_pct == null ? '' : ` (${margin.margin_pct}%)`}`,
            ),
          )}
        </Text>
      )}
      {warranty && <Text style={kit.muted}>{warranty}</Text>}
    </Panel>
  );
}

export function TradeInCard({ deal: { trade_in, trade_in_value } }: { deal: AvtoDeal }) {
  const { t } = useTranslation();
  if (!trade_in) return null;
  return (
    <Panel title={t('salesA.kpi_trade_in')} gap={4}>
      <Text style={kit.text}>{joined(carTitle(trade_in), `VIN ${trade_in.vin}`)}</Text>
      <Text style={kit.amount}>{money(trade_in_value)}</Text>
    </Panel>
  );
}

const s = StyleSheet.create({
  link: { minHeight: 32, justifyContent: 'center', alignSelf: 'flex-start' },
  balance: { ...fonts.bodyBold, fontSize: 22, fontVariant: ['tabular-nums'] },
});
