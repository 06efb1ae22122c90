/*
 * Asks a reviewer for the reason when a timesheet is returned, rejected or reopened, and sends the
 * decision. One sheet serves all three steps: `step` picks the texts, the action's name for
 * `record` and the shape of the decision. Returning also needs at least one day, chosen from those
 * with an entry.
 */
import type { ParseKeys } from 'i18next';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { ErrorLine } from '@/ui/errorLine';
import { joined } from '@/ui/format';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { TextSheet } from '@/ui/textSheet';
import { colors, fonts, TINT } from '@/ui/theme';
import { toggled } from '@/ui/toggled';
import { decideTimesheet, type Timesheet } from '../timesheets';
import type { useTimesheet } from './useTimesheet';

export type ReasonStep = 'return' | 'reject' | 'reopen';
/**
 * The title and the label of the confirm button, in that order. As a full Record it won't compile
 * if a step is added without its texts.
 */
const TEXTS: Record<ReasonStep, [title: ParseKeys, confirm: ParseKeys]> = {
  return: ['mobile.hr2.w.ts.act.return', 'mobile.hr2.w.ts.return_days'],
  reject: ['mobile.hr2.w.ts.act.reject', 'mobile.hr2.reject'],
  reopen: ['mobile.hr2.w.ts.act.reopen', 'mobile.hr2.w.ts.reopen'],
};

type Props = {
  record: ReturnType<typeof useTimesheet>['record'];
  of: { employee: string; month: string };
  step: ReasonStep;
  visible: boolean;
  onClose: () => void;
};

/** What the reviewer gives a reason for. It keeps the reason until it is sent, so give it the month as `key`. */
export function ReasonSheet({ record, of: { employee, month }, step, visible, onClose }: Props) {
  const { t } = useTranslation();
  const [dates, setDates] = useState<string[]>([]);
  // Set when a return is tried without days. The error line also checks that `dates` is empty, so
  // it goes away with the first day chosen.
  const [lacks, setLacks] = useState(false);
  // The `visible` of the last render, kept to notice when it flips.
  const [shown, setShown] = useState(visible);
  // Clears days and error during rendering, on opening as well as closing, so old choices are not
  // drawn first as they would be with an effect. `setShown` has to be among the calls, or the
  // condition would stay true and rendering would loop.
  if (visible !== shown) {
    setShown(visible);
    setDates([]);
    setLacks(false);
  }
  const [title, confirm] = TEXTS[step];
  const sheet = record.data;

  const decide = async (reason: string) => {
    // Stops before anything is sent; false tells the text sheet that the reason was not used.
    if (step === 'return' && dates.length === 0) {
      setLacks(true);
      return false;
    }
    let done = false;
    // Only a return carries dates: with two days chosen it is the action, those two dates and the
    // reason, while reject and reopen send action and reason.
    const decision = step === 'return' ? { action: step, dates, reason } : { action: step, reason };
    await record.act(
      step,
      ({ timesheet_id }) => decideTimesheet(timesheet_id ?? '', employee, month, decision),
      () => {
        // Reached only through the callback of `act`, so `decide` answers false when that did not
        // run.
        done = true;
        onClose();
      },
    );
    return done;
  };
  const toggle = (date: string) => setDates((all) => toggled(all, date));
  return (
    <TextSheet
      visible={visible}
      title={joined(t(title), sheet?.employee_name)}
      label={t('mobile.hr2.w.reason')}
      confirm={t(confirm)}
      danger={step === 'reject'}
      keep
      busy={record.busy === step}
      onSubmit={decide}
      onClose={onClose}
    >
      {step === 'return' && sheet && <Days sheet={sheet} chosen={dates} onToggle={toggle} />}
      {lacks && dates.length === 0 && <ErrorLine text={t('mobile.hr2.x.pick_days')} />}
    </TextSheet>
  );
}

/**
 * The choice is owned by `ReasonSheet`; this part only reports presses.
 */
type DaysProps = { sheet: Timesheet; chosen: readonly string[]; onToggle: (date: string) => void };

/** The days that have an entry. */
const Days = ({ sheet, chosen, onToggle }: DaysProps) => (
  <View style={kit.wrap}>
    {sheet.days.flatMap(({ date, entry }) => {
      // Days without an entry yield an empty list, which `flatMap` drops, so they can't be chosen
      // for return.
      const on = chosen.includes(date);
      return entry
        ? [
            <Tap
              key={date}
              role="checkbox"
              on={on}
              onPress={() => onToggle(date)}
              style={[styles.day, on && styles.on]}
            >
              <Text style={[styles.number, on && { color: TINT.red.fg }]}>{date.slice(-2)}</Text>
            </Tap>,
          ]
        : [];
    })}
  </View>
);

const styles = StyleSheet.create({
  day: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 10,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.surface,
  },
  on: { borderColor: TINT.red.fg, backgroundColor: TINT.red.bg },
  number: { ...fonts.bodyMedium, fontSize: 15, color: colors.text },
});
