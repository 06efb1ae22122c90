import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { FormSection } from '@/ui/form';
import { joined } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { useShared } from '@/ui/sharedAnswer';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { linesInvalid } from '@/workspaces/crm/dealLines';
import { dealsMeta } from '@/workspaces/crm/setup';
import { ContractLinesEditor } from '@/workspaces/subs/contract/linesEditor';
import { fetchContract, type SubsLine, saveContractLines } from '@/workspaces/subs/contracts';
import { subsErr } from '@/workspaces/subs/errors';
import { asSent, editable } from '@/workspaces/subs/terms';

const NONE: SubsLine[] = [];

export default function SubsLines() {
  const { id = '' } = useParams();
  return <Lines key={id} id={id} />;
}

function Lines({ id }: { id: string }) {
  const { t } = useTranslation();
  const close = useClose({ pathname: '/subs/contracts/[id]', params: { id } });
  const manages = useAuthStore(({ claims }) => hasPerm(claims, 'subs.manage'));
  const plans = useShared(dealsMeta).data?.plans ?? [];
  const record = useForm(
    () => fetchContract(id),
    ({ lines }) => ({ lines: editable(lines) }),
    { lines: NONE },
    { errorText: subsErr, rows: { lines: asSent } },
  );
  const { data, form, set } = record;
  const ended = data?.status === 'ended';
  const readOnly = !manages || ended;
  const isChanged = data && JSON.stringify(form.lines) !== JSON.stringify(editable(data.lines));
  return (
    <FormScreen
      record={record}
      readOnly={readOnly}
      saveLabel={t('mobile.subs4.save_lines')}
      onSave={() => record.act('save', () => saveContractLines(id, form.lines.map(asSent)), close)}
      disabled={(!isChanged && !record.refusal) || linesInvalid(form.lines)} // after a lost answer it may be there already
    >
      <FormSection
        icon="format-list-bulleted"
        title={joined(data?.doc_no, data?.customer_name)}
        subtitle={ended ? t('mobile.subs4.errors.contract_ended') : undefined}
      >
        <ContractLinesEditor
          lines={form.lines}
          setLines={(lines) => set({ lines })}
          discount={String(data?.discount_pct ?? '')}
          plans={plans}
          readOnly={readOnly}
        />
      </FormSection>
    </FormScreen>
  );
}
