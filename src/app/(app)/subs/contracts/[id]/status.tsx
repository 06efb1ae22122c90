import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { DateField } from '@/ui/dateField';
import { businessToday } from '@/ui/days';
import { ask } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { Field, FormSection } from '@/ui/form';
import { fmtDate, joined } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { useClose } from '@/ui/useClose';
import { useBusinessToday } from '@/ui/useDay';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { SubsStatusPill } from '@/workspaces/subs/contract/statusPill';
import { fetchContract, type StatusStep, setContractStatus } from '@/workspaces/subs/contracts';
import { subsErr } from '@/workspaces/subs/errors';

/** `day`: of the cancellation today's, as long as nobody has chosen one. */
const START = { day: '', reason: '' };

export default function SubsContractStatus() {
  const { id = '', action } = useParams();
  const isTrial = action === 'trial';
  return <Change key={`${id} ${isTrial}`} id={id} isTrial={isTrial} />;
}

/** The steps that need a day: the trial of a contract, and its end. */
function Change({ id, isTrial }: { id: string; isTrial: boolean }) {
  const { t } = useTranslation();
  const close = useClose({ pathname: '/subs/contracts/[id]', params: { id } });
  const manages = useAuthStore(({ claims }) => hasPerm(claims, 'subs.manage'));
  const today = useBusinessToday();
  const title = t(isTrial ? 'mobile.subs4.trial' : 'mobile.subs4.cancel');
  useHeader({ title });
  const record = useForm(
    () => fetchContract(id),
    () => START,
    START,
    {
      errorText: subsErr,
      terms: ({ status, start_date, mrr, cancel_effective }) => [status, start_date, mrr, cancel_effective ?? null],
    },
  );
  const { data, form, set } = record;
  const start = data?.start_date ?? '';
  const day = form.day || (isTrial ? '' : today);
  const isEarly = isTrial ? day !== '' && day < start : day < today;
  const send = (step: StatusStep) => record.act('save', () => setContractStatus(id, step), close);
  const save = async () => {
    if (isTrial) return send({ action: 'trial', trial_until: day });
    const effective = form.day || businessToday();
    const message = t('mobile.subs4.confirm_cancel', { date: fmtDate(effective) });
    if (await ask({ title, message, yes: title, danger: true }))
      await send({ action: 'cancel', effective, reason: form.reason.trim() });
  };
  return (
    <FormScreen
      record={record}
      danger={!isTrial}
      saveLabel={title}
      onSave={save}
      disabled={!manages || !day || isEarly || (!isTrial && !form.reason.trim())}
    >
      <FormSection
        icon={isTrial ? 'timer-sand' : 'close-circle-outline'}
        title={joined(data?.doc_no, data?.customer_name)}
        subtitle={isTrial ? t('mobile.subs4.trial_hint', { date: fmtDate(start) }) : t('mobile.subs4.cancel_hint')}
      >
        {data && <SubsStatusPill s={data.status} />}
        <DateField
          label={t(isTrial ? 'mobile.subs4.trial_until' : 'mobile.subs4.cancel_eff')}
          value={day}
          onChange={(day) => set({ day })}
        />
        {isEarly && (
          <ErrorLine
            text={t(isTrial ? 'mobile.subs4.errors.trial_until_required' : 'mobile.subs4.errors.cancel_in_past')}
          />
        )}
        {!isTrial && (
          <Field
            required
            multiline
            label={t('mobile.subs4.cancel_reason')}
            value={form.reason}
            onChangeText={(reason) => set({ reason })}
            maxLength={2000}
          />
        )}
      </FormSection>
    </FormScreen>
  );
}
