import { useTranslation } from 'react-i18next';
import { ChoiceChips, Field, FormSection, ToggleRow } from '@/ui/form';
import { DigitField } from '@/ui/numberField';
import { PageState } from '@/ui/pageState';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import {
  actionText,
  isBadChance,
  isBadSort,
  isList,
  kindText,
  LISTS,
  NEW_ROW,
  rowBody,
  rowFault,
  rowForm,
  rowsIn,
  type RowForm as Typed,
} from '@/workspaces/crm/lists';
import { type SettingsList, STATUS_ACTIONS, saveSettingsItem } from '@/workspaces/crm/meta';
import { RowForm } from '@/workspaces/crm/rowForm';
import { crmMeta, dealsMeta } from '@/workspaces/crm/setup';
import { Swatches } from '@/workspaces/crm/swatches';

/** A status, a source, a reason or a stage. */
export default function CrmSettingsItem() {
  const { t } = useTranslation();
  const { list, id } = useParams();
  if (!isList(list)) return <PageState error={t('mobile.common.gone')} />;
  return <ItemForm key={`${list} ${id}`} list={list} id={id} />;
}

function ItemForm({ list, id }: { list: SettingsList; id?: string }) {
  const { t } = useTranslation();
  useHeader({ title: t(LISTS[list].title) });
  const form = {
    ...{ id, home: '/crm/settings' as const, toForm: rowForm, start: NEW_ROW },
    check: (typed: Typed) => rowFault(list, typed),
    save: (typed: Typed) => saveSettingsItem(list, id ?? null, rowBody(list, typed)),
    saveLabel: t(id ? 'crm.save' : 'crm.set.add'),
    children: (typed: Typed, set: (change: Partial<Typed>) => void) => (
      <Fields list={list} isNew={!id} form={typed} set={set} />
    ),
  };
  return list === 'deal-stages' ? (
    <RowForm {...form} from={dealsMeta} rowsOf={(deals) => rowsIn(list, { deals })} />
  ) : (
    <RowForm {...form} from={crmMeta} rowsOf={(crm) => rowsIn(list, { crm })} />
  );
}

type FieldsProps = { list: SettingsList; isNew: boolean; form: Typed; set: (change: Partial<Typed>) => void };

function Fields({ list, isNew, form, set }: FieldsProps) {
  const { t } = useTranslation();
  const { kinds, most } = LISTS[list];
  return (
    <FormSection icon="tune-variant" title={isNew ? t('crm.set.new_name') : form.name || '—'}>
      <Field
        required
        label={t('crm.set.name')}
        value={form.name}
        onChangeText={(name) => set({ name })}
        maxLength={most}
      />
      <Field
        label={t('crm.set.sort')}
        value={form.sort}
        onChangeText={(sort) => set({ sort })}
        fault={isBadSort(form.sort) ? t('mobile.crm2.bad_number') : null}
        keyboardType="numbers-and-punctuation"
        maxLength={6}
      />
      {kinds.length > 0 && (
        <ChoiceChips
          label={t('crm.set.kind')}
          options={kinds}
          selected={form.kind}
          onSelect={(kind) => set({ kind })}
          labelOf={kindText}
        />
      )}
      {list === 'deal-stages' && (
        <DigitField
          label={t('crm.deal.stages.prob')}
          value={form.probability}
          onChange={(probability) => set({ probability })}
          fault={isBadChance(form.probability) ? t('mobile.crm2.bad_pct') : null}
          maxLength={3}
        />
      )}
      {list === 'statuses' && form.kind === 'open' && (
        <ChoiceChips
          label={t('crm.act2.col')}
          options={STATUS_ACTIONS}
          selected={form.action}
          onSelect={(action) => set({ action })}
          labelOf={actionText}
        />
      )}
      {kinds.length > 0 && <Swatches value={form.color} onChange={(color) => set({ color })} />}
      <ToggleRow title={t('crm.set.active')} value={form.is_active} onChange={(is_active) => set({ is_active })} />
    </FormSection>
  );
}
