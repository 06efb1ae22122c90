import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { i18n } from '@/i18n/i18n';
import { ChipSet } from '@/ui/chipSet';
import { businessToday } from '@/ui/days';
import { DocDateField } from '@/ui/docDate';
import { detailOf } from '@/ui/errors';
import { FieldLabel, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { Pair } from '@/ui/pair';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { hrErr } from '@/workspaces/hr/errors';
import { mask } from '@/workspaces/hr/kit';
import { useRunRights } from '@/workspaces/payroll/run/actions';
import { fetchRun, type PaidFrom, payRun, runTerms } from '@/workspaces/payroll/runs';

/** Whose pay of the run is paid already, only the server's own message says. */
const payErr = (e: unknown, action?: string) => {
  const { code, message } = detailOf(e);
  const more = code === 'salary_already_paid' ? [message, i18n.t('mobile.hr2.w.pr.pays_all')] : [];
  return [hrErr(e, action), ...more].filter(Boolean).join('\n');
};
const SOURCES: PaidFrom[] = ['bank', 'cash'];

/** Records that everybody has got the pay of a run, which then can't be opened again. */
export default function MarkPaid() {
  const { t } = useTranslation();
  const { run: id } = useParams<{ run: string }>();
  const { approves } = useRunRights();
  const close = useClose({ pathname: '/manage/hr/payroll/[id]', params: { id } });
  const record = useRecord(async () => (await fetchRun(id)).run, { question: id, errorText: payErr, terms: runTerms });
  const [from, setFrom] = useState(SOURCES[0]);
  const [day, setDay] = useState('');
  const run = record.data;
  useHeader({ headerBackTitle: t('mobile.common.back') }); // the run's name would leave no room for the title
  const isReady = run?.status === 'APPROVED';
  return (
    <FormScreen
      record={record}
      saveLabel={t('mobile.hr2.w.pr.mark_paid')}
      disabled={!approves || !isReady}
      onSave={() => record.act('pay', () => payRun(id, from, day || businessToday()), close)}
    >
      <FormSection icon="cash-check" title={run?.run_no}>
        {run && !isReady && (
          <Notice
            tone="orange"
            text={t('mobile.hr2.w.pr.only_approved_paid', {
              status: codeText('mobile.hr2.w.pr.status.', run.status),
            })}
          />
        )}
        <Text style={kit.muted}>{t('mobile.hr2.w.pr.confirm_paid')}</Text>
        <Pair label={t('mobile.hr2.w.net_pay')} value={mask(run?.total_net)} bold="both" />
        <FieldLabel>{t('mobile.hr2.w.pr.paid_from')}</FieldLabel>
        <ChipSet
          options={SOURCES}
          value={from}
          onChange={setFrom}
          labelOf={(one) => t(`mobile.hr2.w.pr.from_${one}`)}
        />
        <DocDateField doc="salary_payment" label={t('mobile.hr2.w.pr.paid_on')} value={day} onChange={setDay} />
        <Text style={kit.muted}>{t('mobile.hr2.w.pr.paid_gl_hint')}</Text>
      </FormSection>
    </FormScreen>
  );
}
