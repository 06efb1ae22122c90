import { useTranslation } from 'react-i18next';
import { ask } from '@/ui/dialog';
import { Field, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { useClose } from '@/ui/useClose';
import { useForm } from '@/ui/useRecord';
import { errText } from '../errors';
import { deleteScaleGroup, loadGroupForm, type ScaleGroup, saveScaleGroup } from '../scales';
import { groupDraft, newGroup, offeredProducts, placeOf } from './drafts';
import { DepartmentSection, ProductSection } from './groupSections';
import { PlaceField } from './placeField';

const whyNot = errText('sc.err');

/** A new group of scales, or the one with this id. */
export function ScaleGroupForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/inventory/scales/groups');
  const record = useForm(
    () => loadGroupForm(id),
    ({ group }) => (group ? groupDraft(group) : newGroup),
    newGroup,
    { errorText: whyNot, terms: ({ group }) => (group ? groupDraft(group) : undefined) },
  );
  const { form, set } = record;
  const { group = null, places = [], items = [] } = record.data ?? {};
  const location_id = placeOf(form.location_id, !id, places);

  const save = () => {
    const name = form.name.trim();
    if (!name || !location_id) return record.refuse(t('mobile.inv2.sc.err.required'));
    return record.act('save', () => saveScaleGroup(id, { ...form, name, location_id }), close);
  };
  const remove = async ({ id, name }: ScaleGroup) => {
    const sure = await ask({
      title: t('mobile.inv2.sc.group_delete_title'),
      message: `${t('mobile.inv2.sc.group_delete_confirm', { name })}\n\n${t('mobile.inv2.sc.group_delete_hint')}`,
      yes: t('common.delete'),
      danger: true,
    });
    if (sure) await record.act('delete', () => deleteScaleGroup(id), close);
  };
  return (
    <FormScreen
      saveLabel={t('common.save')}
      onSave={save}
      record={record}
      onDelete={group ? () => remove(group) : undefined}
      deleteLabel={t('common.delete')}
    >
      <FormSection icon="folder-multiple-outline" title={t('mobile.inv2.sc.section_main')}>
        <Field
          label={t('mobile.inv2.sc.group_name')}
          required
          maxLength={100}
          value={form.name}
          onChangeText={(name) => set({ name })}
        />
        <PlaceField places={places} value={location_id} onChange={(place) => set({ location_id: place })} />
        <ToggleRow title={t('mobile.inv2.sc.active')} value={form.active} onChange={(active) => set({ active })} />
      </FormSection>
      <DepartmentSection departments={form.departments} onChange={(departments) => set({ departments })} />
      <ProductSection
        offered={offeredProducts(items)}
        chosen={form.product_ids}
        onChange={(product_ids) => set({ product_ids })}
      />
    </FormScreen>
  );
}
