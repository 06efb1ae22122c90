import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ToldError } from '@/core/sendOnce';
import { useSyncStore } from '@/core/syncStore';
import { ask, tell } from '@/ui/dialog';
import { errorText } from '@/ui/errors';
import { Field, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { UnsentJobs } from '@/ui/unsentJobs';
import { useAction } from '@/ui/useAction';
import { useLeave } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useStay } from '@/ui/useStay';
import { useCartStore } from '@/workspaces/pos/cart';
import { UnsureSales } from '@/workspaces/pos/checkout/unsureSales';
import { Allocation, CountedCash, ShiftSummary } from '@/workspaces/pos/shift/closeCards';
import { type Closing, closeInput, closingFigures, newClosing } from '@/workspaces/pos/shift/closing';
import { shiftToClose } from '@/workspaces/pos/shift/current';
import { doCloseShift, settledShift } from '@/workspaces/pos/shiftStore';
import { shareZReport } from '@/workspaces/pos/shifts';
import { TILL_WRITES } from '@/workspaces/pos/unsent';

export default function CloseShiftScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const queued = useSyncStore((s) => s.pendingCount > 0);
  const {
    data: shift,
    error: unknown,
    busy: loading,
    reload,
    setData,
  } = useFresh(shiftToClose, {
    focus: false,
    watch: String(queued), // what was sold offline counts once it has been sent
    errorText: () => t('mobile.shift.summary_error'),
  });
  const [closing, setClosing] = useState(newClosing);
  const set = (change: Partial<Closing>) => setClosing({ ...closing, ...change });
  const { busy, error, run } = useAction((e) =>
    errorText(e, {
      keys: (code) => [`mobile.pos2.close_err.${code === 'no_open_shift' && shift ? 'already_closed' : code}`],
      none: 'mobile.shift.couldnt_close',
    }),
  );
  useStay(busy !== null);
  const cash = shift?.current_expected_cash ?? null;
  const figures = closingFigures(closing, cash === null ? null : Number(cash));

  const close = () =>
    run('close', async () => {
      const now = await settledShift();
      const due = Number(now?.current_expected_cash);
      // What is booked as difference has to be what was shown; a drawer that agrees has none.
      const isOther = cash !== null && due !== Number(cash) && due !== figures.counted;
      // Another one was opened on another phone; one that this phone has opened by itself may have got a new id.
      if (now && shift && (now.id === shift.id ? isOther : !shift.offline)) {
        setData(now);
        throw new ToldError(t('mobile.common.changed'));
      }
      const { id, offline } = await doCloseShift(closeInput(closing));
      useCartStore.getState().clear();
      leave(() => router.dismissTo('/pos'));
      if (offline) tell(t('mobile.pos2.offline_shift_title'), t('mobile.pos2.offline_shift_closed'));
      else offerReport(id);
    });
  const offerReport = async (id: string) => {
    const now = await ask({
      title: t('mobile.pos2.close.done_title'),
      message: t('mobile.pos2.close.done_body'),
      yes: t('mobile.pos2.shifts.z_report'),
      no: t('mobile.pos2.close.later'),
    });
    if (now) await shareZReport(id).catch(() => {}); // the shifts' history has it too
  };
  return (
    <FormScreen
      saveLabel={t('mobile.pos.close_shift')}
      onSave={close}
      saving={busy !== null}
      disabled={figures.bad || figures.over || figures.lacksNote}
      danger
      error={error}
    >
      <UnsentJobs kinds={TILL_WRITES} />
      <UnsureSales />
      <Notice tone="blue" icon="information-outline" text={t('mobile.shift.close_subtitle')} />
      <ShiftSummary
        shift={shift}
        error={unknown ?? (loading ? null : t('mobile.pos2.close_err.no_open_shift'))}
        retry={() => reload()}
      />
      <CountedCash closing={closing} set={set} figures={figures} />
      <Allocation closing={closing} set={set} figures={figures} />
      <FormSection>
        <Field
          label={t('mobile.pos2.alloc.note')}
          placeholder={t('mobile.pos2.alloc.note_placeholder')}
          value={closing.note}
          onChangeText={(note) => set({ note })}
          maxLength={200}
          multiline
        />
      </FormSection>
    </FormScreen>
  );
}
