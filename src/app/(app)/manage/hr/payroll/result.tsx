import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { Figure, Figures } from '@/ui/figure';
import { NONE, serverQty } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { hrErr, payMessage } from '@/workspaces/hr/errors';
import { fourDecimals, HIDDEN, mask } from '@/workspaces/hr/kit';
import { PayLines } from '@/workspaces/payroll/payLines';
import { fetchResult } from '@/workspaces/payroll/runs';

/** How somebody's pay was reckoned, line by line. */
export default function ResultScreen() {
  const { t } = useTranslation();
  const { run, emp } = useParams<{ run: string; emp: string }>();
  const record = useFresh(() => fetchResult(run, emp), { question: `${run} ${emp}`, errorText: hrErr });
  const none = useAuthStore(({ claims }) => hasPerm(claims, 'payroll.view_amounts')) ? NONE : HIDDEN;
  useHeader({
    title: record.data?.employee_name || t('mobile.hr2.w.pr.how_calculated'),
    headerBackTitle: t('mobile.common.back'),
  });
  return (
    <RecordPage record={record}>
      {({ trace, lines, gross, net_pay, warnings, employee_no }) => {
        const of = (kind: string) => lines.filter((line) => line.kind === kind);
        const norm = `${serverQty(trace.norm_hours)} ${t('mobile.hr2.w.hours_short')}`;
        return (
          <>
            <Figures across={2}>
              <Figure
                label={t('mobile.hr2.w.pr.base')}
                value={trace.base_salary == null ? none : mask(trace.base_salary)}
              />
              <Figure
                label={t('mobile.hr2.w.norm_hours')}
                value={norm}
                sub={codeText('mobile.hr2.w.norm_sources.', trace.norm_source)}
              />
              <Figure
                label={t('mobile.hr2.w.hourly_rate')}
                value={trace.hourly_rate == null ? none : fourDecimals(trace.hourly_rate)}
              />
              <Figure label={t('mobile.hr2.w.pr.regime')} value={trace.rule_code || NONE} />
            </Figures>
            <PayLines title={t('mobile.hr2.w.pr.earnings')} lines={of('EARNING')} />
            <Panel>
              <Pair label={t('mobile.hr2.w.gross')} value={mask(gross)} bold="both" />
            </Panel>
            <PayLines title={t('mobile.hr2.w.pr.deductions')} lines={of('DEDUCTION')} />
            <Panel>
              <Pair label={t('mobile.hr2.w.net_pay')} value={mask(net_pay)} bold="both" color={TINT.green.fg} />
            </Panel>
            <PayLines title={t('mobile.hr2.w.employer_total')} lines={of('EMPLOYER')} />
            {warnings.length > 0 && (
              <Notice tone="orange" text={warnings.map((text) => `• ${payMessage(text)}`).join('\n')} />
            )}
            {!!employee_no && <Text style={kit.muted}>{employee_no}</Text>}
          </>
        );
      }}
    </RecordPage>
  );
}
