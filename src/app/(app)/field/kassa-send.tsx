import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { Field, FormSection } from '@/ui/form';
import { money } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { MoneyField } from '@/ui/numberField';
import { isBadMoney, numberOf } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts } from '@/ui/theme';
import { RadioMark } from '@/ui/tickBox';
import { useRecord } from '@/ui/useRecord';
import { fetchMyKassa, sendCash, xferErr } from '@/workspaces/field/kassa';
import { onlyKassa, readAmount, sortedTargets, type Target } from '@/workspaces/field/kassa/sending';
import { SentCash, type SentCashProps } from '@/workspaces/field/kassa/sentCash';

const loadKassa = () => fetchMyKassa();

/** Sends money from the agent's kassa on to another place, where somebody has to take it. */
export default function KassaSendScreen() {
  const { t } = useTranslation();
  const record = useRecord(loadKassa, { focus: false, stays: true, errorText: xferErr });
  const { data, refuse } = record;
  const [chosen, setChosen] = useState<string | null>(null);
  const [amount, setAmount] = useState('');
  const [note, setNote] = useState('');
  const [sent, setSent] = useState<SentCashProps | null>(null);
  useEffect(() => sendCash.prepare('kassa'), []);

  if (sent) return <SentCash {...sent} />;
  if (!data) return <PageState error={record.error} onRetry={() => record.reload()} />;
  const { kassa, targets } = data;
  if (!kassa) return <PageState error={t('mobile.xfer.no_kassa')} />;

  const free = numberOf(kassa.available);
  const target = targets.find(({ id }) => id === (chosen ?? onlyKassa(targets)));
  const send = () => {
    if (!target) return refuse(t('mobile.xfer.pick_target'));
    if (isBadMoney(amount)) return refuse(t('mobile.crm2.bad_number'));
    const read = readAmount(amount, free);
    if ('fault' in read) return refuse(t(`mobile.xfer.err.${read.fault}`, { available: free.toFixed(2) }));
    const input = { to_location_id: target.id, amount: read.amount.toFixed(2), note: note.trim() || null };
    return record.act(
      'send',
      () => sendCash(input),
      ({ id }) => {
        const created_at = new Date().toISOString();
        setSent({ id, amount: read.amount, from: kassa, to: target, left: free - read.amount, created_at });
      },
    );
  };
  return (
    <FormScreen saveLabel={t('mobile.xfer.send')} onSave={send} record={record}>
      <Panel gap={4}>
        <Text style={kit.muted}>{t('mobile.xfer.from')}</Text>
        <Text style={kit.heading}>{kassa.name}</Text>
        <Text style={kit.text}>{t('mobile.xfer.free', { amount: money(free) })}</Text>
      </Panel>
      <FormSection title={t('mobile.xfer.which_kassa')}>
        {targets.length === 0 && <Text style={kit.muted}>{t('mobile.xfer.no_targets')}</Text>}
        {sortedTargets(targets).map((one) => (
          <TargetRow key={one.id} target={one} on={one === target} onPress={() => setChosen(one.id)} />
        ))}
      </FormSection>
      <FormSection title={t('mobile.xfer.amount')}>
        <MoneyField
          accessibilityLabel={t('mobile.xfer.amount')}
          placeholder="0,00"
          value={amount}
          onChange={setAmount}
          style={s.amount}
        />
        <Button
          label={t('mobile.xfer.send_all')}
          look="soft"
          size="s"
          onPress={() => setAmount(free.toFixed(2))}
          style={s.all}
        />
        <Field
          label={t('mobile.xfer.note')}
          placeholder={t('mobile.xfer.note_ph')}
          value={note}
          onChangeText={setNote}
        />
      </FormSection>
    </FormScreen>
  );
}

function TargetRow({ target, on, onPress }: { target: Target; on: boolean; onPress: () => void }) {
  return (
    <Tap role="radio" on={on} onPress={onPress} style={[kit.row, s.target, on && s.chosen]}>
      <RadioMark on={on} />
      <View style={kit.fill}>
        <Text style={kit.strong} numberOfLines={1}>
          {target.name}
        </Text>
        <Text style={kit.muted}>{codeText('mobile.xfer.group_', target.group)}</Text>
      </View>
    </Tap>
  );
}

const s = StyleSheet.create({
  amount: { ...fonts.display, minHeight: 60, fontSize: 28 },
  all: { alignSelf: 'flex-start' },
  target: {
    minHeight: 56,
    paddingHorizontal: 12,
    paddingVertical: 8,
    borderWidth: 1,
    borderColor: colors.border,
    borderRadius: 14,
  },
  chosen: { borderColor: colors.primary },
});
