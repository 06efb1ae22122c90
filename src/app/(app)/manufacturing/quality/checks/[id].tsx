import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { Locked } from '@/ui/formScreen';
import { MineAgain } from '@/ui/mineAgain';
import { Notice } from '@/ui/notice';
import { sendDec } from '@/ui/numbers';
import { RecordPage } from '@/ui/recordPage';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { mfgErr } from '@/workspaces/manufacturing/errors';
import { CheckFacts, DecisionFacts } from '@/workspaces/manufacturing/quality/checkFacts';
import { type CheckForm, isUnreadable, START, toForm, toRecord } from '@/workspaces/manufacturing/quality/checkForm';
import { DecisionFields } from '@/workspaces/manufacturing/quality/decisionFields';
import { Measurements } from '@/workspaces/manufacturing/quality/measurements';
import { specBody } from '@/workspaces/manufacturing/quality/specs';
import {
  type Decision,
  decideCheck,
  fetchQualityCheck,
  saveCheckDraft,
} from '@/workspaces/manufacturing/qualityChecks';

export default function QualityCheckScreen() {
  const { id = '' } = useParams<{ id?: string }>();
  return <Check key={id} id={id} />;
}

/** One inspection: what was measured, and what is decided by it. */
function Check({ id }: { id: string }) {
  const { t } = useTranslation();
  const decides = useAuthStore(({ claims }) => hasPerm(claims, 'manufacturing.quality', 'manufacturing.shopfloor'));
  const [saved, setSaved] = useState(false);
  const record = useForm(() => fetchQualityCheck(id), toForm, START, {
    focus: true,
    errorText: mfgErr,
    terms: ({ result, measurements, qty, photo_count, note }) => ({ result, measurements, qty, photo_count, note }),
    rows: { added: specBody },
  });
  const { data, form } = record;
  useHeader({ title: data?.check_no ?? t('mobile.mfg2.qual.tab_checks') });
  const set = (change: Partial<CheckForm>) => {
    setSaved(false);
    record.set(change);
  };
  const isReady = (fails: boolean) => {
    setSaved(false);
    if (!isUnreadable(form, fails)) return true;
    record.refuse(t('mobile.crm2.bad_number'));
    return false;
  };
  const decide = async (result: Decision) => {
    if (!isReady(result === 'fail')) return;
    const fail = { rejected_qty: sendDec(form.rejected_qty), ncr_title: form.ncr_title.trim() || null };
    await record.act(result, (now) => decideCheck(id, result, toRecord(now, form), fail), record.reset);
  };
  const keep = async () => {
    if (!isReady(false)) return;
    const { rejected_qty, ncr_title } = form; // these are no part of a draft
    await record.act(
      'draft',
      (now) => saveCheckDraft(id, toRecord(now, form)),
      () => {
        record.reset();
        record.set({ rejected_qty, ncr_title });
        setSaved(true);
      },
    );
  };
  return (
    <RecordPage record={record}>
      {(check) => {
        const isOpen = check.result === 'pending';
        return (
          <>
            {saved && <Notice tone="green" text={t('mobile.mfg2.w3.saved')} onClose={() => setSaved(false)} />}
            <MineAgain record={record} />
            <CheckFacts check={check} />
            {!isOpen && <DecisionFacts check={check} />}
            <Locked on={record.sending}>
              <Measurements check={check} form={isOpen ? form : START} set={set} readOnly={!isOpen || !decides} />
              {isOpen && decides && (
                <DecisionFields form={form} set={set} busy={record.busy} onDecide={decide} onKeep={keep} />
              )}
            </Locked>
            {isOpen && !decides && <Notice tone="grey" text={t('mobile.mfg2.errors.missing_permission')} />}
          </>
        );
      }}
    </RecordPage>
  );
}
