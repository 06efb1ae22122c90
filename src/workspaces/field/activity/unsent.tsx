import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { dropJob, type Kept, type OutboxJob, readRefused, retryJob } from '@/core/outbox';
import { drainOutbox } from '@/core/sync';
import { refreshSyncCounts } from '@/core/syncStore';
import { codeText } from '@/i18n/codeText';
import { BottomSheet } from '@/ui/bottomSheet';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { fmtDateTime, fmtTime, joined, money } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { ListRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import { Unsent } from '@/ui/unsent';
import { useAction } from '@/ui/useAction';
import { useAnswer } from '@/ui/useAnswer';
import { useUnsentJobs } from '@/ui/useUnsentJobs';
import { keptSummary } from '@/workspaces/customers/summary';
import type { FieldPayment } from '../payments';

/** The payments that lie on this phone, the newest first. */
export const useUnsentPayments = () => useUnsentJobs('field_payment');

function paymentOf({ payload }: OutboxJob): Partial<FieldPayment> & { kept?: Kept } {
  try {
    return JSON.parse(payload) ?? {};
  } catch {
    return {};
  }
}

/** Why the server did not take it. */
function reasonOf({ last_error }: OutboxJob): string {
  const told = readRefused(last_error ?? '');
  return typeof told === 'string' ? told : told.code;
}

/** Payments that wait for a network or were refused; nothing when there are none. */
export function UnsentPayments({ jobs }: { jobs: OutboxJob[] }) {
  const { t } = useTranslation();
  const [open, setOpen] = useState<string | null>(null);
  const chosen = jobs.find((job) => job.id === open && job.status === 'failed');
  if (jobs.length === 0) return null;
  return (
    <View style={s.block}>
      <Text style={[kit.muted, s.note]}>{t('mobile.activity.offline_note', { n: jobs.length })}</Text>
      {jobs.map((job) => {
        const refused = job.status === 'failed';
        const { amount, kept } = paymentOf(job);
        return (
          <ListRow
            key={job.id}
            icon={refused ? 'cloud-alert-outline' : 'cloud-upload-outline'}
            tint={refused ? 'red' : 'blue'}
            title={t('mobile.activity.offline_pay')}
            subtitle={joined(kept?.about, fmtTime(job.created_at), refused && reasonOf(job))}
            subLines={4}
            value={money(numberOf(amount))}
            badge={
              refused
                ? { label: t('mobile.activity.s_rejected'), tone: 'red' }
                : { label: t('mobile.activity.s_unsent'), tone: 'blue' }
            }
            onPress={refused ? () => setOpen(job.id) : undefined}
          />
        );
      })}
      <BottomSheet visible={chosen !== undefined} title={t('mobile.activity.refused')} onClose={() => setOpen(null)}>
        {chosen && <Refused job={chosen} onDone={() => setOpen(null)} />}
      </BottomSheet>
    </View>
  );
}

/** What can become of a refused payment: another try, or nothing. */
function Refused({ job, onDone }: { job: OutboxJob; onDone: () => void }) {
  const { t } = useTranslation();
  const { busy, error, run } = useAction();
  const { customer_id = '', amount, method, note, taken_at, kept } = paymentOf(job);
  const customer = useAnswer(() => keptSummary(customer_id), customer_id || null, { wait: 0 }).data?.customer;
  const resend = () =>
    run('resend', async () => {
      await retryJob(job.id);
      onDone();
      drainOutbox().catch(() => {}); // without a network it goes later
    });
  const discard = async () => {
    const sure = await ask({
      title: t('mobile.activity.discard_ask'),
      message: t('mobile.activity.discard_hint'),
      yes: t('mobile.activity.discard'),
      danger: true,
    });
    if (!sure) return;
    await run('discard', async () => {
      await dropJob(job.id);
      onDone();
      await refreshSyncCounts();
    });
  };
  return (
    <>
      <Notice tone="red" icon="cloud-alert-outline" text={reasonOf(job)} />
      <View style={s.facts}>
        <Pair label={t('mobile.field.customer')} value={kept?.about || customer?.name || customer?.phone} none="hide" />
        <Pair
          label={codeText('dist.method.', method ?? '', t('mobile.activity.k_payment'))}
          value={money(numberOf(amount))}
          bold="both"
        />
        <Pair label={t('mobile.activity.taken_at')} value={fmtDateTime(taken_at ?? job.created_at)} />
        <Pair label={t('mobile.field.note')} value={note} none="hide" />
      </View>
      <Text style={kit.muted}>{t('mobile.activity.refused_hint')}</Text>
      {error && <ErrorLine text={error} />}
      <Button label={t('mobile.activity.resend')} icon="refresh" busy={busy === 'resend'} onPress={resend} />
      <Button
        label={t('mobile.activity.discard')}
        icon="trash-can-outline"
        look="line"
        tone="red"
        busy={busy === 'discard'}
        onPress={discard}
      />
    </>
  );
}

/** For the agent's home: money in his pocket that is in no books. */
export function RefusedPayments() {
  const { t } = useTranslation();
  const router = useRouter();
  const refused = useUnsentPayments().filter((job) => job.status === 'failed');
  if (refused.length === 0) return null;
  return (
    <Unsent
      title={t('mobile.activity.refused_n', { n: refused.length })}
      text={reasonOf(refused[0])}
      action={{
        label: t('mobile.activity.see_payments'),
        onPress: () => router.navigate('/field/activity?type=payment'),
      }}
    />
  );
}

const s = StyleSheet.create({
  block: { gap: 8, padding: 10, borderRadius: 18, backgroundColor: TINT.blue.bg },
  note: { color: TINT.blue.fg },
  facts: { gap: 6 },
});
