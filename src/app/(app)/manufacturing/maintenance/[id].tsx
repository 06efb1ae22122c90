import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useMenuAllowed } from '@/core/access';
import { hasPerm, useAuthStore } from '@/core/session';
import { ask } from '@/ui/dialog';
import { FormScreen, Locked } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { useClose, useLeave } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { mfgErr } from '@/workspaces/manufacturing/errors';
import {
  fetchMaintenanceRequest,
  type MaintenanceRequest,
  maintenanceAction,
  saveMaintenance,
} from '@/workspaces/manufacturing/maintenance';
import { ProductChoice } from '@/workspaces/manufacturing/productField';
import { RequestFacts } from '@/workspaces/manufacturing/service/requestFacts';
import { RequestFields } from '@/workspaces/manufacturing/service/requestFields';
import {
  faultOf,
  hasBadPart,
  partAsSent,
  type RequestForm,
  START,
  toBody,
  toForm,
} from '@/workspaces/manufacturing/service/requestForm';

export default function MaintenanceRequestScreen() {
  const { id } = useParams<{ id?: string }>();
  return <Request key={id} id={id === 'new' ? undefined : id} />;
}

/** What a user agrees to: to the work as it stands, and to its state alone where nothing else counts. */
const terms = (there: MaintenanceRequest, action: string) =>
  action === 'start' || action === 'cancel' ? there.status : [there.status, toForm(there)];

/** Work on a machine or a work centre, with the spare parts that it takes. */
function Request({ id }: { id?: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const close = useClose('/manufacturing');
  const canOpen = useMenuAllowed()('/manufacturing/maintenance');
  const manages = useAuthStore(({ claims }) => hasPerm(claims, 'manufacturing.maintenance'));
  const [saved, setSaved] = useState(false);
  const record = useForm(id ? () => fetchMaintenanceRequest(id) : null, toForm, START, {
    errorText: mfgErr,
    terms,
    rows: { parts: partAsSent },
  });
  const { data, touched } = record;
  const isOpen = !data || data.status === 'planned' || data.status === 'in_progress';
  const readOnly = id !== undefined && !(isOpen && manages);
  const form = readOnly && data ? toForm(data) : record.form; // what was typed into one that has been closed is past
  useHeader({
    title: id ? (data?.req_no ?? t('mobile.mfg2.hub.maintenance')) : t('mobile.mfg2.qual.maint.new_request_title'),
  });
  const set = (change: Partial<RequestForm>) => {
    setSaved(false);
    record.set(change);
  };
  const isReady = () => {
    const fault = faultOf(form);
    if (fault) record.refuse(t(fault));
    return !fault;
  };
  const save = () => {
    setSaved(false);
    if (!isReady()) return;
    return record.act(
      'save',
      () => saveMaintenance(id, toBody(form)),
      (made) => {
        if (id) {
          record.reset();
          setSaved(true);
        } else if (canOpen) {
          leave(() => router.replace({ pathname: '/manufacturing/maintenance/[id]', params: { id: made.id } }));
        } else close();
      },
    );
  };
  const finish = () => {
    setSaved(false);
    if (touched && !isReady()) return;
    return record.act(
      'finish',
      async (now) => maintenanceAction(touched ? await saveMaintenance(now.id, toBody(form)) : now, 'finish'),
      record.reset,
    );
  };
  const step = (action: 'start' | 'cancel') => {
    setSaved(false);
    return record.act(action, (now) => maintenanceAction(now, action));
  };
  const cancel = async () => {
    const title = t('mobile.mfg2.qual.maint.btn_cancel');
    const message = t('mobile.mfg2.qual.maint.confirm_cancel');
    if (await ask({ title, message, yes: title, no: t('common.close'), danger: true })) await step('cancel');
  };
  return (
    <ProductChoice>
      <FormScreen record={record} readOnly={readOnly} saveLabel={t('common.save')} onSave={save}>
        {saved && <Notice tone="green" text={t('mobile.mfg2.w3.saved')} onClose={() => setSaved(false)} />}
        {data && (
          <RequestFacts
            request={data}
            acts={!readOnly}
            busy={record.busy}
            canFinish={!hasBadPart(form)}
            onStart={() => step('start')}
            onFinish={finish}
            onCancel={cancel}
          />
        )}
        <Locked on={readOnly}>
          <RequestFields key={String(readOnly)} form={form} set={set} request={data} readOnly={readOnly} />
        </Locked>
      </FormScreen>
    </ProductChoice>
  );
}
