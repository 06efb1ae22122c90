import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { ApiError } from '@/core/api';
import type { PickedFile } from '@/core/files';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ask, tell } from '@/ui/dialog';
import { Field } from '@/ui/form';
import { fmtDateTime } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { Group } from '@/ui/groupedList';
import { Icon } from '@/ui/icon';
import { InnerRow } from '@/ui/innerRow';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { Pill, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useFresh } from '@/ui/useFresh';
import {
  type ArchiveBatch,
  type ArchiveImportResult,
  deleteArchiveBatch,
  fetchArchiveBatches,
} from '@/workspaces/archive/archive';
import { RefusalCard, ResultCard } from '@/workspaces/archive/import/outcome';
import { chooseFile, type ImportRefusal, refusalOf, sendImport } from '@/workspaces/archive/import/send';
import { batchStatus } from '@/workspaces/archive/kit';

export default function ArchiveImportScreen() {
  const { t } = useTranslation();
  const allowed = useAuthStore((session) => hasPerm(session.claims, 'admin.settings'));
  return allowed ? <Import /> : <PageState error={t('mobile.arch3.no_permission')} />;
}

type Outcome = { result?: ArchiveImportResult; refusal?: ImportRefusal };

function Import() {
  const { t } = useTranslation();
  const [file, setFile] = useState<PickedFile | null>(null);
  const [source, setSource] = useState('');
  const [{ result, refusal }, setOutcome] = useState<Outcome>({});
  const batches = useFresh(fetchArchiveBatches);
  const { busy, run } = useAction();

  const pick = async () => {
    const picked = await chooseFile();
    if (!picked) return;
    setFile(picked);
    setOutcome({});
  };
  const send = async (dryRun: boolean) => {
    if (!file) return;
    await run('import', async () => {
      setOutcome({});
      try {
        setOutcome({ result: await sendImport(file, dryRun, source) });
      } catch (e) {
        setOutcome({ refusal: refusalOf(e) });
      }
      if (!dryRun) batches.reload(); // after a lost answer too: the documents may be there
    });
  };
  const rollBack = (batch: ArchiveBatch) =>
    run('rollback', async () => {
      try {
        const { deleted } = await deleteArchiveBatch(batch.id);
        tell(t('mobile.arch3.rolled_back', { count: deleted }));
      } catch (e) {
        const later = e instanceof ApiError && e.code === 'batch_has_later_versions';
        tell(
          t('mobile.mgmt.delete_failed'),
          later ? t('mobile.arch3.later_versions') : e instanceof ApiError ? e.message : undefined,
        );
      }
      batches.reload();
    });
  return (
    <PageScroll
      refreshing={batches.refreshing}
      onRefresh={() => batches.reload(true)}
      foot={
        <FooterButton
          label={t('mobile.arch3.run')}
          disabled={!file}
          busy={busy !== null}
          onPress={() => send(false)}
          secondaryLabel={t('mobile.arch3.dry_run')}
          onSecondary={() => (file ? send(true) : pick())}
        />
      }
    >
      <Panel>
        <Text style={kit.text}>{t('mobile.arch3.import_intro')}</Text>
        <Text style={kit.muted}>{t('mobile.arch3.import_format')}</Text>
        <Tap onPress={pick} disabled={busy !== null} style={s.file}>
          <Icon name="file-upload-outline" size={26} color={colors.primary} />
          <View style={kit.fill}>
            <Text style={kit.strong} numberOfLines={2}>
              {file?.name ?? t('mobile.arch3.pick_file')}
            </Text>
            {!!file?.size && <Text style={kit.muted}>{`${Math.ceil(file.size / 1024)} KB`}</Text>}
          </View>
        </Tap>
        <Field
          label={t('mobile.arch3.source')}
          placeholder="legacy-pos"
          maxLength={80}
          autoCapitalize="none"
          value={source}
          onChangeText={setSource}
        />
        {busy === 'import' && <Text style={kit.muted}>{t('mobile.arch3.working')}</Text>}
      </Panel>
      {refusal && <RefusalCard refusal={refusal} />}
      {result && <ResultCard result={result} />}
      <SectionLabel>{t('mobile.arch3.batches')}</SectionLabel>
      {batches.error && batches.data && <Text style={kit.error}>{batches.error}</Text>}
      {batches.data ? (
        <Batches batches={batches.data} busy={busy !== null} onRollBack={rollBack} />
      ) : (
        <PageState inline error={batches.error} onRetry={() => batches.reload()} />
      )}
    </PageScroll>
  );
}

type BatchesProps = { batches: ArchiveBatch[]; busy: boolean; onRollBack: (batch: ArchiveBatch) => void };

function Batches({ batches, busy, onRollBack }: BatchesProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const owner = useAuthStore((session) => session.claims?.role === 'owner');
  if (batches.length === 0) return <Text style={kit.muted}>{t('mobile.arch3.no_batches')}</Text>;
  const rollBack = async (batch: ArchiveBatch) => {
    const sure = await ask({
      title: t('mobile.arch3.rollback'),
      message: t('mobile.arch3.confirm_rollback', { count: batch.documents }),
      yes: t('mobile.arch3.rollback_yes'),
      danger: true,
    });
    if (sure) onRollBack(batch);
  };
  return (
    <Group>
      {batches.map((batch, i) => (
        <View key={batch.id} style={i > 0 && kit.divided}>
          <InnerRow
            first
            title={batch.source || '—'}
            sub={fmtDateTime(batch.created_at)}
            right={<Pill tone={batch.status === 'done' ? 'green' : 'grey'} label={batchStatus(batch.status)} />}
            onPress={() => router.navigate({ pathname: '/archive', params: { batch_id: batch.id } })}
          >
            <Text style={kit.muted}>
              {t('mobile.arch3.batch_counts', {
                documents: batch.documents,
                inserted: batch.counts?.inserted ?? 0,
                updated: batch.counts?.updated ?? 0,
              })}
            </Text>
          </InnerRow>
          {owner && batch.status === 'done' && batch.documents > 0 && (
            <Button
              look="line"
              tone="red"
              size="s"
              label={t('mobile.arch3.rollback')}
              disabled={busy}
              onPress={() => rollBack(batch)}
              style={s.rollback}
            />
          )}
        </View>
      ))}
    </Group>
  );
}

const s = StyleSheet.create({
  file: {
    ...kit.row,
    padding: 14,
    borderRadius: 12,
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: colors.primary,
  },
  rollback: { alignSelf: 'flex-end', marginBottom: 10 },
});
