import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { UnsureError } from '@/core/sendOnce';
import { ReasonSheet } from '@/ui/cards';
import { tell } from '@/ui/dialog';
import { detailOf, errorText } from '@/ui/errors';
import { FormScreen } from '@/ui/formScreen';
import { PageState } from '@/ui/pageState';
import { useAction } from '@/ui/useAction';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useStay } from '@/ui/useStay';
import { inboxChanged } from '../approvals';

// What the decisions of a manager share: each is made once and told, and then its screen is left.

type LoadedProps<T> = { load: () => Promise<T>; children: (record: T, put: (record: T) => void) => ReactNode };

/** What waits for the decision, or in its place the spinner or the error. */
export function Loaded<T>({ load, children }: LoadedProps<T>) {
  const { data, error, reload, setData } = useFresh(load, { focus: false });
  return data === null ? <PageState error={error} onRetry={async () => reload()} /> : children(data, setData);
}

type Work = () => Promise<unknown>;
const DECIDED = ['invalid_state', 'already_approved'];
/** What was sent before and got no answer has decided it, on other terms than those sent now. */
export const wasSentBefore = (e: unknown) => e instanceof UnsureError && e.reason === 'earlier';

/** `textKeys` gives the texts for the codes of refusals. */
export function useDecision(title: string, textKeys: (code: string) => string[] = () => []) {
  const { t } = useTranslation();
  useHeader({ title });
  const close = useClose('/manager/approvals');
  const [over, setOver] = useState(false);
  const action = useAction((e, name) => {
    if (wasSentBefore(e)) return t('so.aq.err_invalid_state');
    return errorText(e, {
      keys: textKeys,
      none: name === 'print' ? 'mobile.mgmt.load_failed' : 'mobile.mgmt.save_failed',
    });
  });
  useStay(action.busy !== null && action.busy !== 'print');

  const leave = (outcome: string) => {
    setOver(true);
    inboxChanged();
    tell(outcome);
    close();
  };
  const decide = async (name: string, done: string, work: Work, decided: readonly string[] = []) => {
    let outcome = done;
    const send = () =>
      work().catch((e) => {
        if (!wasSentBefore(e) && !decided.includes(String(detailOf(e).code))) throw e;
        outcome = t('so.aq.err_invalid_state');
      });
    if (await action.run(name, send)) leave(outcome);
  };
  const approve = (work: Work) => decide('approve', t('mobile.mgr.ap_approved'), work, DECIDED);
  const reject = (work: Work) => decide('reject', t('mobile.mgr.ap_rejected'), work);
  return { ...action, locked: over || action.busy !== null, approve, reject, close };
}

export type Decision = ReturnType<typeof useDecision>;
type Props = {
  decision: Decision;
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
  const { busy, error, locked } = decision;
  const save = async () => {
    const wrong = fault?.();
    if (wrong) decision.setError(wrong);
    else await decision.approve(approve);
  };
  return (
    <>
      <FormScreen
        saveLabel={approveLabel}
        onSave={save}
        saving={busy === 'approve'}
        disabled={locked}
        error={error}
        deleteLabel={t('custreq.reject')}
        deleteIcon="close-circle-outline"
        onDelete={() => setRejecting(true)}
      >
        {children}
      </FormScreen>
      <ReasonSheet
        visible={rejecting}
        title={t('custreq.reject_reason')}
        placeholder={t('custreq.reject_placeholder')}
        confirmLabel={t('custreq.reject')}
        danger
        busy={busy === 'reject'}
        onConfirm={async (reason) => {
          await decision.reject(() => reject(reason));
          setRejecting(false);
        }}
        onClose={() => busy === null && setRejecting(false)}
      />
    </>
  );
}
