import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { sharePdf } from '@/core/files';
import { pathId } from '@/core/paths';
import { useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { errorText } from '@/ui/errors';
import { Field, FormSection } from '@/ui/form';
import { joined, money } from '@/ui/format';
import { FormScreen, PAGE_END } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { useAction } from '@/ui/useAction';
import { useFresh } from '@/ui/useFresh';
import { approveSettlement, cancelSettlement, rejectSettlement } from '@/workspaces/distribution/approvals';
import { GoesBack } from '@/workspaces/distribution/goesBack';
import { fetchDistSettings } from '@/workspaces/distribution/settings';
import { fetchSettlement, type SettlementDetail } from '@/workspaces/distribution/settlements';
import { inboxChanged } from '../approvals';
import { type Acts, type Decision, DecisionForm, Loaded, useDecision } from './decision';
import { type Actions, actionsOf, amountsOf, decisionsOf, isHarmed, mayDecide, waits } from './rules';
import { Proofs, SettlementFacts } from './settlementFacts';
import { SettlementLines } from './settlementLines';

const TEXTS: Record<string, string | undefined> = {
  deposit_changed: 'cons.sa.deposit_changed',
  bad_status: 'so.aq.err_invalid_state',
};
const textKeys = (code: string) => [TEXTS[code] ?? `dist.errors.${code}`];
const terms = ({ lines, ...all }: SettlementDetail) => [
  ...[all.paid_now, all.paid_method, all.cash_location_id, all.due_date, all.expected_method],
  ...[all.return_location_id, all.extra_source_location_id],
  lines.map((line) => [
    ...[line.id, line.unit_price, line.expected_qty, line.sold_qty, line.returned_qty, line.extra_qty],
    ...[line.damaged_qty, line.damaged_action, line.shrinkage_qty, line.shrinkage_action],
  ]),
];

export const SettlementDecision = ({ id }: { id: string }) => (
  <Loaded load={() => fetchSettlement(id)} terms={terms} textKeys={textKeys}>
    {(settlement, acts) => <Settlement settlement={settlement} acts={acts} />}
  </Loaded>
);

type Props = { settlement: SettlementDetail; acts: Acts };

/** What was counted in a shop, decided by an approver; a booked count can be printed and cancelled here. */
function Settlement({ settlement: s, acts }: Props) {
  const { t } = useTranslation();
  const decision = useDecision(acts, s.doc_no || t('mobile.mgr.ap_settlement'));
  const { refusal, act } = decision;
  const printing = useAction((e) => errorText(e));
  const claims = useAuthStore((session) => session.claims);
  const { data: rules } = useFresh(fetchDistSettings, { focus: false });
  const [chosen, choose] = useState<Actions>({});
  const [reason, setReason] = useState<string | null>(null); // of the cancellation, once that is asked for
  const actions = waits(s) ? { ...actionsOf(s), ...chosen } : actionsOf(s);
  const approver = mayDecide(claims, rules);
  const decides = approver && waits(s);
  const amounts = amountsOf(s, actions);

  const approve = () => approveSettlement(s.id, decisionsOf(s, actions));
  const print = ({ sales_order_id: order, sales_order_no: no }: SettlementDetail) =>
    order && printing.run('print', () => sharePdf(`/sales-orders/${pathId(order)}/pdf?copies=1`, `${no || 'SO'}.pdf`));
  const approveAndPrint = () =>
    act('approve', approve, (posted) => {
      inboxChanged();
      print(posted ?? s);
    });

  const content = (
    <>
      <Notice tone="purple" icon="information-outline" text={useHint(s, decides)} />
      <SettlementFacts settlement={s} amounts={amounts} />
      <SettlementLines
        settlement={s}
        actions={actions}
        onChange={decides ? (change) => choose({ ...chosen, ...change }) : undefined}
      />
      <GoesBack settlement={s} due={amounts.amount} />
      <Proofs settlement={s} />
    </>
  );
  if (decides) {
    return (
      <DecisionForm
        decision={decision}
        approveLabel={joined(t('cons.sa.approve'), money(amounts.amount))}
        approve={approve}
        reject={(reason) => rejectSettlement(s.id, reason)}
      >
        {content}
        <Button
          look="line"
          size="l"
          icon="printer-outline"
          label={t('dist.sa.approve_print')}
          onPress={approveAndPrint}
        />
      </DecisionForm>
    );
  }
  return (
    <FormScreen
      saveLabel={t('mobile.ui.close')}
      onSave={decision.close}
      record={decision}
      saving={false}
      error={refusal ?? printing.error}
      showAt={reason === null ? null : PAGE_END}
    >
      {content}
      {s.status === 'posted' && s.sales_order_id && (
        <Button
          look="line"
          size="l"
          icon="printer-outline"
          label={t('mobile.dist.print_share')}
          busy={printing.busy !== null}
          onPress={async () => void (await print(s))}
        />
      )}
      {s.status === 'posted' && approver && (
        <CancelSection
          decision={decision}
          reason={reason}
          onReason={setReason}
          cancel={(why) => cancelSettlement(s.id, why)}
        />
      )}
    </FormScreen>
  );
}

/** What the screen is for now, or how the settlement has ended. */
function useHint(s: SettlementDetail, decides: boolean): string {
  const { t } = useTranslation();
  if (waits(s)) {
    if (!decides) return t('mobile.dist.not_approver');
    return s.lines.some(isHarmed) ? t('dist.sa.decide_hint') : t('cons.sa.hint');
  }
  if (s.status === 'cancelled') return t('dist.count.cancelled_note', { reason: s.cancel_reason || '—' });
  const status = codeText('cons.status.', s.status);
  return s.status === 'rejected' && s.reject_reason ? `${status}: ${s.reject_reason}` : status;
}

type CancelProps = {
  decision: Decision;
  reason: string | null;
  onReason: (reason: string) => void;
  cancel: (reason: string) => Promise<unknown>;
};

function CancelSection({ decision, reason, onReason, cancel }: CancelProps) {
  const { t } = useTranslation();
  const { busy, act, refuse } = decision;
  const press = async () => {
    if (reason === null) return onReason('');
    if (!reason.trim()) return refuse(t('dist.count.cancel_reason'));
    await act('cancel', () => cancel(reason.trim()));
  };
  return (
    <FormSection icon="undo-variant" title={t('dist.count.cancel')} subtitle={t('dist.count.cancel_hint')}>
      {reason !== null && (
        <Field
          required
          autoFocus
          multiline
          maxLength={500}
          label={t('dist.count.cancel_reason')}
          value={reason}
          onChangeText={onReason}
        />
      )}
      <Button
        look={reason === null ? 'line' : 'fill'}
        tone="red"
        size="l"
        label={t('dist.count.cancel')}
        busy={busy === 'cancel'}
        onPress={press}
      />
    </FormSection>
  );
}
