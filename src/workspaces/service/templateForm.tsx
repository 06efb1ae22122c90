import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { EMPTY_KEY, keysOf, newKey } from '@/core/mergeRows';
import { ToldError } from '@/core/sendOnce';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { moved } from '@/ui/dragList';
import { ChoiceChips, Field, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen, Locked } from '@/ui/formScreen';
import { Icon, type IconName } from '@/ui/icon';
import { Notice } from '@/ui/notice';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useClose } from '@/ui/useClose';
import { useForm } from '@/ui/useRecord';
import { svcErr } from './errors';
import { createTaskTemplate, deleteTaskTemplate, fetchTaskTemplates, itemsOf, type TaskTemplate } from './templates';
import { answerTypeText } from './texts';
import { ANSWER_TYPES, type AnswerType } from './workOrders';

type Item = { key: string; title: string; answer_type: AnswerType; required: boolean };

const newItem = (key = newKey()): Item => ({ key, title: '', answer_type: 'check', required: false });
const itemAsSent = ({ title, required, answer_type }: Item) => ({ title: title.trim(), required, answer_type });
const START = { name: '', service_type: '', items: [newItem(EMPTY_KEY)] as readonly Item[], gone: false };

type Opened = TaskTemplate & { gone?: boolean };
const formOf = (template: Opened): typeof START => {
  const there = itemsOf(template);
  const keys = keysOf(there, ({ title }) => title);
  const items = there.map(({ title, required, answer_type }, i) => ({
    ...{ key: keys[i], title, required },
    answer_type: ANSWER_TYPES.includes(answer_type) ? answer_type : 'check',
  }));
  return {
    ...{ name: template.name, service_type: template.service_type ?? '', gone: !!template.gone },
    items: items.length > 0 ? items : START.items,
  };
};

/**
 * A checklist, or a new one. The server can't change one: what is saved is a new checklist, and the opened one is then
 * deleted. Should that fail, only the deletion is left to do.
 */
export function TemplateForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const close = useClose('/service/templates');
  const [isWritten, setWritten] = useState(false);
  const opened = useRef<TaskTemplate>(undefined);
  const load = async (id: string): Promise<Opened> => {
    if (isWritten && opened.current) return opened.current;
    const found = (await fetchTaskTemplates()).find((one) => one.id === id);
    if (found) opened.current = found;
    if (!opened.current) throw new ToldError(t('mobile.svc2.not_found'));
    return found ?? { ...opened.current, gone: true }; // what was typed can still become a new one
  };
  const record = useForm(id === undefined ? null : () => load(id), formOf, START, {
    errorText: svcErr,
    terms: (there, action) => (action === 'save' && !isWritten ? formOf(there) : undefined),
    rows: { items: itemAsSent },
  });
  const { form, set, refuse } = record;
  const { items } = form;
  const setItems = (change: (items: readonly Item[]) => readonly Item[]) =>
    set((now) => ({ items: change(now.items) }));

  const write = async () => {
    if (!isWritten) {
      await createTaskTemplate({
        name: form.name.trim(),
        service_type: form.service_type.trim() || null,
        items: items.filter(({ title }) => title.trim()).map(itemAsSent),
      });
    }
    if (id === undefined) return;
    setWritten(true);
    await deleteTaskTemplate(id).catch((e) => {
      throw new ToldError(`${t('mobile.svc2.tpl.old_left')} ${svcErr(e, 'delete')}`);
    });
  };
  const save = () => {
    if (!form.name.trim()) return refuse(t('mobile.svc2.tpl.err_name'));
    if (!items.some(({ title }) => title.trim())) return refuse(t('mobile.svc2.tpl.err_items'));
    return record.act('save', write, close);
  };
  const drop = async (id: string) => {
    const question = { title: t('mobile.svc2.tpl.delete_q'), message: t('mobile.svc2.tpl.delete_body') };
    if (await ask({ ...question, yes: t('common.delete'), danger: true }))
      await record.act('delete', () => deleteTaskTemplate(id), close);
  };
  return (
    <FormScreen
      record={record}
      saveLabel={t(id === undefined ? 'mobile.svc2.tpl.create' : 'mobile.svc2.save')}
      onSave={async () => save()}
      onDelete={id === undefined || isWritten || form.gone ? undefined : () => drop(id)}
      deleteLabel={t('mobile.svc2.tpl.delete')}
    >
      <Locked on={isWritten}>
        {form.gone && <Notice tone="orange" text={t('mobile.svc2.tpl.gone')} />}
        <FormSection icon="format-list-checks" title={t('mobile.svc2.tpl.about')}>
          <Field required label={t('mobile.svc2.tpl.name')} value={form.name} onChangeText={(name) => set({ name })} />
          <Field
            label={t('mobile.svc2.wo.service_type')}
            placeholder={t('mobile.svc2.wo.service_type_ph')}
            value={form.service_type}
            onChangeText={(service_type) => set({ service_type })}
          />
        </FormSection>
        <FormSection
          icon="playlist-check"
          title={t('mobile.svc2.tpl.items')}
          subtitle={t('mobile.svc2.tpl.items_hint')}
        >
          {items.map((item, i) => (
            <ItemFields
              key={item.key}
              item={item}
              place={i + 1}
              count={items.length}
              onChange={(change) =>
                setItems((all) => all.map((one) => (one.key === item.key ? { ...one, ...change } : one)))
              }
              onMove={(by) => setItems((all) => moved(all, i, i + by))}
              onRemove={() => setItems((all) => all.filter(({ key }) => key !== item.key))}
            />
          ))}
          <Button
            look="soft"
            icon="plus"
            label={t('mobile.svc2.tpl.add_item')}
            onPress={() => setItems((all) => [...all, newItem()])}
          />
        </FormSection>
      </Locked>
    </FormScreen>
  );
}

type ItemProps = {
  item: Item;
  place: number;
  count: number;
  onChange: (change: Partial<Item>) => void;
  onMove: (by: -1 | 1) => void;
  onRemove: () => void;
};

function ItemFields({ item, place, count, onChange, onMove, onRemove }: ItemProps) {
  const { t } = useTranslation();
  return (
    <View style={[{ gap: 10 }, place > 1 && [kit.divided, { paddingTop: 6 }]]}>
      <View style={[kit.row, { gap: 4 }]}>
        <Text style={[kit.title, kit.fill]}>{place}</Text>
        <IconBtn icon="arrow-up" name={t('mobile.svc2.tpl.move_up')} off={place === 1} onPress={() => onMove(-1)} />
        <IconBtn
          icon="arrow-down"
          name={t('mobile.svc2.tpl.move_down')}
          off={place === count}
          onPress={() => onMove(1)}
        />
        <IconBtn
          danger
          icon="trash-can-outline"
          name={t('mobile.svc2.tpl.remove_item')}
          off={count === 1}
          onPress={onRemove}
        />
      </View>
      <Field
        accessibilityLabel={`${t('mobile.svc2.tpl.item')} ${place}`}
        placeholder={t('mobile.svc2.tpl.item')}
        value={item.title}
        onChangeText={(title) => onChange({ title })}
      />
      <ChoiceChips
        options={ANSWER_TYPES}
        selected={item.answer_type}
        onSelect={(answer_type) => onChange({ answer_type })}
        labelOf={answerTypeText}
      />
      <ToggleRow
        title={t('mobile.svc2.task.required')}
        value={item.required}
        onChange={(required) => onChange({ required })}
      />
    </View>
  );
}

type IconBtnProps = { icon: IconName; name: string; off: boolean; danger?: boolean; onPress: () => void };

const IconBtn = ({ icon, name, off, danger, onPress }: IconBtnProps) => (
  <Tap name={name} disabled={off} onPress={onPress} style={square}>
    <Icon name={icon} size={20} color={off ? colors.border : danger ? colors.danger : colors.textMuted} />
  </Tap>
);
const square = { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' } as const;
