import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { sharePdf } from '@/core/files';
import { codeText } from '@/i18n/codeText';
import { Figure, Figures } from '@/ui/figure';
import { joined, undivided } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { Notice } from '@/ui/notice';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { ShareButton } from '@/ui/serverFiles';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, TINT, toneOf } from '@/ui/theme';
import { payDetail, payMessage } from '@/workspaces/hr/errors';
import { mask, staffLabel } from '@/workspaces/hr/kit';
import {
  monthOfRun,
  type PayrollExclusion,
  type PayrollResult,
  type PayrollRun,
  payslipPath,
  RUN_TONE,
  sumSeen,
} from '../runs';
import { hasPayslips } from './steps';

const RunPill = ({ status }: Pick<PayrollRun, 'status'>) => (
  <Pill label={codeText('mobile.hr2.w.pr.status.', status)} tone={toneOf(RUN_TONE, status)} />
);

/** How many are paid with it, and how many are not. */
function useCounted({ employee_count, excluded_count }: PayrollRun) {
  const { t } = useTranslation();
  const counted = `${t('mobile.hr2.w.employees')}: ${employee_count}`;
  return excluded_count ? `${counted} (+${excluded_count} ${t('mobile.hr2.w.pr.excluded')})` : counted;
}

/** A run in the list of them. */
export function RunRow({ run }: { run: PayrollRun }) {
  const { t } = useTranslation();
  const router = useRouter();
  const counted = useCounted(run);
  const open = () => router.navigate({ pathname: '/manage/hr/payroll/[id]', params: { id: run.id } });
  return (
    <Panel
      title={joined(run.run_no, undivided(monthOfRun(run)))}
      right={<RunPill status={run.status} />}
      onPress={open}
    >
      <Text style={kit.muted}>{joined(codeText('mobile.hr2.w.pr.types.', run.run_type), counted)}</Text>
      {run.has_blockers && <Text style={kit.error}>{`⚠ ${t('mobile.hr2.w.pr.has_blockers')}`}</Text>}
      <Pair label={t('mobile.hr2.w.gross')} value={mask(run.total_gross)} />
      <Pair label={t('mobile.hr2.w.net_pay')} value={mask(run.total_net)} bold="both" />
      <Pair label={t('mobile.hr2.w.employer_cost')} value={mask(run.total_employer_cost)} />
    </Panel>
  );
}

/** What a run comes to, and what stands in its way. */
export function RunHead({ run }: { run: PayrollRun }) {
  const { t } = useTranslation();
  const counted = useCounted(run);
  const { status, reopen_reason } = run;
  return (
    <>
      <Panel
        title={joined(codeText('mobile.hr2.w.pr.types.', run.run_type), undivided(monthOfRun(run)))}
        right={<RunPill status={status} />}
      >
        <Text style={kit.muted}>{counted}</Text>
      </Panel>
      <Figures across={2}>
        <Figure label={t('mobile.hr2.w.gross')} value={mask(run.total_gross)} />
        <Figure label={t('mobile.hr2.w.net_pay')} value={mask(run.total_net)} color={TINT.green.fg} />
        <Figure label={t('mobile.hr2.w.employer_cost')} value={mask(run.total_employer_cost)} />
        <Figure label={t('mobile.hr2.w.employee_total')} value={mask(run.total_employee_statutory)} />
      </Figures>
      {run.has_blockers && <Notice tone="red" text={t('mobile.hr2.w.pr.has_blockers')} />}
      {status === 'REOPENED' && !!reopen_reason && (
        <Notice tone="orange" text={t('mobile.hr2.w.pr.reopened', { reason: reopen_reason })} />
      )}
      {status === 'DRAFT' && <Text style={kit.muted}>{t('mobile.hr2.w.pr.draft_hint')}</Text>}
    </>
  );
}

/** What somebody is paid with a run; a press opens how that was reckoned. */
export function ResultCard({ run, result }: { run: PayrollRun; result: PayrollResult }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { employee_id: emp, employee_no, employee_name: name, blockers, warnings } = result;
  const amounts = [
    [t('mobile.hr2.w.pr.base'), result.base_salary],
    [t('mobile.hr2.w.gross'), result.gross],
    [t('mobile.hr2.w.lines.INCOME_TAX'), result.income_tax],
    [t('mobile.hr2.w.pr.dsmf'), result.spf_employee],
    [t('mobile.hr2.w.pr.its_unemp'), sumSeen([result.medical_employee, result.unemployment_employee])],
    [t('mobile.hr2.w.pr.other'), sumSeen([result.other, result.alimony])],
  ] as const;
  return (
    <Panel edge={blockers.length > 0 ? colors.danger : undefined}>
      <Tap
        onPress={() => router.navigate({ pathname: '/manage/hr/payroll/result', params: { run: run.id, emp } })}
        style={{ gap: 6 }}
      >
        <View style={kit.row}>
          <Text style={[kit.heading, kit.fill]}>{staffLabel({ name, employee_no })}</Text>
          <Icon name="chevron-right" size={22} color={colors.textMuted} />
        </View>
        {amounts.map(([label, amount]) => (
          <Pair key={label} label={label} value={mask(amount)} />
        ))}
        <Pair label={t('mobile.hr2.w.net_pay')} value={mask(result.net_pay)} bold="both" />
        <Pair label={t('mobile.hr2.w.employer_cost')} value={mask(result.employer_cost)} />
        {blockers.map((text) => (
          <Text key={text} style={kit.error}>{`⚠ ${payMessage(text)}`}</Text>
        ))}
        {warnings.map((text) => (
          <Text key={text} style={[kit.muted, { color: colors.warning }]}>{`• ${payMessage(text)}`}</Text>
        ))}
      </Tap>
      {hasPayslips(run.status) && (
        <ShareButton
          size="s"
          look="soft"
          icon="file-pdf-box"
          label={t('mobile.hr2.w.pr.payslip')}
          share={() => sharePdf(payslipPath(run.id, emp), `payslip_${run.run_no}_${employee_no || emp}.pdf`)}
          failed={t('mobile.hr2.my.pdf_failed')}
          style={{ alignSelf: 'flex-start' }}
        />
      )}
    </Panel>
  );
}

/** Who is not paid with a run, and why. */
export const LeftOut = ({ of }: { of: PayrollExclusion }) => (
  <Panel title={of.employee_name}>
    <Pill label={codeText('mobile.hr2.w.pr.reasons.', of.reason_code)} tone="red" />
    {!!of.detail && <Text style={kit.muted}>{payDetail(of.detail)}</Text>}
  </Panel>
);
