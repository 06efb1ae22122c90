/*
 * Draws a month as a column of day cards and opens a bottom sheet for the one that is pressed. An
 * editable day gets `DayEditor`, which works on a draft and hands it to the shared `edits` on OK;
 * nothing is sent from here. A day that is no longer editable but can be corrected gets a button
 * that passes it to `onRequestChange`. What the cards show comes from `edits`, so a confirmed
 * change appears at once, before it is saved.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { BottomSheet, SheetFoot } from '@/ui/bottomSheet';
import { Button } from '@/ui/button';
import { dmy } from '@/ui/days';
import { ChoiceChips, Field, ToggleRow } from '@/ui/form';
import { DecimalField, DigitField } from '@/ui/numberField';
import { dec, keepDigits } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts, TINT } from '@/ui/theme';
import type { DayKind } from '../calendar';
import { WEEKDAYS } from '../records';
import { type Timesheet, type TimesheetDay, WORK_TYPES } from '../timesheets';
import { canRequest, type DayRow, daySummary, dayTitle, isUnreadable, withType } from './day';
import type { DayEdits } from './useTimesheet';

/**
 * Kinds of day not named here fall back to the plain surface colour, and a changed day covers its
 * kind with orange.
 */
const FACE: Partial<Record<DayKind, string>> = {
  WEEKEND: '#F3F2EF',
  PUBLIC_HOLIDAY: TINT.red.bg,
  TRANSFERRED_REST: TINT.purple.bg,
};
/**
 * `getUTCDay` counts from Sunday as 0, while `WEEKDAYS` is indexed from Monday: Sunday gives (0 +
 * 6) % 7 = 6 and Monday (1 + 6) % 7 = 0. A plain date is parsed as midnight UTC, so reading it in
 * local time could name the day before.
 */
const weekdayOf = (date: string) => WEEKDAYS[(new Date(date).getUTCDay() + 6) % 7];

type Props = {
  sheet: Timesheet;
  edits: DayEdits;
  /** Asks for a change of a day that is approved already. */
  onRequestChange?: (day: TimesheetDay) => void;
};

/** The days of a month; a press opens one. */
export function DayList({ sheet, edits, onRequestChange }: Props) {
  const { t } = useTranslation();
  // The day whose sheet is open; null closes it. Cards set it only for days that are editable or
  // open to a request, so the sheet has no third case.
  const [open, setOpen] = useState<TimesheetDay | null>(null);
  // Without `onRequestChange` approved days can't be pressed and show no link, which makes the
  // list read-only for them.
  const asks = (day: TimesheetDay) => !!onRequestChange && canRequest(day, sheet.status);
  return (
    <>
      <View style={s.days}>
        {sheet.days.map((day) => {
          const row = edits.rowOf(day);
          const changed = edits.changed.includes(day.date);
          const returned = day.entry?.approval_state === 'RETURNED';
          // A returned day keeps its red edge even after it is changed; the change then shows in
          // the orange background alone.
          const edge = returned ? colors.danger : changed ? TINT.orange.fg : colors.border;
          // Passing `changed` leaves out the figures worked out by the server, which no longer fit
          // the edited numbers.
          const summary = daySummary(day, row, changed);
          return (
            <Tap
              key={day.date}
              onPress={day.editable || asks(day) ? () => setOpen(day) : undefined}
              style={[
                kit.card,
                s.day,
                { backgroundColor: changed ? TINT.orange.bg : (FACE[day.kind] ?? colors.surface), borderColor: edge },
              ]}
            >
              <View style={s.date}>
                <Text style={s.number}>{day.date.slice(-2)}</Text>
                <Text style={kit.muted}>{t(`mobile.hr2.w.weekdays.${weekdayOf(day.date)}`)}</Text>
              </View>
              <View style={kit.fill}>
                <Text style={kit.muted}>{dayTitle(day)}</Text>
                {!!summary && <Text style={kit.text}>{summary}</Text>}
                {!!row.note && <Text style={kit.muted}>{row.note}</Text>}
                {!!day.entry?.return_reason && <Text style={kit.error}>{day.entry.return_reason}</Text>}
                {asks(day) && <Text style={kit.link}>{t('mobile.hr2.w.ts.request_change')}</Text>}
              </View>
            </Tap>
          );
        })}
      </View>
      <BottomSheet visible={open !== null} title={dmy(open?.date)} onClose={() => setOpen(null)}>
        {open?.editable && (
          <DayEditor
            day={open}
            start={edits.rowOf(open)}
            onClose={() => setOpen(null)}
            onDone={(row) => edits.edit(open, row)}
          />
        )}
        {open && !open.editable && (
          <>
            <Text style={kit.text}>{codeText('mobile.hr2.w.work_types.', open.entry?.work_type ?? '', '—')}</Text>
            <Button
              label={t('mobile.hr2.w.ts.request_change')}
              size="l"
              onPress={() => {
                // Closes this sheet before the request is opened. `open` still holds the day on
                // the next line, since setting state doesn't alter the value this render captured.
                setOpen(null);
                onRequestChange?.(open);
              }}
            />
          </>
        )}
      </BottomSheet>
    </>
  );
}

type EditorProps = { day: TimesheetDay; start: DayRow; onClose: () => void; onDone: (row: DayRow) => void };

/**
 * Holds the draft of one day. Closing the sheet without OK unmounts the editor and drops the
 * draft.
 */
function DayEditor({ day, start, onClose, onDone }: EditorProps) {
  const { t } = useTranslation();
  // `start` is read only on mounting. That suffices because the editor is unmounted whenever the
  // sheet closes, so each opening begins with the current row.
  const [row, setRow] = useState(start);
  // Merges into the latest row, so two changes in quick succession both survive. The work type
  // doesn't go through here but through `withType`, which also clears what doesn't fit the new
  // type.
  const set = (change: Partial<DayRow>) => setRow((now) => ({ ...now, ...change }));
  // Hours, night and overtime are offered only for a type on which work is done. For the other
  // two, `withType` has already emptied them, so no hidden number remains in the draft.
  const works = row.work_type !== '' && row.work_type !== 'NON_WORKING';
  // Offered as a one-press fill for the hours, but only on a scheduled day that has no entry yet.
  const expected = dec(day.expected_hours);
  return (
    <>
      <ChoiceChips
        label={t('mobile.hr2.w.ts.work_type')}
        options={['', ...WORK_TYPES]}
        selected={row.work_type}
        onSelect={(type) => setRow((now) => withType(now, type))}
        labelOf={(type) => (type ? codeText('mobile.hr2.w.work_types.', type) : '—')}
      />
      {works && (
        <>
          <DecimalField
            label={t('mobile.hr2.w.ts.hours')}
            value={row.hours}
            onChange={(hours) => set({ hours })}
            comma="first"
          />
          {day.scheduled && !day.entry && (
            <Tap onPress={() => set({ hours: expected })}>
              <Text style={kit.link}>{t('mobile.hr2.w.ts.fill_expected', { hours: expected })}</Text>
            </Tap>
          )}
          {row.work_type !== 'BUSINESS_TRIP' && (
            <DecimalField
              label={t('mobile.hr2.w.ts.night')}
              value={row.night}
              onChange={(night) => set({ night })}
              comma="first"
            />
          )}
          <DigitField
            label={t('mobile.hr2.w.ts.ot_minutes')}
            value={row.ot}
            onChange={(ot) => set({ ot: keepDigits(ot) })}
          />
        </>
      )}
      {row.work_type === 'ONSHORE' && (
        <>
          <ToggleRow title={t('mobile.hr2.w.ts.meal')} value={row.meal} onChange={(meal) => set({ meal })} />
          <ToggleRow
            title={t('mobile.hr2.w.ts.transport')}
            value={row.transport}
            onChange={(transport) => set({ transport })}
          />
        </>
      )}
      <Field label={t('mobile.hr2.w.notes')} value={row.note} onChangeText={(note) => set({ note })} />
      <SheetFoot>
        <Button
          label={t('mobile.ui.ok')}
          size="l"
          disabled={isUnreadable(row)}
          onPress={() => {
            // The row goes to `edits` first and then the sheet closes. OK is disabled while hours
            // or night can't be read as numbers, so such a draft doesn't get this far.
            onDone(row);
            onClose();
          }}
        />
      </SheetFoot>
    </>
  );
}

const s = StyleSheet.create({
  days: { gap: 8 },
  day: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 56,
    paddingHorizontal: 12,
    paddingVertical: 8,
  },
  date: { width: 38, alignItems: 'center' },
  number: { ...fonts.bodyBold, fontSize: 17, color: colors.text },
});
