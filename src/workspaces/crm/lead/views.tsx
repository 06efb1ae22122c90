import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { ErrorLine } from '@/ui/errorLine';
import { Field, ToggleRow } from '@/ui/form';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useForm } from '@/ui/useRecord';
import { crmErr } from '../errors';
import {
  cleanFilters,
  deleteView,
  type LeadFilters,
  PRESETS,
  type SavedView,
  sameFilters,
  saveView,
} from '../leadFilters';

const PRESET_NAMES = Object.keys(PRESETS) as (keyof typeof PRESETS)[];
const isPreset = (key: string): key is keyof typeof PRESETS => key in PRESETS;

/** The preset or the saved view that shows just this. */
export const activeView = (filters: LeadFilters, views: readonly SavedView[]): string | undefined =>
  PRESET_NAMES.find((name) => sameFilters(PRESETS[name], filters)) ??
  views.find((view) => sameFilters(view.filters, filters))?.id;

type ChipsProps = { views: readonly SavedView[]; active?: string; onApply: (filters: LeadFilters) => void };

/** Filters in one press: the usual ones, and those that people have saved. */
export function ViewChips({ views, active, onApply }: ChipsProps) {
  const { t } = useTranslation();
  const viewOf = (key: string) => views.find(({ id }) => id === key);
  return (
    <ChipSet
      scroll
      look="pill"
      options={[...PRESET_NAMES, ...views.map(({ id }) => id)]}
      value={active}
      onChange={(key) => onApply(isPreset(key) ? PRESETS[key] : cleanFilters({ ...viewOf(key)?.filters }))}
      labelOf={(key) => (isPreset(key) ? t(`crm.views.p_${key}`) : (viewOf(key)?.name ?? ''))}
      iconOf={(key) => {
        if (isPreset(key)) return undefined;
        return viewOf(key)?.shared ? 'account-multiple-outline' : 'bookmark-outline';
      }}
    />
  );
}

type KeepProps = {
  filters: LeadFilters;
  views: readonly SavedView[];
  active?: string;
  /** Whether the user may save one for everybody. */
  shares: boolean;
  onChange: (views: SavedView[]) => void;
};

/** Saves the filters under a name, or deletes the user's own view that shows. */
export function KeepView({ filters, views, active, shares, onChange }: KeepProps) {
  const { t } = useTranslation();
  const [naming, setNaming] = useState(false);
  const start = { name: '', shared: false };
  const { form, set, reset, busy, refusal, act } = useForm(null, () => start, start, { errorText: crmErr });
  const own = views.find(({ id, mine }) => id === active && mine);
  const close = () => {
    setNaming(false);
    reset();
  };
  const save = () =>
    act(
      'save',
      () => saveView({ name: form.name.trim(), filters, shared: form.shared }),
      (view) => {
        onChange([...views, view]);
        close();
      },
    );
  const remove = (id: string) =>
    act(
      'delete',
      () => deleteView(id),
      () => onChange(views.filter((view) => view.id !== id)),
    );
  const isFiltered = Object.keys(filters).some((name) => name !== 'q');
  return (
    <>
      {own && (
        <Tap onPress={() => remove(own.id)} disabled={busy !== null}>
          <Text style={[kit.link, kit.error]}>{t('crm.views.delete')}</Text>
        </Tap>
      )}
      {!active && isFiltered && !naming && (
        <Tap onPress={() => setNaming(true)}>
          <Text style={kit.link}>{t('crm.views.save')}</Text>
        </Tap>
      )}
      {!active && isFiltered && naming && (
        <Panel>
          <Field
            autoFocus
            label={t('crm.views.name')}
            value={form.name}
            onChangeText={(name) => set({ name })}
            maxLength={80}
          />
          {shares && (
            <ToggleRow title={t('crm.views.for_all')} value={form.shared} onChange={(shared) => set({ shared })} />
          )}
          <View style={kit.row}>
            <Button look="soft" label={t('common.cancel')} onPress={close} style={kit.fill} />
            <Button
              label={t('crm.save')}
              disabled={!form.name.trim()}
              busy={busy === 'save'}
              onPress={save}
              style={kit.fill}
            />
          </View>
        </Panel>
      )}
      {refusal && <ErrorLine text={refusal} />}
    </>
  );
}
