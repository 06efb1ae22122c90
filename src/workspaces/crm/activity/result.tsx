import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { ChoiceChips, Field } from '@/ui/form';
import { DecimalField } from '@/ui/numberField';
import { isBadNumber, numberOf } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { type ActivityKind, CALL_RESULTS, type CallResult, MEETING_RESULTS, type MeetingResult } from '../records';

/** How something ended, while it is being entered. */
export type ResultForm = {
  call: CallResult | null;
  meeting: MeetingResult | null;
  /** In minutes. */
  duration: string;
  outcome: string;
};
export const NO_RESULT: ResultForm = { call: null, meeting: null, duration: '', outcome: '' };

/** A call and a meeting need a result; for all else the outcome does, if there is any. */
export const hasResult = (kind: ActivityKind, { call, meeting, duration }: ResultForm) =>
  kind === 'call' ? call !== null && !isBadNumber(duration) : kind !== 'meeting' || meeting !== null;
export const resultBody = (kind: ActivityKind, { call, meeting, duration, outcome }: ResultForm) => ({
  outcome: outcome.trim() || null,
  ...(kind === 'call' && call && { call_result: call }),
  ...(kind === 'meeting' && meeting && { meeting_result: meeting }),
  duration_min: kind === 'call' && duration.trim() ? Math.max(0, Math.round(numberOf(duration))) : null,
});

type Props = {
  kind: ActivityKind;
  form: ResultForm;
  set: (change: Partial<ResultForm>) => void;
  /** False where only planned calls have one. */
  duration?: boolean;
  /** Also tells that the lead never goes back by it. */
  neverBack?: boolean;
};

export function ResultFields({ kind, form, set, duration = true, neverBack }: Props) {
  const { t } = useTranslation();
  const moves = form.meeting && codeText('crm.meet.moves_', form.meeting);
  return (
    <>
      {kind === 'call' && (
        <>
          <ChoiceChips
            options={CALL_RESULTS}
            selected={form.call}
            onSelect={(call) => set({ call })}
            labelOf={(one) => codeText('crm.res.', one)}
          />
          {duration && (
            <DecimalField
              keyboardType="number-pad"
              label={t('crm.duration')}
              value={form.duration}
              onChange={(minutes) => set({ duration: minutes })}
              placeholder="0"
              maxLength={4}
            />
          )}
        </>
      )}
      {kind === 'meeting' && (
        <>
          <ChoiceChips
            options={MEETING_RESULTS}
            selected={form.meeting}
            onSelect={(meeting) => set({ meeting })}
            labelOf={(one) => codeText('crm.meet.r_', one)}
          />
          {!!moves && <Text style={kit.muted}>{neverBack ? `${moves} ${t('crm.meet.never_back')}` : moves}</Text>}
        </>
      )}
      <Field
        label={t('crm.outcome')}
        value={form.outcome}
        onChangeText={(outcome) => set({ outcome })}
        placeholder={t(form.meeting === 'new_requirement' ? 'crm.act2.dev_ph' : 'mobile.crm.outcome_ph')}
        maxLength={2000}
        multiline
      />
    </>
  );
}
