import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { Field } from '@/ui/form';
import { fmtDateTime, joined, serverQty, uom } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { Pill, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { type Decision, xferErr } from '@/workspaces/field/kassa';
import { otherOf, statusOf } from '@/workspaces/field/stockTransfer/transfer';
import { decideStock, fetchStockTransfer } from '@/workspaces/field/stockTransfers';

/** Goods on their way between two agents: the one counts and takes them, the other may still keep them. */
export default function StockTransferScreen() {
  const { t } = useTranslation();
  const { id } = useParams<{ id: string }>();
  const transfer = useRecord(() => fetchStockTransfer(id), {
    question: id,
    errorText: xferErr,
    terms: ({ lines }) => lines?.map(({ product_id, qty }) => [product_id, qty]),
  });
  const { data, busy } = transfer;
  const [reason, setReason] = useState('');
  const comes = data?.direction === 'in';
  const doc = data?.doc_no ?? '';
  useHeader({ title: comes ? t('mobile.xfer.st_in_title', { doc }) : doc });

  const decide = (action: Decision) => {
    const why = action === 'reject' ? reason.trim() : undefined;
    if (why !== undefined && why.length < 3) return transfer.refuse(t('mobile.xfer.reason_needed'));
    return transfer.act(action, () => decideStock({ id, action, reason: why }));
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
  return (
    <RecordPage
      record={transfer}
      foot={({ can_accept, can_reject }) =>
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
      {(there) => (
        <>
          <Panel gap={4}>
            <Text style={kit.muted}>{t(comes ? 'mobile.xfer.st_from' : 'mobile.xfer.st_to')}</Text>
            <View style={kit.row}>
              <Text style={[kit.heading, kit.fill]}>{otherOf(there)}</Text>
              <Pill {...statusOf(there)} />
            </View>
            <Text style={kit.muted}>{joined(fmtDateTime(there.created_at), there.note && `"${there.note}"`)}</Text>
            {there.decision_note ? (
              <Text style={kit.error}>{[there.decided_by_name, there.decision_note].filter(Boolean).join(': ')}</Text>
            ) : null}
          </Panel>
          <SectionLabel>
            {t(there.can_accept ? 'mobile.xfer.st_count_first' : 'mobile.xfer.st_goods_list')}
          </SectionLabel>
          <Panel gap={6}>
            {there.lines?.map(({ product_id, name, qty, unit }, i) => (
              <Pair
                key={`${product_id} ${i}`}
                label={name}
                value={`${serverQty(qty)} ${uom(unit)}`.trim()}
                bold="both"
                line={i > 0 ? 'above' : undefined}
              />
            ))}
          </Panel>
          {there.can_reject && (
            <>
              <SectionLabel>{t('mobile.xfer.st_reason')}</SectionLabel>
              <Field
                accessibilityLabel={t('mobile.xfer.st_reason')}
                placeholder={t('mobile.xfer.st_reason_ph')}
                value={reason}
                onChangeText={setReason}
              />
              <Text style={kit.muted}>{t('mobile.xfer.st_accept_hint', { from: otherOf(there) })}</Text>
            </>
          )}
          {there.can_cancel && (
            <Button
              label={t('mobile.xfer.cancel_send')}
              look="line"
              tone="red"
              size="l"
              busy={busy === 'cancel'}
              onPress={cancel}
            />
          )}
        </>
      )}
    </RecordPage>
  );
}
