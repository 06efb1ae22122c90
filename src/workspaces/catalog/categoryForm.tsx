import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { type Category, deleteCategory, fetchCategories, saveCategory } from '@/core/catalog';
import { Field, FieldLabel, FormSection } from '@/ui/form';
import { ListField } from '@/ui/listField';
import { RecordForm } from '@/ui/listRecordForm';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { categoryVisual } from './categoryVisual';

const toForm = ({ name, parent_id }: Category) => ({ name, parent: parent_id ?? null });

export function CategoryForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const list = useFresh(fetchCategories, { focus: false }); // a new category may be typed before it has come
  const parents = (list.data ?? []).filter((category) => category.id !== id);
  return (
    <RecordForm
      home="/manage/inventory/categories"
      id={id}
      list={fetchCategories}
      toForm={toForm}
      start={{ name: '', parent: null as string | null }}
      check={({ name }) => (name.trim() ? null : t('mobile.categories_form.required_name'))}
      save={({ name, parent }) => saveCategory(id, { name: name.trim(), parent_id: parent })}
      saveLabel={t('mobile.categories_form.save')}
      remove={{
        title: () => t('mobile.categories_form.delete_confirm_title'),
        message: t('mobile.categories_form.delete_confirm_message'),
        yes: t('mobile.categories_form.delete'),
        run: deleteCategory,
      }}
    >
      {(form, set) => (
        <>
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
            <ListField
              list={list}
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
        </>
      )}
    </RecordForm>
  );
}
