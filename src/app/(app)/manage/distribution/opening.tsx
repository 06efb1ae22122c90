import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { type PickedFile, shareExcel } from '@/core/files';
import { useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { Note } from '@/ui/cards';
import { DateField } from '@/ui/dateField';
import { ask } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { errorText } from '@/ui/errors';
import { FormSection } from '@/ui/form';
import { ListFrame } from '@/ui/listFrame';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useBusinessToday } from '@/ui/useDay';
import { useRecord } from '@/ui/useRecord';
import {
  batchTitle,
  checkOpening,
  chooseOpeningFile,
  fetchOpeningBatches,
  importOpening,
  OPENING_TEMPLATE,
  type OpeningBatch,
  type OpeningImportResult,
  type OpeningRefusal,
  refusalOf,
  settleOpening,
} from '@/workspaces/distribution/opening';
import {
  BatchCard,
  ClientCard,
  Issues,
  ResultCard,
  TotalCard,
  useSummary,
} from '@/workspaces/distribution/openingCards';

export default function OpeningImport() {
  const { t } = useTranslation();
  const role = useAuthStore((session) => session.claims?.role);
  const allowed = role === 'owner' || role === 'admin';
  return allowed ? <Import /> : <PageState error={t('mobile.dist4.open.owner_only')} />;
}

/** `booked` is the batch that was found after a lost answer. */
type Outcome = { result?: OpeningImportResult; checkedOn?: string; booked?: OpeningBatch; refusal?: OpeningRefusal };

function Import() {
  const { t } = useTranslation();
  const router = useRouter();
  const summary = useSummary();
  const [file, setFile] = useState<PickedFile | null>(null);
  const [asOf, setAsOf] = useState('');
  const [{ result, checkedOn, booked, refusal }, setOutcome] = useState<Outcome>({});
  const today = useBusinessToday();
  const batches = useRecord(async () => {
    const all = await fetchOpeningBatches();
    const found = await settleOpening();
    if (found) setOutcome((now) => (now.result ? now : { booked: found.record }));
    return all;
  });
  const checking = useAction();
  const locked = checking.busy !== null || batches.busy !== null;
  const sameDay = asOf !== '' || checkedOn === today; // without a date it is the day on which it is sent
  const ready = result?.dry_run && result.ok && result.totals.placements > 0 && sameDay ? result : null;

  const refuse = (e: unknown) => setOutcome({ refusal: refusalOf(e) });
  const pick = async () => {
    const picked = await chooseOpeningFile();
    if (!picked) return;
    setFile(picked);
    setOutcome({});
  };
  const check = async () => {
    if (!file) return;
    await checking.run('check', async () => {
      setOutcome({ result, checkedOn });
      try {
        setOutcome({ result: await checkOpening(file, asOf), checkedOn: today });
      } catch (e) {
        refuse(e);
      }
    });
  };
  const commit = async () => {
    if (!file || !ready) return;
    const yes = t('mobile.dist4.open.commit');
    if (!(await ask({ title: yes, message: summary(ready), yes }))) return;
    const send = () => {
      setOutcome({});
      return importOpening(file, asOf, ready).then(
        (done) => setOutcome('dry_run' in done ? { result: done } : { booked: done }),
        refuse, // it names the rows that are wrong
      );
    };
    await batches.act('commit', send);
  };

  const head = (
    <>
      <FormSection
        icon="file-upload-outline"
        title={t('mobile.dist4.open.title')}
        subtitle={t('mobile.dist4.open.intro')}
      >
        <Note>{t('mobile.dist4.open.format')}</Note>
        <Button
          icon="file-download-outline"
          label={t('mobile.dist4.open.template')}
          look="line"
          leads
          onPress={() =>
            shareExcel(OPENING_TEMPLATE, 'consignment-opening-template').catch((e) =>
              setOutcome((now) => ({ ...now, refusal: { message: errorText(e), issues: [] } })),
            )
          }
        />
        <Button
          icon="paperclip"
          label={file?.name ?? t('mobile.dist4.open.file')}
          look="line"
          disabled={locked}
          onPress={pick}
        />
        <DateField
          sheet
          clearable
          label={t('mobile.dist4.open.as_of')}
          value={asOf}
          disabled={locked}
          onChange={(day) => {
            setAsOf(day);
            setOutcome({}); // it was checked for another day
          }}
        />
        <View style={kit.row}>
          <Button
            icon="magnify-scan"
            label={t('mobile.dist4.open.dry_run')}
            look="soft"
            size="l"
            busy={checking.busy !== null}
            disabled={!file || locked}
            onPress={check}
            style={kit.fill}
          />
          <Button
            icon="check"
            label={t('mobile.dist4.open.commit')}
            size="l"
            busy={batches.busy !== null}
            disabled={!file || !ready || locked}
            onPress={commit}
            style={kit.fill}
          />
        </View>
        {batches.refusal && <ErrorLine text={batches.refusal} />}
        {file && !ready && !locked && <Note>{t('mobile.dist4.open.commit_hint')}</Note>}
      </FormSection>
      {refusal && (
        <Panel edge={colors.danger}>
          <Text style={[kit.strong, { color: colors.danger }]} role="alert" accessibilityLiveRegion="polite">
            {refusal.message}
          </Text>
          <Issues issues={refusal.issues} />
        </Panel>
      )}
      {booked && <Panel title={t('mobile.dist4.open.done', { batch: batchTitle(booked) })} />}
      {result && <ResultCard result={result} />}
    </>
  );
  const foot = (
    <>
      {result && <TotalCard result={result} />}
      <SectionLabel>{t('mobile.dist4.open.batches')}</SectionLabel>
      {batches.data && batches.error && <Text style={kit.error}>{batches.error}</Text>}
      {!batches.data && <PageState inline error={batches.error} onRetry={() => batches.reload()} />}
      {batches.data?.length === 0 && <Text style={kit.muted}>{t('mobile.dist4.open.no_batches')}</Text>}
      {batches.data?.map((batch) => (
        <BatchCard key={batch.id} batch={batch} reload={batches.reload} />
      ))}
      <Button
        icon="storefront-outline"
        label={t('mobile.dist4.open.back')}
        look="soft"
        leads
        onPress={() => router.navigate('/manage/distribution')}
      />
    </>
  );
  return (
    <ListFrame
      items={result?.clients ?? []}
      keyOf={(client) => client.customer_id}
      row={(client) => <ClientCard client={client} />}
      empty={<View />}
      head={head}
      foot={foot}
      refreshing={batches.refreshing}
      onRefresh={() => batches.reload(true)}
    />
  );
}
