import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { Field } from '@/ui/form';
import { fmtDateTime, joined, serverQty } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import type { Tone } from '@/ui/theme';
import { useRowAction } from '@/ui/useRecord';
import { useWork } from '@/ui/working';
import { distErr } from '../errors';
import type { DepositReturnRequest } from '../returnRequests';
import { decideReturnRequest } from '../returnRequests';

const TONES: Record<string, Tone | undefined> = { pending: 'orange', approved: 'green', rejected: 'red' };

type Props = { request: DepositReturnRequest; decides: boolean; reload: () => unknown };

/** Goods that are to leave a shop, with the decision about them. */
export function ReturnRequestCard({ request, decides, reload }: Props) {
  const { t } = useTranslation();
  const [rejecting, setRejecting] = useState(false);
  const [reason, setReason] = useState('');
  const { id, status, customer_name, store_name, warehouse_name, reject_reason } = request;
  const waits = status === 'pending';
  const begin = useWork();
  const { busy, act } = useRowAction(reload, { title: customer_name || '—', errorText: distErr, row: request });

  const decide = (action: 'approve' | 'reject') => {
    const end = begin(); // another tab would take the card and the reason away
    return act(
      action,
      () => decideReturnRequest(id, action, reason.trim()),
      () => setRejecting(false),
    ).finally(end);
  };
  const approve = async () => {
    const message = [customer_name, warehouse_name].map((name) => name || '—').join(' · ');
    if (await ask({ title: t('cons.rr.approve'), message, yes: t('cons.rr.approve') })) await decide('approve');
  };
  const fact = (label: string, value: string | null | undefined) => (
    <Text style={kit.text}>{`${label}: ${value || '—'}`}</Text>
  );
  return (
    <Panel
      title={joined(customer_name || '—', store_name)}
      right={<Pill label={codeText('cons.rr.status.', status)} tone={TONES[status] ?? 'grey'} />}
    >
      <Text style={kit.muted}>
        {joined(
          request.doc_no,
          t('cons.rr.requested_by', { name: request.requested_by_name || '—' }),
          fmtDateTime(request.requested_at),
        )}
      </Text>
      <View>
        {fact(t('cons.rr.to_warehouse'), warehouse_name)}
        {fact(t('cons.rr.original'), request.placement_doc_no)}
        {fact(t('cons.rr.reason'), request.reason)}
      </View>
      <View style={[kit.divided, styles.goods]}>
        {request.lines.map((line) => (
          <View key={line.product_id} style={kit.row}>
            <Text style={[kit.text, kit.fill]} numberOfLines={2}>
              {line.product_name || '—'}
              {line.sku ? <Text style={kit.muted}>{` · ${line.sku}`}</Text> : null}
            </Text>
            <Text style={kit.strong}>{serverQty(line.qty)}</Text>
          </View>
        ))}
      </View>
      {!waits && (
        <Text style={kit.muted}>
          {t('cons.rr.decided', { name: request.decided_by_name || '—', at: fmtDateTime(request.decided_at) })}
        </Text>
      )}
      {reject_reason ? <Text style={kit.error}>{`${t('cons.rr.reject_reason')}: ${reject_reason}`}</Text> : null}
      {waits && decides && rejecting && (
        <Field
          autoFocus
          maxLength={500}
          placeholder={t('cons.rr.reject_placeholder')}
          value={reason}
          onChangeText={setReason}
          editable={!busy}
        />
      )}
      {waits && decides && (
        <View style={styles.buttons}>
          {rejecting && (
            <Button leads look="line" label={t('common.close')} disabled={!!busy} onPress={() => setRejecting(false)} />
          )}
          <Button
            leads
            look={rejecting ? 'fill' : 'soft'}
            tone="red"
            icon="close"
            label={t('cons.rr.reject')}
            busy={busy === 'reject'}
            disabled={!!busy || (rejecting && !reason.trim())}
            onPress={() => (rejecting ? decide('reject') : setRejecting(true))}
          />
          {!rejecting && (
            <Button
              leads
              icon="check"
              label={t('cons.rr.approve')}
              busy={busy === 'approve'}
              disabled={!!busy}
              onPress={approve}
            />
          )}
        </View>
      )}
    </Panel>
  );
}

const styles = StyleSheet.create({
  goods: { gap: 6, paddingTop: 8 },
  buttons: { flexDirection: 'row', justifyContent: 'flex-end', gap: 8 },
});
