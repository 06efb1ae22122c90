import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import type { PickedFile } from '@/core/files';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ask, tell } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { errorText } from '@/ui/errors';
import { Field } from '@/ui/form';
import { fmtDateTime, kb } from '@/ui/format';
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
import { useRecord, useRowAction } from '@/ui/useRecord';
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
  const batches = useRecord(fetchArchiveBatches);
  const { busy } = batches;
  const stored = result && batches.data?.find(({ id }) => id === result.batch_id);

  const pick = async () => {
    const picked = await chooseFile();
    if (!picked) return;
    setFile(picked);
    setOutcome({});
  };
  const send = async (dryRun: boolean) => {
    if (!file) return;
    setOutcome({});
    const sendFile = async (): Promise<Outcome> => {
      try {
        return { result: await sendImport(file, dryRun, source) };
      } catch (e) {
        return { refusal: refusalOf(e) };
      }
    };
    await batches.act('import', sendFile, setOutcome);
  };
  return (
    <PageScroll
      refreshing={batches.refreshing}
      onRefresh={() => batches.reload(true)}
      foot={
        <>
          {batches.refusal && (
            <View style={s.refusal}>
              <ErrorLine text={batches.refusal} />
            </View>
          )}
          <FooterButton
            label={t('mobile.arch3.run')}
            disabled={!file}
            busy={busy !== null}
            onPress={() => send(false)}
            secondaryLabel={t('mobile.arch3.dry_run')}
            onSecondary={() => (file ? send(true) : pick())}
          />
        </>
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
            {!!file?.size && <Text style={kit.muted}>{kb(file.size)}</Text>}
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
      {result && <ResultCard result={result} rolledBack={stored?.status === 'rolled_back'} />}
      <SectionLabel>{t('mobile.arch3.batches')}</SectionLabel>
      {batches.error && batches.data && <Text style={kit.error}>{batches.error}</Text>}
      {batches.data ? (
        <Batches batches={batches.data} reload={batches.reload} />
      ) : (
        <PageState inline error={batches.error} onRetry={() => batches.reload()} />
      )}
    </PageScroll>
  );
}

type BatchesProps = { batches: ArchiveBatch[]; reload: () => unknown };

function Batches({ batches, reload }: BatchesProps) {
  const { t } = useTranslation();
  if (batches.length === 0) return <Text style={kit.muted}>{t('mobile.arch3.no_batches')}</Text>;
  return (
    <Group>
      {batches.map((batch, i) => (
        <Batch key={batch.id} batch={batch} first={i === 0} reload={reload} />
      ))}
    </Group>
  );
}

const notRolledBack = (e: unknown) =>
  errorText(e, {
    keys: (code) => (code === 'batch_has_later_versions' ? ['mobile.arch3.later_versions'] : []),
    none: 'mobile.mgmt.delete_failed',
  });

function Batch({ batch, first, reload }: { batch: ArchiveBatch; first: boolean; reload: () => unknown }) {
  const { t } = useTranslation();
  const router = useRouter();
  const owner = useAuthStore((session) => session.claims?.role === 'owner');
  const { busy, act } = useRowAction(reload, {
    title: t('mobile.arch3.rollback'),
    errorText: notRolledBack,
    row: batch,
  });
  const rollBack = async () => {
    const sure = await ask({
      title: t('mobile.arch3.rollback'),
      message: t('mobile.arch3.confirm_rollback', { count: batch.documents }),
      yes: t('mobile.arch3.rollback_yes'),
      danger: true,
    });
    if (!sure) return;
    await act(
      'rollback',
      () => deleteArchiveBatch(batch.id),
      ({ deleted = batch.documents }) => tell(t('mobile.arch3.rolled_back', { count: deleted })),
    );
  };
  return (
    <View style={!first && kit.divided}>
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
          busy={busy !== null}
          onPress={rollBack}
          style={s.rollback}
        />
      )}
    </View>
  );
}

const s = StyleSheet.create({
  refusal: { paddingHorizontal: 16, paddingVertical: 8 },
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
