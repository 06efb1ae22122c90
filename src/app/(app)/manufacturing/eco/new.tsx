import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { useMenuAllowed } from '@/core/access';
import { Field, FormSection } from '@/ui/form';
import { joined } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { ListField } from '@/ui/listField';
import { kit } from '@/ui/styles';
import { TypedDateField } from '@/ui/typedDateField';
import { useLeave } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { fetchBoms } from '@/workspaces/manufacturing/boms';
import { createEco } from '@/workspaces/manufacturing/ecos';
import { mfgErr } from '@/workspaces/manufacturing/errors';
import { bomStatusText } from '@/workspaces/manufacturing/texts';

const START = {
  bom_id: null as string | null,
  title: '',
  reason: '',
  requested_by: '',
  /** Null while what is typed is no date. */
  effective: '' as string | null,
};

/** Asks for a change of a recipe that is in use. */
export default function NewEco() {
  const { bom } = useParams();
  return <EcoForm key={bom} bom={bom ?? null} />;
}

function EcoForm({ bom }: { bom: string | null }) {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const canOpen = useMenuAllowed()('/manufacturing/eco');
  const boms = useFresh(() => fetchBoms(), { focus: false, errorText: mfgErr });
  const record = useForm(null, () => START, { ...START, bom_id: bom }, { errorText: mfgErr });
  const { form, set, refuse } = record;
  const save = () => {
    const { bom_id, effective } = form;
    if (!bom_id) return refuse(t('mobile.mfg2.pln.eco.err_bom'));
    if (!form.title.trim()) return refuse(t('mobile.mfg2.pln.eco.err_title'));
    if (effective === null) return refuse(t('mobile.mfg2.bad_date'));
    const input = {
      bom_id,
      title: form.title.trim(),
      reason: form.reason.trim() || null,
      requested_by_name: form.requested_by.trim() || null,
      effective_date: effective || null,
    };
    return record.act(
      'save',
      () => createEco(input),
      ({ id, new_bom_id }) =>
        leave(() =>
          canOpen
            ? router.replace({ pathname: '/manufacturing/eco/[id]', params: { id } })
            : router.replace({ pathname: '/manufacturing/boms/[id]', params: { id: new_bom_id ?? bom_id } }),
        ),
    );
  };
  return (
    <FormScreen record={record} saveLabel={t('mobile.mfg2.pln.eco.create')} onSave={save}>
      <FormSection icon="swap-horizontal" title={t('mobile.mfg2.pln.eco.new_title')}>
        <Text style={kit.muted}>{t('mobile.mfg2.pln.eco.new_hint')}</Text>
        <ListField
          list={boms}
          captioned
          required
          icon="file-tree-outline"
          title={t('mobile.mfg2.pln.eco.bom')}
          placeholder={t('mobile.mfg2.pln.eco.pick_bom')}
          options={(boms.data ?? []).map((one) => ({
            id: one.id,
            label: `${joined(one.bom_no, `v${one.version}`, one.product_name || one.name)} (${bomStatusText(one.status)})`,
          }))}
          selectedId={form.bom_id ?? undefined}
          onSelect={(bom_id) => set({ bom_id })}
        />
        <Field
          required
          label={t('mobile.mfg2.pln.eco.f_title')}
          placeholder={t('mobile.mfg2.pln.eco.f_title_ph')}
          value={form.title}
          onChangeText={(title) => set({ title })}
        />
        <Field
          multiline
          label={t('mobile.mfg2.pln.eco.f_reason')}
          placeholder={t('mobile.mfg2.pln.eco.f_reason_ph')}
          value={form.reason}
          onChangeText={(reason) => set({ reason })}
        />
        <Field
          label={t('mobile.mfg2.pln.eco.f_requested_by')}
          placeholder={t('mobile.mfg2.pln.eco.f_requested_by_ph')}
          value={form.requested_by}
          onChangeText={(requested_by) => set({ requested_by })}
        />
        <TypedDateField
          label={t('mobile.mfg2.pln.eco.f_effective')}
          value={form.effective}
          onChange={(effective) => set({ effective })}
          invalidText={t('mobile.mfg2.bad_date')}
        />
      </FormSection>
    </FormScreen>
  );
}
