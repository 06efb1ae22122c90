import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { fmtDateTime, joined, money, unbroken } from '@/ui/format';
import { InfoGrid } from '@/ui/infoGrid';
import { numberOf } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, TINT, toneOf } from '@/ui/theme';
import { useRowAction } from '@/ui/useRecord';
import { APPROVAL_TONE, type AvtoApproval, decideApproval, isAsAsked } from '../approvals';
import { carTitle } from '../cars';
import { avtoErr } from '../errors';
import { Decision } from './decision';

type Props = {
  approval: AvtoApproval;
  reason: string;
  onReason: (reason: string) => void;
  reload: () => unknown;
};

/** A price below the lowest one, with what the owner needs to know to decide. */
export function ApprovalCard({ approval, reason, onReason, reload }: Props) {
  const { t } = useTranslation();
  const approves = useAuthStore((s) => hasPerm(s.claims, 'avto.approve'));
  const { id, kind, status, vehicle, customer, deal, data, days_in_stock } = approval;
  const about = joined(vehicle && carTitle(vehicle), customer?.name, deal?.doc_no);
  const asked = codeText('salesA.ap_', kind);
  const { busy, act } = useRowAction(reload, {
    title: about || asked,
    row: approval,
    errorText: avtoErr,
    still: (signal) => isAsAsked(approval, signal),
  });
  const decide = (approve: boolean) =>
    act(approve ? 'approve' : 'reject', () => decideApproval(id, approve, reason.trim()));
  const isPending = status === 'pending';
  return (
    <Panel
      title={asked}
      right={<Pill label={codeText('salesA.as_', status)} tone={toneOf(APPROVAL_TONE, status)} />}
      edge={isPending ? TINT.orange.fg : undefined}
    >
      {about !== '' && <Text style={kit.strong}>{about}</Text>}
      <InfoGrid
        items={[
          [t('avto.min_price'), money(data.min_price)],
          [t('salesA.offer_price'), <Sum key="price" text={money(data.price)} isBad />],
          ...marginOf(approval, t('salesA.kpi_margin')),
          ...(days_in_stock === null ? [] : ([[t('avto.days_in_stock'), String(days_in_stock)]] as const)),
        ]}
      />
      <Request approval={approval} />
      {approval.decision_note && <Text style={kit.text}>{approval.decision_note}</Text>}
      {isPending && approves && (
        <Decision
          reason={reason}
          onReason={onReason}
          busy={busy}
          onApprove={() => decide(true)}
          onReject={() => decide(false)}
        />
      )}
    </Panel>
  );
}

const Sum = ({ text, isBad }: { text: string; isBad: boolean }) => (
  <Text style={[kit.amount, isBad && { color: colors.danger }]}>{unbroken(text)}</Text>
);

function marginOf({ margin, margin_pct }: AvtoApproval, label: string) {
  if (margin === null) return [];
  const text = joined(money(margin), numberOf(margin_pct) !== 0 && `${margin_pct}%`);
  return [[label, <Sum key="margin" text={text} isBad={numberOf(margin) < 0} />]] as const;
}

function Request({ approval: { requested_by, request_note, created_at } }: { approval: AvtoApproval }) {
  if (!requested_by && !request_note) return null;
  const who = [requested_by, request_note && `“${request_note}”`].filter(Boolean).join(': ');
  return (
    <View>
      <Text style={kit.muted}>{joined(who, fmtDateTime(created_at))}</Text>
    </View>
  );
}
