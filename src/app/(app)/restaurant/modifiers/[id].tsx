import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { Across, Field, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen, Locked } from '@/ui/formScreen';
import { fromList } from '@/ui/listRecordForm';
import { DecimalField } from '@/ui/numberField';
import { useClose } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { restErr } from '@/workspaces/restaurant/errors';
import { deleteModifierGroup, fetchModifierGroups, saveModifierGroup } from '@/workspaces/restaurant/menu';
import { Option } from '@/workspaces/restaurant/modifier/option';
import {
  groupBody,
  groupFault,
  groupForm,
  NEW_GROUP,
  newOption,
  type OptionForm,
  optionAsSent,
} from '@/workspaces/restaurant/modifier/rules';

export default function ModifierGroupScreen() {
  const { id = '' } = useParams();
  return <Group key={id} id={id === 'new' ? null : id} />;
}

/** What can be chosen with a dish; without `id` a new group. */
function Group({ id }: { id: string | null }) {
  const { t } = useTranslation();
  const close = useClose('/restaurant/modifiers');
  const readOnly = !useAuthStore(({ claims }) => hasPerm(claims, 'restaurant.menu.manage'));
  const load = (id: string) => fromList(fetchModifierGroups(), id, t('mobile.rest2.errors.group_not_found'));
  const record = useForm(id ? () => load(id) : null, groupForm, NEW_GROUP, {
    errorText: restErr,
    rows: { modifiers: optionAsSent },
  });
  const { form, set } = record;
  useHeader({ title: id ? form.name || t('mobile.rest2.mod.edit') : t('mobile.rest2.mod.new') });

  const save = () => {
    const fault = groupFault(form);
    if (fault) return record.refuse(t(fault));
    return record.act('save', (now) => saveModifierGroup(id, groupBody(form, now)), close);
  };
  const remove = async (id: string) => {
    const message = t('mobile.rest2.mod.delete_confirm', { name: form.name });
    if (await ask({ title: t('mobile.rest2.mod.delete'), message, yes: t('mobile.rest2.delete'), danger: true }))
      await record.act('delete', () => deleteModifierGroup({ id }), close);
  };
  const change = (work: (all: OptionForm[]) => OptionForm[]) =>
    set(({ modifiers }) => ({ modifiers: work(modifiers) }));
  return (
    <FormScreen
      record={record}
      readOnly={readOnly}
      saveLabel={t('mobile.rest2.save')}
      onSave={save}
      onDelete={id ? () => remove(id) : undefined}
      deleteLabel={t('mobile.rest2.mod.delete')}
    >
      <Locked on={readOnly}>
        <FormSection icon="tune-variant" title={t('mobile.rest2.mod.group')}>
          <Field
            required
            label={t('mobile.rest2.mod.name')}
            placeholder={t('mobile.rest2.mod.name_ph')}
            maxLength={120}
            value={form.name}
            onChangeText={(name) => set({ name })}
          />
          <Across>
            {(['min', 'max', 'free'] as const).map((field) => (
              <DecimalField
                key={field}
                minus
                keyboardType="number-pad"
                label={t(`mobile.rest2.mod.${field}`)}
                value={form[field]}
                onChange={(typed) => set({ [field]: typed })}
              />
            ))}
          </Across>
          <ToggleRow
            title={t('mobile.rest2.mod.required')}
            value={form.required}
            onChange={(required) => set({ required })}
          />
        </FormSection>
        <FormSection icon="format-list-bulleted" title={t('mobile.rest2.mod.options')}>
          {form.modifiers.map((option, i) => (
            <Option
              key={option.key}
              option={option}
              first={i === 0}
              set={(fields) =>
                change((all) => all.map((one) => (one.key === option.key ? { ...one, ...fields } : one)))
              }
              onRemove={readOnly ? undefined : () => change((all) => all.filter(({ key }) => key !== option.key))}
            />
          ))}
          {!readOnly && (
            <Button
              look="soft"
              icon="plus"
              label={t('mobile.rest2.mod.add_option')}
              onPress={() => change((all) => [...all, newOption()])}
            />
          )}
        </FormSection>
      </Locked>
    </FormScreen>
  );
}
