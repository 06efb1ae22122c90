import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { type Category, deleteCategory, fetchCategories, saveCategory } from '@/core/catalog';
import { ask } from '@/ui/dialog';
import { errorText } from '@/ui/errors';
import { Field, FieldLabel, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { PageState } from '@/ui/pageState';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { useClose } from '@/ui/useClose';
import { useFill } from '@/ui/useFill';
import { useFresh } from '@/ui/useFresh';
import { categoryVisual } from './categoryVisual';

const saveError = (e: unknown) => errorText(e, { none: 'mobile.mgmt.save_failed' });

export function CategoryForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/inventory/categories');
  const { data, error: loadError, reload } = useFresh(fetchCategories, { question: id, focus: false, errorText });
  const action = useAction(saveError);
  const toForm = (all: Category[]) => {
    const own = all.find((c) => c.id === id);
    return { name: own?.name ?? '', parent: own?.parent_id ?? null };
  };
  // A new category may be typed before the list of parents has come.
  const { form, set } = useFill(id ? data : null, toForm, { name: '', parent: null as string | null });

  if (id && !data) return <PageState error={loadError} onRetry={() => reload()} />;

  const save = () => {
    const name = form.name.trim();
    if (!name) return action.setError(t('mobile.categories_form.required_name'));
    return action.run('save', async () => {
      await saveCategory(id, { name, parent_id: form.parent });
      close();
    });
  };
  const remove = async () => {
    const sure = await ask({
      title: t('mobile.categories_form.delete_confirm_title'),
      message: t('mobile.categories_form.delete_confirm_message'),
      yes: t('mobile.categories_form.delete'),
      danger: true,
    });
    if (!sure || !id) return;
    await deleteCategory(id).then(close, (e) => action.setError(errorText(e, { none: 'mobile.mgmt.delete_failed' })));
  };
  const parents = (data ?? []).filter((c) => c.id !== id);
  return (
    <FormScreen
      saveLabel={t('mobile.categories_form.save')}
      onSave={save}
      saving={action.busy !== null}
      error={action.error ?? loadError}
      onDelete={id ? remove : undefined}
      deleteLabel={t('mobile.categories_form.delete')}
    >
      <FormSection>
        <Field
          label={t('mobile.categories_form.name')}
          required
          autoCapitalize="sentences"
          placeholder={t('mobile.mgmt.category_name_placeholder')}
          helper={t('mobile.mgmt.category_name_help')}
          value={form.name}
          onChangeText={(name) => set({ name })}
        />
      </FormSection>
      <FormSection>
        <FieldLabel>{t('mobile.categories_form.parent')}</FieldLabel>
        <SelectField
          title={t('mobile.categories_form.parent')}
          icon="cube-outline"
          options={[
            { id: null, label: t('mobile.categories_form.no_parent') },
            ...parents.map((c) => ({ id: c.id, label: c.name, ...categoryVisual(c.name) })),
          ]}
          selectedId={form.parent}
          onSelect={(parent) => set({ parent })}
        />
        <Text style={kit.muted}>{t('mobile.mgmt.parent_help')}</Text>
      </FormSection>
    </FormScreen>
  );
}
