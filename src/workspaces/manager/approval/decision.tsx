import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { UnsureError } from '@/core/sendOnce';
import { tell } from '@/ui/dialog';
import { detailOf, errorText, notDone } from '@/ui/errors';
import { FormScreen } from '@/ui/formScreen';
import { PageState } from '@/ui/pageState';
import { TextSheet } from '@/ui/textSheet';
import { useClose } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useRecord } from '@/ui/useRecord';
import { inboxChanged } from '../approvals';

// What the decisions of a manager share: each is made once and told, and then its screen is left.

type Work = () => Promise<unknown>;
const DECIDED = ['invalid_state', 'already_approved'];
/** What was sent before and got no answer has decided it, on other terms than those sent now. */
const wasSentBefore = (e: unknown) => e instanceof UnsureError && e.reason === 'earlier';

type LoadedProps<T> = {
  load: () => Promise<T>;
  /** What the manager agrees to. */
  terms: (record: T) => unknown;
  /** Whether it is decided by now: then the decision itself finds out whose it was. */
  isDecided?: (record: T) => boolean;
  /** The texts for the codes of refusals. */
  textKeys?: (code: string) => string[];
  children: (record: T, acts: Acts) => ReactNode;
};
export type Acts = Omit<ReturnType<typeof useRecord>, 'data' | 'setData'>;

/** What waits for the decision, or in its place the spinner or the error. */
export function Loaded<T>({ load, terms, isDecided, textKeys, children }: LoadedProps<T>) {
  const { t } = useTranslation();
  const { data, ...acts } = useRecord(load, {
    focus: false,
    terms,
    isWanted: isDecided,
    errorText: (e, action) => {
      if (wasSentBefore(e)) return t('mobile.common.booked.first');
      return errorText(e, { keys: textKeys, none: notDone(action) });
    },
  });
  return data === null ? <PageState error={acts.error} onRetry={() => acts.reload()} /> : children(data, acts);
}

export function useDecision(acts: Acts, title: string) {
  const { t } = useTranslation();
  useHeader({ title });
  const close = useClose('/manager/approvals');
  /** Gives whether it is decided by now. */
  const decide = async (name: string, done: string, work: Work, decided: readonly string[] = []) => {
    let outcome = done;
    let isOver = false;
    const send = () =>
      work().catch((e) => {
        if (!wasSentBefore(e) && !decided.includes(String(detailOf(e).code))) throw e;
        outcome = t(wasSentBefore(e) ? 'mobile.common.booked.first' : 'so.aq.err_invalid_state');
      });
    await acts.act(name, send, () => {
      isOver = true;
      inboxChanged();
      tell(outcome);
      close();
    });
    return isOver;
  };
  const approve = (work: Work) => decide('approve', t('mobile.mgr.ap_approved'), work, DECIDED);
  const reject = (work: Work) => decide('reject', t('mobile.mgr.ap_rejected'), work);
  return { ...acts, approve, reject, close };
}

export type Decision = ReturnType<typeof useDecision>;
type Props = {
  /** With `showMine` where it has fields to type in. */
  decision: Decision & { showMine?: (() => void) | null };
  approveLabel: string;
  /** Why it can't be approved as it is. */
  fault?: () => string | null;
  approve: Work;
  reject: (reason: string) => Promise<unknown>;
  children: ReactNode;
};

/** The frame of everything that can be approved and rejected. */
export function DecisionForm({ decision, approveLabel, fault, approve, reject, children }: Props) {
  const { t } = useTranslation();
  const [rejecting, setRejecting] = useState(false);
  const { busy } = decision;
  const save = async () => {
    const wrong = fault?.();
    if (wrong) decision.refuse(wrong);
    else await decision.approve(approve);
  };
  return (
    <>
      <FormScreen
        saveLabel={approveLabel}
        onSave={save}
        record={decision}
        saving={busy === 'approve'}
        deleteLabel={t('custreq.reject')}
        deleteIcon="close-circle-outline"
        onDelete={() => setRejecting(true)}
      >
        {children}
      </FormScreen>
      <TextSheet
        visible={rejecting}
        title={t('custreq.reject_reason')}
        placeholder={t('custreq.reject_placeholder')}
        confirm={t('custreq.reject')}
        danger
        busy={busy === 'reject'}
        onSubmit={async (reason) => {
          const isOver = await decision.reject(() => reject(reason));
          setRejecting(false);
          return isOver;
        }}
        onClose={() => busy === null && setRejecting(false)}
        max={500}
        keep
      />
    </>
  );
}
