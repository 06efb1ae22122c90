/*
 * Draws the two controls that move a month on: a footer for saving changed days and a sheet for
 * submitting the timesheet. Both take the object returned by `useTimesheet` and read its
 * `record.busy`, which holds the name of the running action, so the footer reacts to 'save' and
 * the sheet's button to 'submit'.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { BottomSheet } from '@/ui/bottomSheet';
import { Button } from '@/ui/button';
import { Field, ToggleRow } from '@/ui/form';
import { FooterButton } from '@/ui/formScreen';
import { type SheetOf, submitTimesheet } from '../timesheets';
import { TimesheetHead } from './head';
import type { useTimesheet } from './useTimesheet';

type Month = ReturnType<typeof useTimesheet>;

/** The foot of the page while days are changed. */
export function SaveDaysBar({ month: { edits, save, record } }: { month: Month }) {
  const { t } = useTranslation();
  // With no changed day the footer gives way entirely, cancel button included.
  if (edits.changed.length === 0) return null;
  return (
    <FooterButton
      label={t('mobile.hr2.w.ts.save_n', { n: edits.changed.length })}
      busy={record.busy === 'save'}
      onPress={save}
      secondaryLabel={t('mobile.ui.cancel')}
      onSecondary={edits.drop}
    />
  );
}

type Props = { month: Month; of: SheetOf; visible: boolean; onClose: () => void };

/** Sends the month for approval. Save its days before it opens, and give it the month as `key`. */
export function SubmitSheet({ month: { record }, of, visible, onClose }: Props) {
  const { t } = useTranslation();
  const [comment, setComment] = useState('');
  // Keeps the submit button disabled until the user confirms that the month is correct.
  const [isRight, setRight] = useState(false);
  const submit = () =>
    record.act(
      'submit',
      () => submitTimesheet(of, comment),
      () => {
        // Cleared in the callback and not in `submit` itself, so the comment stays while the call
        // runs. Resetting the switch makes a later submission need a new confirmation.
        setComment('');
        setRight(false);
        onClose();
      },
    );
  return (
    <BottomSheet
      visible={visible}
      title={t('mobile.hr2.w.ts.submit_title')}
      onClose={onClose}
      foot={
        <Button
          label={t('mobile.hr2.w.submit')}
          size="l"
          disabled={!isRight}
          busy={record.busy === 'submit'}
          onPress={submit}
        />
      }
    >
      {record.data && <TimesheetHead sheet={record.data} />}
      <Field label={t('mobile.hr2.w.ts.comment')} value={comment} onChangeText={setComment} />
      <ToggleRow title={t('mobile.hr2.w.ts.confirm_correct')} value={isRight} onChange={setRight} />
    </BottomSheet>
  );
}
