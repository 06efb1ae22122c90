import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { shareDownload } from '@/core/files';
import { codeText } from '@/i18n/codeText';
import { ChipSet } from '@/ui/chipSet';
import { FooterButton } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { hrErr } from '@/workspaces/hr/errors';
import { mask } from '@/workspaces/hr/kit';
import { useRunRights } from '@/workspaces/payroll/run/actions';
import { bankFileName, bankFilePath, fetchBankPreview, fetchRun } from '@/workspaces/payroll/runs';

const load = async (id: string) => {
  const [{ run }, preview] = await Promise.all([fetchRun(id), fetchBankPreview(id)]);
  return { run, preview };
};

/** The file by which the bank pays everybody, in the bank's own format. */
export default function BankFile() {
  const { t } = useTranslation();
  const { run: id } = useParams<{ run: string }>();
  const { approves } = useRunRights();
  const record = useFresh(() => load(id), { question: id, errorText: hrErr });
  const [chosen, choose] = useState('ABB');
  const { busy, error, run: start } = useAction(hrErr);
  const formats = record.data?.preview.formats ?? [];
  const format = formats.length === 0 || formats.includes(chosen) ? chosen : formats[0];
  return (
    <RecordPage
      record={{ ...record, refusal: error }}
      foot={({ run, preview }) => {
        const name = bankFileName(run, format);
        const type = name.endsWith('.txt') ? 'text/plain' : 'text/csv';
        return (
          <FooterButton
            icon="download"
            label={t('mobile.hr2.w.pr.download')}
            busy={busy !== null}
            disabled={!approves || preview.rows === 0}
            onPress={() => start('download', () => shareDownload(bankFilePath(id, format), name, type))}
          />
        );
      }}
    >
      {({ run, preview: { rows, total, missing } }) => (
        <>
          <Panel title={run.run_no}>
            <Text style={kit.text}>{t('mobile.hr2.w.pr.bank_rows', { n: rows, total: mask(total) })}</Text>
          </Panel>
          {missing.length > 0 && (
            <Notice
              tone="orange"
              text={[
                t('mobile.hr2.w.pr.no_bank_account'),
                ...missing.map(({ name, net_pay }) => `• ${name}: ${mask(net_pay)}`),
                t('mobile.hr2.w.pr.pays_all'),
              ].join('\n')}
            />
          )}
          {formats.length > 0 && (
            <>
              <SectionLabel>{t('mobile.hr2.w.pr.bank_format')}</SectionLabel>
              <ChipSet
                look="pill"
                options={formats}
                value={format}
                onChange={choose}
                labelOf={(code) => codeText('mobile.hr2.w.pr.formats.', code)}
              />
            </>
          )}
        </>
      )}
    </RecordPage>
  );
}
