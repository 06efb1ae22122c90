import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { Field } from '@/ui/form';
import { fmtDate, joined } from '@/ui/format';
import { Locked } from '@/ui/formScreen';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { type Tone, toneOf } from '@/ui/theme';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { fetchFaAsset } from '@/workspaces/assets/assets';
import { type Disposal, decideFaDisposal, fetchFaDisposal } from '@/workspaces/assets/disposals';
import { faErr } from '@/workspaces/assets/errors';
import { EntryLink, GainLine } from '@/workspaces/assets/kit';
import { amt, cardPath, disposalKindText, disposalStatusText, settlementText } from '@/workspaces/assets/texts';

const TONES: Record<Disposal['status'], Tone> = { posted: 'green', pending: 'orange', rejected: 'grey' };

async function load(id: string) {
  const disposal = await fetchFaDisposal(id);
  const { asset_no, name } = await fetchFaAsset(disposal.asset_id);
  return { disposal, asset_no, name };
}
type Loaded = Awaited<ReturnType<typeof load>>;

export default function DisposalScreen() {
  const { id = '' } = useParams();
  return <DisposalCard key={id} id={id} />;
}

/** How an asset has left, or is to leave once the owner agrees. */
function DisposalCard({ id }: { id: string }) {
  const { t } = useTranslation();
  const [note, setNote] = useState('');
  const record = useRecord(() => load(id), {
    errorText: faErr,
    title: t('mobile.mgmt.save_failed'),
    terms: ({ disposal: { status, kind, date, customer, settlement, ...one } }) => [
      ...[status, kind, date, customer, settlement],
      ...[one.amount_incl_vat, one.vat, one.nbv, one.gain_loss],
    ],
  });
  const { data, busy, act, setData } = record;
  useHeader({ title: data?.disposal.doc_no ?? '' });

  const decide = async ({ disposal, ...asset }: Loaded, approve: boolean) => {
    const label = t(approve ? 'mobile.fa3.approve' : 'mobile.fa3.reject');
    const message = joined(disposal.doc_no, asset.asset_no);
    if (!(await ask({ title: label, message, yes: label, danger: !approve }))) return;
    await act(
      approve ? 'approve' : 'reject',
      () => decideFaDisposal(id, approve, note.trim() || null),
      (decided) => setData({ ...asset, disposal: decided }),
    );
  };
  return (
    <RecordPage record={record}>
      {(now) => (
        <>
          <Facts {...now} />
          {now.disposal.status === 'pending' && (
            <Panel title={t('mobile.fa3.approval')}>
              <Text style={kit.text}>
                {t(now.disposal.can_decide ? 'mobile.fa3.approval_owner' : 'mobile.fa3.approval_wait')}
              </Text>
              {now.disposal.can_decide && (
                <>
                  <Locked on={record.sending}>
                    <Field multiline label={t('mobile.fa3.note')} value={note} onChangeText={setNote} />
                  </Locked>
                  <View style={kit.wrap}>
                    <Button
                      icon="check"
                      label={t('mobile.fa3.approve')}
                      busy={busy === 'approve'}
                      onPress={() => decide(now, true)}
                    />
                    <Button
                      look="line"
                      tone="red"
                      icon="close"
                      label={t('mobile.fa3.reject')}
                      busy={busy === 'reject'}
                      onPress={() => decide(now, false)}
                    />
                  </View>
                </>
              )}
            </Panel>
          )}
        </>
      )}
    </RecordPage>
  );
}

function Facts({ disposal, asset_no, name }: Loaded) {
  const { t } = useTranslation();
  const router = useRouter();
  const { kind, doc_no, status, settlement, depreciation_entry_id, journal_entry_id } = disposal;
  return (
    <Panel
      title={joined(disposalKindText(kind), doc_no)}
      right={<Pill tone={toneOf(TONES, status)} label={disposalStatusText(status)} />}
    >
      <Tap role="link" onPress={() => router.navigate(cardPath(disposal.asset_id))}>
        <Text style={kit.link}>{joined(asset_no, name)}</Text>
      </Tap>
      <Pair label={t('mobile.fa3.date')} value={fmtDate(disposal.date)} />
      {kind === 'sale' && (
        <>
          <Pair none="—" label={t('mobile.fa3.customer')} value={disposal.customer} />
          <Pair none="—" label={t('mobile.fa3.settlement')} value={settlement && settlementText(settlement)} />
          <Pair label={t('mobile.fa3.sale_amount')} value={amt(disposal.amount_incl_vat)} />
          <Pair label={t('mobile.fa3.vat_18')} value={amt(disposal.vat)} />
        </>
      )}
      <Pair label={t('mobile.fa3.cost')} value={amt(disposal.cost)} />
      <Pair label={t('mobile.fa3.accumulated')} value={amt(disposal.accumulated)} />
      <Pair bold="both" label={t('mobile.fa3.nbv')} value={amt(disposal.nbv)} />
      <GainLine value={disposal.gain_loss} />
      {disposal.note && <Text style={kit.muted}>{disposal.note}</Text>}
      {depreciation_entry_id && <EntryLink label={t('mobile.fa3.catch_up_entry')} id={depreciation_entry_id} />}
      {journal_entry_id && <EntryLink label={t('mobile.fa3.disposal_entry')} id={journal_entry_id} />}
    </Panel>
  );
}
