import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { ApiError } from '@/core/api';
import { UnsureError } from '@/core/sendOnce';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { Field } from '@/ui/form';
import { fmtDateTime, joined, serverQty, uom } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { otherOf, statusOf } from '@/workspaces/field/goods/transfer';
import { type Decision, xferErr } from '@/workspaces/field/kassa';
import { decideStock, fetchStockTransfer } from '@/workspaces/field/stockTransfers';

/** Goods on their way between two agents: the one counts and takes them, the other may still keep them. */
export default function StockTransferScreen() {
  const { t } = useTranslation();
  const { id } = useLocalSearchParams<{ id: string }>();
  const { data, error, refreshing, reload, setData } = useFresh(() => fetchStockTransfer(id), {
    question: id,
    errorText: xferErr,
  });
  const [reason, setReason] = useState('');
  const { busy, error: failure, setError, run } = useAction(xferErr);
  const comes = data?.direction === 'in';
  const doc = data?.doc_no ?? '';
  useHeader({ title: comes ? t('mobile.xfer.st_in_title', { doc }) : doc });
  if (!data) return <PageState error={error} onRetry={reload} />;

  const { note, decision_note, decided_by_name, lines = [], can_accept, can_reject, can_cancel } = data;
  const decide = (action: Decision) => {
    const why = action === 'reject' ? reason.trim() : undefined;
    if (why !== undefined && why.length < 3) return setError(t('mobile.xfer.reason_needed'));
    return run(action, async () => {
      try {
        const decided = await decideStock({ id, action, reason: why });
        if (decided) setData(decided);
      } catch (e) {
        if (e instanceof UnsureError || (e instanceof ApiError && e.status === 409)) reload(); // the other side was quicker
        throw e;
      }
    });
  };
  const cancel = async () => {
    const sure = await ask({
      title: t('mobile.xfer.st_cancel_q'),
      no: t('mobile.xfer.back'),
      yes: t('mobile.xfer.cancel_send'),
      danger: true,
    });
    if (sure) await decide('cancel');
  };
  const problem = failure ?? error;
  return (
    <PageScroll
      refreshing={refreshing}
      onRefresh={() => reload(true)}
      foot={
        can_accept && (
          <FooterButton
            label={t('mobile.xfer.st_accepted_btn')}
            onPress={() => decide('accept')}
            busy={busy !== null}
            secondaryLabel={t('mobile.xfer.reject')}
            onSecondary={can_reject ? () => decide('reject') : undefined}
          />
        )
      }
    >
      <Panel gap={4}>
        <Text style={kit.muted}>{t(comes ? 'mobile.xfer.st_from' : 'mobile.xfer.st_to')}</Text>
        <View style={kit.row}>
          <Text style={[kit.heading, kit.fill]}>{otherOf(data)}</Text>
          <Pill {...statusOf(data)} />
        </View>
        <Text style={kit.muted}>{joined(fmtDateTime(data.created_at), note && `"${note}"`)}</Text>
        {decision_note ? (
          <Text style={kit.error}>{[decided_by_name, decision_note].filter(Boolean).join(': ')}</Text>
        ) : null}
      </Panel>
      <SectionLabel>{t(can_accept ? 'mobile.xfer.st_count_first' : 'mobile.xfer.st_goods_list')}</SectionLabel>
      <Panel gap={6}>
        {lines.map(({ product_id, name, qty, unit }, i) => (
          <Pair
            key={`${product_id} ${i}`}
            label={name}
            value={`${serverQty(qty)} ${uom(unit)}`.trim()}
            bold="both"
            line={i > 0 ? 'above' : undefined}
          />
        ))}
      </Panel>
      {can_reject && (
        <>
          <SectionLabel>{t('mobile.xfer.st_reason')}</SectionLabel>
          <Field
            accessibilityLabel={t('mobile.xfer.st_reason')}
            placeholder={t('mobile.xfer.st_reason_ph')}
            value={reason}
            onChangeText={setReason}
          />
          <Text style={kit.muted}>{t('mobile.xfer.st_accept_hint', { from: otherOf(data) })}</Text>
        </>
      )}
      {can_cancel && (
        <Button
          label={t('mobile.xfer.cancel_send')}
          look="line"
          tone="red"
          size="l"
          busy={busy === 'cancel'}
          onPress={cancel}
        />
      )}
      {problem && <ErrorLine text={problem} />}
    </PageScroll>
  );
}
