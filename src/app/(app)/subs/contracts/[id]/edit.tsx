import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { FormSection } from '@/ui/form';
import { joined } from '@/ui/format';
import { FormScreen, Locked } from '@/ui/formScreen';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { HeadForm } from '@/workspaces/subs/contract/headForm';
import { fetchContract, updateContract } from '@/workspaces/subs/contracts';
import { subsErr } from '@/workspaces/subs/errors';
import { headFields, headInvalid, headOf, NEW_HEAD } from '@/workspaces/subs/terms';

export default function SubsEditTerms() {
  const { id = '' } = useParams();
  return <Terms key={id} id={id} />;
}

function Terms({ id }: { id: string }) {
  const { t } = useTranslation();
  const close = useClose({ pathname: '/subs/contracts/[id]', params: { id } });
  const manages = useAuthStore(({ claims }) => hasPerm(claims, 'subs.manage'));
  const record = useForm(() => fetchContract(id), headOf, NEW_HEAD, { errorText: subsErr });
  const { data, form, set } = record;
  const started = data?.status !== 'draft';
  const ended = data?.status === 'ended';
  const isChanged = data && JSON.stringify(form) !== JSON.stringify(headOf(data));
  const save = () => {
    const { start_date, end_date } = form;
    const dates = started ? { end_date: end_date || null } : { start_date };
    return record.act('save', () => updateContract(id, { ...dates, ...headFields(form) }), close);
  };
  return (
    <FormScreen
      record={record}
      saveLabel={t('mobile.subs4.save')}
      onSave={save}
      disabled={!manages || ended || (!isChanged && !record.refusal) || headInvalid(form)} // after a lost answer it may be there already
    >
      <FormSection
        icon="file-sign"
        title={joined(data?.doc_no, data?.customer_name)}
        subtitle={ended ? t('mobile.subs4.errors.contract_ended') : undefined}
      >
        <Locked on={!manages || ended}>
          <HeadForm head={form} set={set} started={started} />
        </Locked>
      </FormSection>
    </FormScreen>
  );
}
