import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { detailOf } from '@/ui/errors';
import { Field } from '@/ui/form';
import { serverQty } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { approveOrder, issueMaterials, type PoStep, poAction } from '../productionOrders';
import { fetchMfgSettings } from '../settings';
import { isCancellable, isWorking, type OrderCard } from './rules';

export type BlockProps = {
  order: OrderCard;
  /** The action that runs. */
  busy: string | null;
  act: <A>(name: string, work: (order: OrderCard) => Promise<A>, after?: (answer: A) => void) => Promise<unknown>;
  /** For the fields that stay usable while an action runs. */
  actInTurn: BlockProps['act'];
  /** Why nothing is sent. */
  refuse: (why: string) => void;
  /** What has been done, where the card itself does not show it. */
  tell: (text: string) => void;
};

/** The next steps of an order, by its state and by who looks at it. */
export function OrderActions({ order, busy, act, tell }: BlockProps) {
  const { t } = useTranslation();
  const claims = useAuthStore((session) => session.claims);
  const { data: settings, error: unread } = useFresh(fetchMfgSettings, { focus: false });
  const [overrides, setOverrides] = useState(false); // his own order, which he may approve with a reason
  const [reason, setReason] = useState('');
  const { status } = order;
  const may = (right: string) => hasPerm(claims, `production_order.${right}`);
  const step = (action: PoStep) => act(action, ({ id }) => poAction(id, action));

  const goesOn = async () =>
    !order.has_shortage ||
    (await ask({
      title: t('mobile.mfg2.po.shortage'),
      message: t('mobile.mfg2.short_confirm'),
      yes: t('mobile.mfg2.continue'),
    }));
  const release = async () => {
    if (await goesOn()) await step('release');
  };
  const approve = async () => {
    if (!(await goesOn())) return;
    const work = ({ id }: OrderCard) =>
      approveOrder(id, true, overrides ? reason.trim() : null).catch((e) => {
        const { code, can_override } = detailOf(e);
        if (code === 'self_approval' && can_override === true) setOverrides(true);
        throw e;
      });
    await act('approve', work, () => {
      setOverrides(false);
      setReason('');
    });
  };
  const cancel = async () => {
    const title = t('mobile.mfg2.cancel_order');
    const message = t('mobile.mfg2.cancel_confirm');
    if (await ask({ title, message, yes: title, no: t('common.close'), danger: true })) await step('cancel');
  };

  const isHeld = order.requires_qc && Number(order.qc_hold_qty) > 0;
  const decides = status === 'pending_approval' && may('release');
  const issues = isWorking(order) && may('issue');
  const issuesPart = issues && order.has_shortage && settings?.allow_partial_production;
  const closes = status === 'completed' && may('close');
  const releases =
    status === 'approved' || (status === 'draft' && (settings ? !settings.require_po_approval : unread !== null));
  const buttons = [
    status === 'draft' && may('create') && (
      <Button
        key="submit"
        look="soft"
        label={t('mobile.mfg2.po.submit')}
        busy={busy === 'submit'}
        onPress={() => step('submit')}
      />
    ),
    releases && may('release') && (
      <Button
        key="release"
        icon="play-circle-outline"
        label={t('mobile.mfg2.po.release')}
        busy={busy === 'release'}
        onPress={release}
      />
    ),
    decides && overrides && (
      <Field
        key="reason"
        multiline
        label={t('mobile.mfg2.override_hint')}
        placeholder={t('mobile.mfg2.override_ph')}
        value={reason}
        onChangeText={setReason}
      />
    ),
    decides && (
      <Button
        key="approve"
        tone="teal"
        label={t(overrides ? 'mobile.mfg2.override_approve' : 'mobile.mfg2.po.approve')}
        busy={busy === 'approve'}
        disabled={overrides && !reason.trim()}
        onPress={approve}
      />
    ),
    decides && (
      <Button
        key="reject"
        look="soft"
        tone="red"
        label={t('mobile.mfg2.po.reject')}
        busy={busy === 'reject'}
        onPress={() => act('reject', ({ id }) => approveOrder(id, false))}
      />
    ),
    issues && (
      <Button
        key="issue"
        tone="orange"
        icon="package-up"
        label={t('mobile.mfg2.po.issue')}
        busy={busy === 'issue'}
        onPress={() => act('issue', (now) => issueMaterials(now))}
      />
    ),
    issuesPart && (
      <Button
        key="part"
        look="soft"
        tone="orange"
        label={t('mobile.mfg2.issue_partial')}
        onPress={() =>
          act(
            'issue',
            (now) => issueMaterials(now, true),
            () => tell(t('mobile.mfg2.issue_partial_done')),
          )
        }
      />
    ),
    issuesPart && (
      <Text key="part hint" style={kit.muted}>
        {t('mobile.mfg2.issue_partial_hint')}
      </Text>
    ),
    closes && !isHeld && (
      <Button
        key="close"
        icon="lock-check-outline"
        label={t('mobile.mfg2.po.close')}
        busy={busy === 'close'}
        onPress={() => step('close')}
      />
    ),
    closes && isHeld && (
      <Notice
        key="held"
        tone="orange"
        text={t('mobile.mfg2.errors.qc_pending', { qty: serverQty(order.qc_hold_qty) })}
      />
    ),
    isCancellable(order) && may('close') && (
      <Button
        key="cancel"
        look="soft"
        tone="red"
        label={t('mobile.mfg2.cancel_order')}
        busy={busy === 'cancel'}
        onPress={cancel}
      />
    ),
  ].filter(Boolean);
  return buttons.length > 0 && <Panel title={t('mobile.mfg2.w3.actions')}>{buttons}</Panel>;
}
