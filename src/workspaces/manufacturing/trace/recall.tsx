import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { telUrl } from '@/core/phone';
import { openLink } from '@/platform/links';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { NONE, serverQty } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { Notice } from '@/ui/notice';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { mfgErr } from '../errors';
import { type RecallResult, recallLot } from '../traces';
import { Nothing } from './parts';

/** Whom to call when a lot has to come back; what is `left` of it can be kept from being sold. */
export function Recall({ lot, left }: { lot: string; left: number }) {
  const { t } = useTranslation();
  const { busy, error, setError, run } = useAction((e, name) => mfgErr(e, name === 'block' ? name : undefined));
  const [customers, setCustomers] = useState<RecallResult['customers'] | null>(null);
  const [blocked, setBlocked] = useState<RecallResult['blocked_qty'] | null>(null);
  const recall = (block: boolean) =>
    run(block ? 'block' : 'customers', async () => {
      const answer = await recallLot(lot, block);
      setCustomers(answer.customers);
      if (block) setBlocked(answer.blocked_qty ?? 0);
    });
  const block = async () => {
    const title = t('mobile.mfg4.trace.btn_block');
    const message = t('mobile.mfg4.trace.confirm_block', { lot });
    if (await ask({ title, message, yes: title, danger: true })) await recall(true);
  };
  return (
    <Panel title={t('mobile.mfg4.trace.recall')} edge={colors.dangerBorder}>
      <Text style={kit.muted}>{t('mobile.mfg4.trace.recall_text')}</Text>
      {error && <Notice tone="red" text={error} onClose={() => setError(null)} />}
      <Button
        tone="red"
        icon="account-group-outline"
        label={t('mobile.mfg4.trace.btn_customers')}
        busy={busy !== null}
        onPress={() => recall(false)}
      />
      <Button
        look="line"
        tone="red"
        icon="shield-alert-outline"
        label={t('mobile.mfg4.trace.btn_block')}
        disabled={busy !== null || left <= 0 || blocked !== null}
        onPress={block}
      />
      {blocked !== null && (
        <Notice tone="orange" text={t('mobile.mfg4.trace.blocked_result', { qty: serverQty(blocked) })} />
      )}
      {customers && <Text style={kit.muted}>{t('mobile.mfg4.trace.customers_to_call', { n: customers.length })}</Text>}
      {customers?.length === 0 && <Nothing text={t('mobile.mfg4.trace.no_sales')} />}
      {customers?.map(({ customer, phone, qty }, i) => (
        <InnerRow
          key={`${i} ${customer}`}
          first={i === 0}
          title={customer ?? t('mobile.mfg4.trace.walk_in')}
          sub={phone || NONE}
          value={serverQty(qty)}
          onPress={phone ? () => openLink(telUrl(phone)) : undefined}
        />
      ))}
    </Panel>
  );
}
