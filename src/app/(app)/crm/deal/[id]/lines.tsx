import { useTranslation } from 'react-i18next';
import { FormSection } from '@/ui/form';
import { joined } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { useShared } from '@/ui/sharedAnswer';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { DealLinesEditor } from '@/workspaces/crm/deal/linesEditor';
import { asSent, type EditedLine, editable, linesInvalid } from '@/workspaces/crm/dealLines';
import { isClosed, lockText } from '@/workspaces/crm/dealStates';
import { fetchDeal, saveDealLines } from '@/workspaces/crm/deals';
import { crmErr } from '@/workspaces/crm/errors';
import { dealsMeta } from '@/workspaces/crm/setup';

const NONE: EditedLine[] = [];

export default function CrmDealLines() {
  const { id } = useParams<{ id: string }>();
  return <LinesForm key={id} id={id} />;
}

function LinesForm({ id }: { id: string }) {
  const { t } = useTranslation();
  const close = useClose({ pathname: '/crm/deal/[id]', params: { id } });
  const meta = useShared(dealsMeta);
  const record = useForm(
    () => fetchDeal(id),
    ({ lines }) => ({ lines: editable(lines) }),
    { lines: NONE },
    { errorText: crmErr, rows: { lines: asSent } },
  );
  const { data, form, set } = record;
  const readOnly = !data || isClosed(data);
  const locked = data && lockText(data);
  const isChanged = data && JSON.stringify(form.lines) !== JSON.stringify(editable(data.lines));
  return (
    <FormScreen
      record={record}
      saveLabel={t('crm.deal.save_lines')}
      onSave={() => record.act('save', () => saveDealLines(id, form.lines.map(asSent)), close)}
      disabled={readOnly || (!isChanged && !record.refusal) || linesInvalid(form.lines)} // after a lost answer it may be there already
    >
      <FormSection
        icon="format-list-bulleted"
        title={joined(data?.doc_no, data?.title)}
        subtitle={locked ? t(locked) : undefined}
      >
        <DealLinesEditor
          lines={form.lines}
          setLines={(lines) => set({ lines })}
          discount={String(data?.discount_pct ?? '')}
          plans={meta.data?.plans ?? []}
          readOnly={readOnly}
        />
      </FormSection>
    </FormScreen>
  );
}
