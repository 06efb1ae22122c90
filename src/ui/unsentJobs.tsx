import { router, usePathname } from 'expo-router';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { dropJob, type OutboxJob, retryJob, stuckJobs } from '@/core/outbox';
import { drainOutbox, syncNow } from '@/core/sync';
import { refreshSyncCounts, useSyncStore } from '@/core/syncStore';
import { Button } from './button';
import { ask } from './dialog';
import { kit } from './styles';

import { TINT } from './theme';
import { type Kinds, tellJob } from './toldJobs';
import { Unsent } from './unsent';

const SHOWN = 2;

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
  const here = usePathname();
  const jobs = useStuckJobs(kinds);
  if (jobs.length === 0) return null;
  const told = jobs.map((job) => tellJob(kinds, job));
  const forget = (id: string) => dropJob(id).then(refreshSyncCounts);
  /** For what has been entered anew: sent again it would be booked twice. */
  const discard = async (id: string) => {
    const yes = t('mobile.ui.left_discard');
    const message = t('mobile.ui.left_discard_hint');
    if (await ask({ title: t('mobile.ui.left_discard_ask'), message, yes, danger: true })) await forget(id);
  };
  const tryAgain = { label: t('mobile.mgmt.sync_now'), icon: 'refresh', onPress: syncNow } as const;
  return (
    <Unsent
      title={t('mobile.ui.unsent')}
      action={online && told.some(({ isOver, maybe }) => !isOver && !maybe) ? tryAgain : undefined}
    >
      {told.slice(0, SHOWN).map(({ id, title, reason, maybe, isOver, isRefused, action }) => (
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
          {isRefused && !isOver && !maybe && (
            <Button {...LINE} label={t('mobile.ui.left_discard')} onPress={() => discard(id)} />
          )}
          {action && action.opens !== here && (
            <Button {...LINE} label={action.label} onPress={() => router.navigate(action.opens)} />
          )}
        </View>
      ))}
      {told.length > SHOWN && <Text style={s.text}>{t('mobile.ui.unsent_more', { n: told.length - SHOWN })}</Text>}
    </Unsent>
  );
}

const LINE = { size: 's', look: 'line', tone: 'red' } as const;

const ink = { color: TINT.red.fg };
const s = StyleSheet.create({
  job: { gap: 2 },
  name: { ...kit.strong, ...ink },
  text: { ...kit.muted, ...ink },
});
