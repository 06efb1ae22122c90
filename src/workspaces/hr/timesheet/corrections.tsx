/*
 * Lists the requests for corrections and lets each be approved or rejected on its card.
 * `Corrections` loads the list and passes its `reload` down, and every card hands that to its own
 * `useRowAction` along with the request it stands for. There is no step in between: a press on
 * either button sends the decision.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { fmtDate, joined } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { dec } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { useRowAction } from '@/ui/useRecord';
import { decideCorrection, fetchCorrections, type TimesheetCorrection } from '../corrections';
import { hrErr } from '../errors';

/** What employees want changed in days that are approved already. */
export function Corrections({ tabs }: { tabs: ReactNode }) {
  const { t } = useTranslation();
  // The same `reload` serves the cards and pulling the list down; only the latter passes true.
  const { data, error, refreshing, reload } = useFresh(() => fetchCorrections(), { errorText: hrErr });
  return (
    <ListFrame
      items={data}
      keyOf={(one) => one.id}
      row={(one) => <CorrectionCard of={one} reload={reload} />}
      head={
        <>
          {tabs}
          <Text style={kit.muted}>{t('mobile.hr2.w.ts.corrections_hint')}</Text>
        </>
      }
      error={error}
      errorAbove
      empty={t('mobile.hr2.x.empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

/** "On site · Hours 8, Night 2" */
function wantedText({ work_type, quantities }: NonNullable<TimesheetCorrection['requested_entry']>): string {
  // Each category code becomes its translated name followed by the amount, in the order the
  // request holds them. Missing quantities give an empty list, not an error.
  const amounts = Object.entries(quantities ?? {}).map(
    ([category, n]) => `${codeText('mobile.hr2.w.ts.cat.', category)} ${dec(n)}`,
  );
  // A request that names no work type is read as ONSHORE, the same type that `wantedDay` falls
  // back to when a request is written.
  return joined(codeText('mobile.hr2.w.work_types.', work_type ?? 'ONSHORE'), amounts.join(', '));
}

type CardProps = { of: TimesheetCorrection; reload: () => unknown };

function CorrectionCard({ of, reload }: CardProps) {
  const { t } = useTranslation();
  // Called inside the card, so each request has its own `busy` and not one for the whole list.
  const { busy, act } = useRowAction(reload, { title: t('mobile.hr2.action_failed'), errorText: hrErr, row: of });
  // The action names must match those compared with `busy` below: 'approve' marks the green button
  // as busy and 'reject' the red one. Both are disabled while either runs, so a request can't be
  // given two decisions at once.
  const decide = (approve: boolean) => act(approve ? 'approve' : 'reject', () => decideCorrection(of.id, approve));
  return (
    <Panel title={of.employee_name} right={<Text style={kit.text}>{fmtDate(of.work_date)}</Text>}>
      {of.requested_entry && (
        <Text style={kit.text}>{`${t('mobile.hr2.w.ts.requested')}: ${wantedText(of.requested_entry)}`}</Text>
      )}
      <Text style={kit.text}>{`${t('mobile.hr2.w.reason')}: ${of.reason}`}</Text>
      <View style={kit.wrap}>
        <Button
          size="s"
          look="soft"
          tone="red"
          label={t('mobile.hr2.reject')}
          busy={busy === 'reject'}
          disabled={busy !== null}
          onPress={() => decide(false)}
        />
        <Button
          size="s"
          tone="green"
          label={t('mobile.hr2.approve')}
          busy={busy === 'approve'}
          disabled={busy !== null}
          onPress={() => decide(true)}
        />
      </View>
    </Panel>
  );
}
