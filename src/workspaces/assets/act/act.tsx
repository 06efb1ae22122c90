import { type Href, useRouter } from 'expo-router';
import { type ComponentType, type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/ui/button';
import { DateField } from '@/ui/dateField';
import { today } from '@/ui/days';
import { ErrorLine } from '@/ui/errorLine';
import { FormSection } from '@/ui/form';
import { joined } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import type { IconName } from '@/ui/icon';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import type { Press } from '@/ui/tap';
import { useAnswer } from '@/ui/useAnswer';
import { useClose, useLeave } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useParams } from '@/ui/useParams';
import { useAnyForm } from '@/ui/useRecord';
import { type FixedAsset, fetchFaAsset } from '../assets';
import { faErr } from '../errors';
import { cardPath } from '../texts';

/*
 * What is done with an asset, from its commissioning to its end. All acts have the same frame:
 *
 *   export default actScreen(Pause);
 *   function Pause({ id }: { id: string }) {
 *     const act = useAct(id, START, toForm);
 *     const { form, set, data: asset, day } = act;
 *     …
 *     return <ActForm act={act} icon="pause" hint={…} label={…} onSave={…}><ActDate act={act} /></ActForm>;
 *   }
 */

/** The screen of an act; for another asset it begins anew. */
export const actScreen = (Act: ComponentType<{ id: string }>) =>
  function ActScreen() {
    const { id = '' } = useParams();
    return <Act key={id} id={id} />;
  };

/** What an act changes or builds on. */
const termsOf = (asset: FixedAsset) => [
  ...[asset.status, asset.quantity, asset.location_id, asset.responsible_employee_id, asset.cost_center_id],
  ...[asset.cost, asset.accumulated, asset.nbv, asset.salvage, asset.monthly],
];

type Options<F> = {
  /** What the fields start with, besides `start`. */
  toForm?: (asset: FixedAsset) => Partial<F>;
  /** The day that stands for an untouched date; today without this. */
  dayOf?: (asset: FixedAsset, today: string) => string;
  errorText?: (e: unknown) => string;
};

/** An act's form. The date is empty until somebody touches it: the form may stay open over midnight. */
export function useAct<F extends { date: string }>(
  id: string,
  start: F,
  { toForm, dayOf, errorText = faErr }: Options<F> = {},
) {
  const fill = (asset: FixedAsset): F => ({ ...start, ...toForm?.(asset) });
  const act = useAnyForm(() => fetchFaAsset(id), fill, start, {
    errorText,
    proposes: true,
    terms: (asset) => [fill(asset), termsOf(asset)],
  });
  const { data: asset, form } = act;
  const dayAt = (now: string) => form.date || (asset && dayOf ? dayOf(asset, now) : now);
  const router = useRouter();
  const leave = useLeave();
  const close = useClose(cardPath(id));
  return {
    ...act,
    /** The day that is shown, and the one that is sent. */
    day: dayAt(useToday()),
    dayNow: () => dayAt(today()),
    /** Sends the act. Then it goes back to the card, or on to what `next` names: the record that has come of it. */
    send: <A,>(work: () => Promise<A>, next?: (answer: A) => Href | null) =>
      act.act('save', work, (answer) => {
        const to = next?.(answer);
        if (to) leave(() => router.replace(to));
        else close();
      }),
  };
}

type Act = Pick<
  ReturnType<typeof useAct<{ date: string }>>,
  'data' | 'day' | 'busy' | 'sending' | 'refusal' | 'missing' | 'error' | 'reload'
>;

type ActFormProps = {
  act: Act;
  icon: IconName;
  hint?: string;
  /** Of the button that sends it. */
  label: string;
  onSave: Press;
  /** Whether there is enough to send. */
  ready?: boolean;
  above?: ReactNode;
  below?: ReactNode;
  children: ReactNode;
};

export function ActForm({ act, icon, hint, label, onSave, ready = true, above, below, children }: ActFormProps) {
  return (
    <FormScreen saveLabel={label} onSave={onSave} record={act} disabled={!ready}>
      {above}
      <FormSection icon={icon} title={joined(act.data?.asset_no, act.data?.name)} subtitle={hint}>
        {children}
      </FormSection>
      {below}
    </FormScreen>
  );
}

type ActDateProps = { act: Act & { set: (change: { date: string }) => void }; label?: string };

export function ActDate({ act, label }: ActDateProps) {
  const { t } = useTranslation();
  return (
    <DateField
      sheet
      required
      label={label ?? t('mobile.fa3.date')}
      value={act.day}
      onChange={(date) => act.set({ date })}
    />
  );
}

/** What the server makes of the fields `of` before they are sent. Null asks nothing. */
export function usePreview<T>(ask: (() => Promise<T>) | null, of: unknown[]) {
  const [tries, setTries] = useState(0);
  const answer = useAnswer(async () => ask?.() ?? null, ask && JSON.stringify([of, tries]), { errorText: faErr });
  return { ...answer, retry: () => setTries(tries + 1) };
}

type PreviewProps<T> = {
  title: string;
  preview: { data: T | null; error: string | null; busy: boolean; retry: () => void };
  /** Stands below whatever has come. */
  foot?: ReactNode;
  children: (found: T) => ReactNode;
};

export function PreviewPanel<T>({ title, preview: { data, error, busy, retry }, foot, children }: PreviewProps<T>) {
  const { t } = useTranslation();
  return (
    <Panel title={title}>
      {data !== null && children(data)}
      {busy && <PageState inline />}
      {error && (
        <>
          <ErrorLine text={error} />
          <Button look="soft" size="s" icon="refresh" label={t('common.retry')} onPress={retry} />
        </>
      )}
      {foot}
    </Panel>
  );
}
