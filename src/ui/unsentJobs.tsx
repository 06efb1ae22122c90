import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import type { Amount } from '@/core/amount';
import { dropJob, MAYBE_BOOKED, type OutboxJob, type Refused, readRefused, retryJob, stuckJobs } from '@/core/outbox';
import { drainOutbox, syncNow } from '@/core/sync';
import { refreshSyncCounts, useSyncStore } from '@/core/syncStore';
import { i18n } from '@/i18n/i18n';
import { Button } from './button';
import { joined, money, unbroken } from './format';
import { kit } from './styles';
import type { Press } from './tap';
import { TINT } from './theme';
import { Unsent } from './unsent';

/** What a queued write says of itself when the server has not taken it. */
export type Told = {
  /** What it is, such as "Satış". */
  name: string;
  sum?: Amount | null;
  /** Why, where the server's own words don't do. */
  reason?: string;
  /** What else has to be known to enter it by hand. */
  more?: (string | false | null | undefined)[];
  /** Once refused, it would be refused again: it stays only until somebody has read of it. */
  isOver?: boolean;
  /** What else can be done about it, such as opening the order. */
  action?: { label: string; onPress: Press };
};
/** By the kind of the write. The payload is what the workspace has queued. */
export type Kinds = Record<string, (payload: never, refused: Refused) => Told>;

const SHOWN = 2;

const ownWords = (refused: Refused) => (typeof refused === 'string' ? refused : refused.code);

/** A queued write in words. */
export function tellJob(kinds: Kinds, job: OutboxJob) {
  const refused = readRefused(job.last_error ?? '');
  const { kept, ...payload } = JSON.parse(job.payload);
  const told: Told = kinds[job.kind]?.(payload as never, refused) ?? { name: i18n.t('mobile.ui.unsent_other') };
  const maybe = isMaybe(refused);
  return {
    ...told,
    id: job.id,
    isOver: told.isOver && job.status === 'failed', // what has only failed to get through still waits
    title: unbroken(joined(told.name, kept?.about, told.sum != null && money(told.sum))),
    maybe,
    reason: maybe ? i18n.t('mobile.common.booked.maybe') : (told.reason ?? ownWords(refused)),
  };
}

function useStuckJobs(kinds: Kinds) {
  const [jobs, setJobs] = useState<OutboxJob[]>([]);
  useEffect(() => {
    let newest = 0;
    const look = () => {
      const turn = ++newest;
      stuckJobs(Object.keys(kinds), useSyncStore.getState().online).then(
        (rows) => turn === newest && setJobs(rows),
        () => {},
      );
    };
    look();
    const stop = useSyncStore.subscribe(look); // it counts anew whenever a write has been queued, sent or refused
    return () => {
      newest = -1;
      stop();
    };
  }, [kinds]);
  return jobs;
}

/**
 * The work of these kinds that the server has refused, or that doesn't get through. It is in no books, so whoever did it
 * has to know.
 */
export function UnsentJobs({ kinds }: { kinds: Kinds }) {
  const { t } = useTranslation();
  const online = useSyncStore((s) => s.online);
  const jobs = useStuckJobs(kinds);
  if (jobs.length === 0) return null;
  const told = jobs.map((job) => tellJob(kinds, job));
  const forget = (id: string) => dropJob(id).then(refreshSyncCounts);
  const tryAgain = { label: t('mobile.mgmt.sync_now'), icon: 'refresh', onPress: syncNow } as const;
  return (
    <Unsent
      title={t('mobile.ui.unsent')}
      action={online && told.some(({ isOver, maybe }) => !isOver && !maybe) ? tryAgain : undefined}
    >
      {told.slice(0, SHOWN).map(({ id, title, reason, maybe, isOver, action }) => (
        <View key={id} style={s.job}>
          <Text style={s.name}>{title}</Text>
          <Text style={s.text}>{reason}</Text>
          {(isOver || maybe) && (
            <Button
              {...LINE}
              label={t(maybe ? 'mobile.ui.unsent_booked' : 'mobile.ui.ok')}
              onPress={() => forget(id)}
            />
          )}
          {maybe && (
            <Button {...LINE} label={t('mobile.ui.unsent_send')} onPress={() => retryJob(id).then(drainOutbox)} />
          )}
          {action && <Button {...LINE} {...action} />}
        </View>
      ))}
      {told.length > SHOWN && <Text style={s.text}>{t('mobile.ui.unsent_more', { n: told.length - SHOWN })}</Text>}
    </Unsent>
  );
}

const LINE = { size: 's', look: 'line', tone: 'red' } as const;
const isMaybe = (refused: Refused) => typeof refused !== 'string' && refused.code === MAYBE_BOOKED;

const ink = { color: TINT.red.fg };
const s = StyleSheet.create({
  job: { gap: 2 },
  name: { ...kit.strong, ...ink },
  text: { ...kit.muted, ...ink },
});
