import { useTranslation } from 'react-i18next';
import { ask } from '@/ui/dialog';
import { Field, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { PageState } from '@/ui/pageState';
import { useAction } from '@/ui/useAction';
import { useClose } from '@/ui/useClose';
import { useFill } from '@/ui/useFill';
import { useFresh } from '@/ui/useFresh';
import { errText } from '../errors';
import { deleteScaleGroup, loadGroupForm, saveScaleGroup } from '../scales';
import { groupDraft, newGroup, offeredProducts, placeOf } from './drafts';
import { DepartmentSection, ProductSection } from './groupSections';
import { PlaceField } from './placeField';

const whyNot = errText('sc.err');

/** A new group of scales, or the one with this id. */
export function ScaleGroupForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/inventory/scales/groups');
  const loaded = useFresh(() => loadGroupForm(id), {
    question: id,
    focus: false,
    errorText: whyNot,
  });
  const { busy, error, setError, run } = useAction(whyNot);
  const { group = null, places = [], items = [] } = loaded.data ?? {};
  const { form, set } = useFill(group, groupDraft, newGroup);
  const location_id = placeOf(form.location_id, !id, places);
  const retry = () => loaded.reload();

  if (!loaded.data && (id || !loaded.error)) return <PageState error={loaded.error} onRetry={retry} />;

  const save = () => {
    const name = form.name.trim();
    if (!name || !location_id) return setError(t('mobile.inv2.sc.err.required'));
    return run('save', async () => {
      const body = { ...form, name, location_id };
      await saveScaleGroup(id, body);
      close();
    });
  };
  const remove = async () => {
    const sure = await ask({
      title: t('mobile.inv2.sc.group_delete_title'),
      message: `${t('mobile.inv2.sc.group_delete_confirm', { name: group?.name })}\n\n${t('mobile.inv2.sc.group_delete_hint')}`,
      yes: t('common.delete'),
      danger: true,
    });
    if (!sure || !id) return;
    await run('delete', () => deleteScaleGroup(id).then(close));
  };
  return (
    <FormScreen
      saveLabel={t('common.save')}
      onSave={save}
      saving={busy === 'save'}
      error={error ?? (loaded.data ? null : loaded.error)}
      secondaryLabel={t('common.retry')}
      onSecondary={loaded.data ? undefined : retry}
      onDelete={group ? remove : undefined}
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
