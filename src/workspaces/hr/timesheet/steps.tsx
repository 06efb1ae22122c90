import type { ParseKeys } from 'i18next';
import type { ComponentProps } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { Button } from '@/ui/button';
import { kit } from '@/ui/styles';
import type { Timesheet } from '../timesheets';

export type SheetStep = 'recall' | 'fill' | 'submit' | 'approve' | 'return' | 'reject' | 'reopen';
type Rights = {
  /** The signed-in employee's own month. */
  own?: boolean;
  edits: boolean;
  decides: boolean;
};

/** What can be done with a month, in the order of its buttons. */
export function stepsOf({ status, period_status }: Timesheet, { own = false, edits, decides }: Rights): SheetStep[] {
  const isFree = period_status === 'OPEN';
  const isOpen = isFree && ['DRAFT', 'RETURNED', 'REOPENED'].includes(status);
  const isSubmitted = status === 'SUBMITTED';
  const steps: [SheetStep, boolean][] = [
    ['recall', own && isSubmitted],
    ['fill', !own && edits && isOpen],
    ['submit', edits && isOpen],
    ['approve', decides && isSubmitted],
    ['return', decides && isSubmitted],
    ['reject', decides && isSubmitted],
    ['reopen', !own && edits && isFree && status === 'APPROVED'],
  ];
  return steps.flatMap(([step, offered]) => (offered ? [step] : []));
}

const PLAIN = { look: 'line', tone: 'grey' } as const;
const BUTTONS: Record<SheetStep, Pick<ComponentProps<typeof Button>, 'look' | 'tone'> & { label: ParseKeys }> = {
  recall: { label: 'mobile.hr2.w.ts.recall', ...PLAIN },
  fill: { label: 'mobile.hr2.w.ts.fill_schedule', ...PLAIN },
  submit: { label: 'mobile.hr2.w.submit' },
  approve: { label: 'mobile.hr2.approve', tone: 'green' },
  return: { label: 'mobile.hr2.w.ts.return_days', ...PLAIN },
  reject: { label: 'mobile.hr2.reject', look: 'soft', tone: 'red' },
  reopen: { label: 'mobile.hr2.w.ts.reopen', ...PLAIN },
};

type Props = { steps: SheetStep[]; busy: string | null; onPress: (step: SheetStep) => void | Promise<unknown> };

export function StepButtons({ steps, busy, onPress }: Props) {
  const { t } = useTranslation();
  if (steps.length === 0) return null;
  return (
    <View style={kit.wrap}>
      {steps.map((step) => {
        const { label, ...look } = BUTTONS[step];
        return (
          <Button
            key={step}
            {...look}
            label={t(label)}
            busy={busy === step}
            onPress={() => onPress(step)}
            style={styles.button}
          />
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({ button: { flexGrow: 1, flexBasis: '45%' } });
