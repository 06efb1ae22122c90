/*
 * Renders the state of one timesheet from the loaded data alone, without state or calls of its
 * own. The submit sheet shows the full head above its form, and the board uses just the status
 * pill, so both colour a status the same way.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Notice } from '@/ui/notice';
import { dec } from '@/ui/numbers';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, fonts, toneOf } from '@/ui/theme';
import { findingText } from '../errors';
import { type Timesheet, TS_TONE } from '../timesheets';

/**
 * Sets which totals appear and in what order. The codes index `totals` and also end the
 * translation keys; a total that is missing or otherwise falsy is left out.
 */
const TOTALS = [
  'ONSHORE_HOURS',
  'ONSHORE_OVERTIME_HOURS',
  'ONSHORE_NIGHT_HOURS',
  'ONSHORE_HOLIDAY_HOURS',
  'ONSHORE_REST_DAY_HOURS',
  'FEEDING_BREAK_HOURS',
  'REDUCED_TIME_HOURS',
  'MEAL_ALLOWANCE_DAYS',
  'TRANSPORT_ALLOWANCE_DAYS',
];

/**
 * Takes any string as status, since the board's rows and the sheet both feed it.
 */
export const StatusOfSheet = ({ status }: { status: string }) => (
  <Pill label={codeText('mobile.hr2.w.ts.status.', status)} tone={toneOf(TS_TONE, status)} />
);

/** How a month's timesheet stands: its status, its sums, and what is wrong with it. */
export function TimesheetHead({ sheet }: { sheet: Timesheet }) {
  const { t } = useTranslation();
  // The return reason is shown only while the sheet is RETURNED, DRAFT or REOPENED, so an old one
  // disappears once the month is submitted again. Findings list the days they concern by their
  // last two digits: dates ending in 03 and 07 give "text: 03, 07". Without dates the empty part
  // is filtered out, which avoids a trailing colon.
  const { status, period_status, return_reason, totals, findings } = sheet;
  return (
    <>
      <View style={kit.wrap}>
        <StatusOfSheet status={status} />
        {period_status === 'LOCKED' && <Pill label={t('mobile.hr2.w.ts.period_locked')} tone="grey" />}
      </View>
      {!!return_reason && ['RETURNED', 'DRAFT', 'REOPENED'].includes(status) && (
        <Text style={kit.error}>{return_reason}</Text>
      )}
      <Text style={kit.muted}>{t('mobile.hr2.w.ts.ot_rounding', { n: sheet.overtime_rounding_minutes })}</Text>
      <View style={kit.wrap}>
        {TOTALS.filter((code) => totals[code]).map((code) => (
          <Text key={code} style={s.total}>
            {codeText('mobile.hr2.w.ts.cat.', code)}: <Text style={fonts.bodyBold}>{dec(totals[code])}</Text>
          </Text>
        ))}
      </View>
      {findings.map((finding, i) => (
        <Notice
          key={i}
          tone={finding.blocking ? 'red' : 'orange'}
          text={[findingText(finding), finding.dates?.map((date) => date.slice(-2)).join(', ')]
            .filter(Boolean)
            .join(': ')}
        />
      ))}
    </>
  );
}

const s = StyleSheet.create({
  total: {
    ...fonts.body,
    paddingHorizontal: 10,
    paddingVertical: 5,
    fontSize: 13.5,
    color: colors.text,
    backgroundColor: colors.chip,
    borderRadius: 10,
  },
});
