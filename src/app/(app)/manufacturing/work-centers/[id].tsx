import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { ask } from '@/ui/dialog';
import { joined } from '@/ui/format';
import { FormScreen, Locked } from '@/ui/formScreen';
import { useClose, useLeave } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { mfgErr } from '@/workspaces/manufacturing/errors';
import { forgetWorkCenters } from '@/workspaces/manufacturing/lists';
import { CenterCard } from '@/workspaces/manufacturing/workCenter/card';
import { CenterFields } from '@/workspaces/manufacturing/workCenter/fields';
import { faultOf, START, toBody, toForm } from '@/workspaces/manufacturing/workCenter/form';
import { deleteWorkCenter, fetchWorkCenter, saveWorkCenter } from '@/workspaces/manufacturing/workCenters';

export default function WorkCenterScreen() {
  const { id } = useParams<{ id?: string }>();
  return <CenterEditor key={id} id={id === 'new' ? undefined : id} />;
}

function CenterEditor({ id }: { id?: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const close = useClose('/manufacturing/work-centers');
  const readOnly = !useAuthStore(({ claims }) =>
    hasPerm(claims, 'manufacturing.plan', 'manufacturing.settings.manage'),
  );
  const record = useForm(id ? () => fetchWorkCenter(id) : null, toForm, START, { errorText: mfgErr });
  const { data, form } = record;
  useHeader({ title: id ? joined(data?.code, data?.name) : t('mobile.mfg2.core.wc.new_title') });
  const save = () => {
    const fault = faultOf(form);
    if (fault) return record.refuse(t(fault));
    return record.act(
      'save',
      () => saveWorkCenter(id, toBody(form)),
      (saved) => {
        forgetWorkCenters();
        if (id) return close();
        leave(() => router.replace({ pathname: '/manufacturing/work-centers/[id]', params: { id: saved.id } }));
      },
    );
  };
  const drop = async (id: string) => {
    const agreed = await ask({
      title: t('mobile.mfg2.core.wc.delete'),
      message: t('mobile.mfg2.core.wc.delete_confirm'),
      yes: t('mobile.mfg2.core.wc.delete_yes'),
      danger: true,
    });
    if (!agreed) return;
    await record.act(
      'delete',
      () => deleteWorkCenter({ id }),
      () => {
        forgetWorkCenters();
        close();
      },
    );
  };
  return (
    <FormScreen
      record={record}
      readOnly={readOnly}
      saveLabel={t('common.save')}
      onSave={save}
      onDelete={id ? () => drop(id) : undefined}
      deleteLabel={t('mobile.mfg2.core.wc.delete')}
    >
      <Locked on={readOnly}>
        <CenterFields form={form} set={record.set} center={data} />
      </Locked>
      {data && <CenterCard center={data} />}
    </FormScreen>
  );
}
