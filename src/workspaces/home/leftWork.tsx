import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { getProducts } from '@/core/catalog';
import { canDiscardAll, dropJob, type LeftWork, leftBy, leftByOthers, type OutboxJob } from '@/core/outbox';
import { useAuthStore } from '@/core/session';
import { useSyncStore } from '@/core/syncStore';
import { BottomSheet } from '@/ui/bottomSheet';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { fmtDateTime, money, serverQty } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { tellJob } from '@/ui/toldJobs';
import { useFresh } from '@/ui/useFresh';
import { useRowAction } from '@/ui/useRecord';
import { ALL_WRITES } from '../unsent';

/** Tells whose work is on this phone besides the user's own, and shows it. */
export function LeftByOthers() {
  const { t } = useTranslation();
  // Right after signing in the phone may still hold another company's data.
  const watch = useSyncStore((s) => `${s.pendingCount} ${s.lastCatalogSyncAt}`);
  const { data: left, reload } = useFresh(leftByOthers, { watch });
  const [open, setOpen] = useState<string | null>(null);
  const nameOf = ({ name }: LeftWork) => name ?? t('mobile.ui.left_somebody');
  const shown = left?.find(({ author }) => author === open);
  return (
    <>
      {left?.map((one) => (
        <Notice
          key={one.author}
          tone="orange"
          icon="account-clock-outline"
          text={t('mobile.ui.left_by', { name: nameOf(one) })}
          onPress={() => setOpen(one.author)}
        />
      ))}
      <BottomSheet visible={shown !== undefined} title={shown && nameOf(shown)} onClose={() => setOpen(null)}>
        {shown && <Jobs author={shown.author} onDiscarded={() => reload()} />}
      </BottomSheet>
    </>
  );
}

type Goods = { product_id: string; qty: string | number; unit_price: string | number };
const goodsOf = ({ payload }: OutboxJob): Goods[] => JSON.parse(payload).lines ?? [];

/** The jobs, and the names of the products in them. */
async function load(author: string) {
  const jobs = await leftBy(author);
  const products = await getProducts(jobs.flatMap((job) => goodsOf(job).map((line) => line.product_id)));
  return { jobs, names: new Map(products.map(({ id, name_az }) => [id, name_az])) };
}

function Jobs({ author, onDiscarded }: { author: string; onDiscarded: () => void }) {
  const { t } = useTranslation();
  const { data, error, reload } = useFresh(() => load(author), { question: author });
  return (
    <>
      <Text style={kit.muted}>{t('mobile.ui.left_hint')}</Text>
      {error && <ErrorLine text={error} />}
      {data?.jobs.map((job) => (
        <Job key={job.id} job={job} names={data.names} reload={reload} onDiscarded={onDiscarded} />
      ))}
    </>
  );
}

type JobProps = {
  job: OutboxJob;
  /** Of the products in it, by id. */
  names: ReadonlyMap<string, string>;
  reload: () => Promise<void>;
  onDiscarded: () => void;
};

function Job({ job, names, reload, onDiscarded }: JobProps) {
  const { t } = useTranslation();
  const mayDiscard = canDiscardAll(useAuthStore((s) => s.claims));
  const { busy, act } = useRowAction(reload, { title: t('common.error'), row: job });
  const { title, reason, more = [] } = tellJob(ALL_WRITES, job);
  const goods = goodsOf(job).map(
    (line) => `${names.get(line.product_id) ?? line.product_id}: ${serverQty(line.qty)} × ${money(line.unit_price)}`,
  );
  const discard = async () => {
    const sure = await ask({
      title: t('mobile.ui.left_discard_ask'),
      message: t('mobile.ui.left_discard_hint'),
      yes: t('mobile.ui.left_discard'),
      danger: true,
    });
    if (sure) await act('discard', () => dropJob(job.id), onDiscarded);
  };
  return (
    <Panel gap={3}>
      <Text style={kit.strong}>{title}</Text>
      {[fmtDateTime(job.created_at), ...goods, ...more].map(
        (line, i) =>
          line && (
            <Text key={i} style={kit.muted} selectable>
              {line}
            </Text>
          ),
      )}
      {job.status === 'failed' && <Text style={kit.error}>{reason}</Text>}
      {mayDiscard && (
        <View style={s.discard}>
          <Button
            size="s"
            look="line"
            tone="red"
            label={t('mobile.ui.left_discard')}
            busy={busy !== null}
            onPress={discard}
          />
        </View>
      )}
    </Panel>
  );
}

const s = StyleSheet.create({ discard: { alignItems: 'flex-start', paddingTop: 4 } });
