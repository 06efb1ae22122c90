import { useTranslation } from 'react-i18next';
import { ChoiceChips, Field, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { avtoErr } from '@/workspaces/avto/errors';
import { type AvtoBay, BAY_KINDS, type BayKind, fetchBays, saveBay } from '@/workspaces/avto/serviceLists';

const START = { name: '', kind: 'lift' as BayKind, active: true };

export default function Bay() {
  const { id } = useParams();
  return <BayForm key={id} id={id} />;
}

/** A place of work: a new one, or the one with this id. */
function BayForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const close = useClose('/avto/service/setup');
  const find = (bays: readonly AvtoBay[]) => bays.find((bay) => bay.id === id);
  const toForm = (bays: AvtoBay[]): typeof START => {
    const bay = find(bays);
    if (!bay) return START;
    return { name: bay.name, kind: BAY_KINDS.includes(bay.kind) ? bay.kind : 'other', active: bay.active };
  };
  const record = useForm(fetchBays, toForm, START, { errorText: avtoErr });
  const { form, set } = record;
  const save = () =>
    record.act(
      'save',
      (bays) => saveBay(id, { ...form, name: form.name.trim(), sort: find(bays)?.sort ?? bays.length }),
      close,
    );
  return (
    <FormScreen record={record} saveLabel={t('avto.save')} onSave={save} disabled={!form.name.trim()}>
      <FormSection icon="garage-variant" title={t('svcA.bays_title')}>
        <Field
          required
          label={t('mobile.avto2.name')}
          placeholder={t('svcA.bay_name_ph')}
          value={form.name}
          onChangeText={(name) => set({ name })}
        />
        <ChoiceChips
          label={t('mobile.avto2.kind')}
          options={BAY_KINDS}
          selected={form.kind}
          onSelect={(kind) => set({ kind })}
          labelOf={(kind) => t(`svcA.bk_${kind}`)}
        />
        {id && (
          <ToggleRow title={t('mobile.avto2.active')} value={form.active} onChange={(active) => set({ active })} />
        )}
      </FormSection>
    </FormScreen>
  );
}
