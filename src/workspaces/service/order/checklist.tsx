import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Bin } from '@/ui/bin';
import { ErrorLine } from '@/ui/errorLine';
import { orNone } from '@/ui/listField';
import { isBadNumber } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { TextSheet } from '@/ui/textSheet';
import { colors } from '@/ui/theme';
import { TickBox } from '@/ui/tickBox';
import { useFresh } from '@/ui/useFresh';
import { svcErr } from '../errors';
import { fetchTaskTemplates, type TaskTemplate } from '../templates';
import { typedDec } from '../texts';
import { answerTask, applyTemplate, isEditable, removeTask, type TaskAnswer, type WoTask } from '../workOrders';
import type { BlockProps } from './block';
import { PickButton } from './pickButton';
import { openTasks, useRights } from './rules';
import { Section } from './section';

const answerOf = (task: WoTask) =>
  String((task.answer_type === 'number' ? task.answer_number : task.answer_text) ?? '');

/** What is to be done and answered on the spot. */
export function Checklist({ order, busy, refusal, refuse, act }: BlockProps) {
  const { t } = useTranslation();
  const changes = useRights().create && isEditable(order);
  const [asked, setAsked] = useState<WoTask | null>(null); // the one being answered
  const { id, tasks } = order;
  const open = openTasks(order);
  if (tasks.length === 0 && !changes) return null;
  const isNumber = asked?.answer_type === 'number';
  const ask = (task: WoTask) => {
    refuse(null); // it is not about this one
    setAsked(task);
  };
  /** The sheet stays open until the answer has arrived. */
  const answer = async (task: WoTask, text: string) => {
    const figure = text && typedDec(text, { isBad: isBadNumber });
    if (isNumber && text && !figure) {
      refuse(t('mobile.svc2.err_amount'));
      return false;
    }
    const body: TaskAnswer = isNumber ? { answer_number: figure } : { answer_text: text };
    let done = false;
    await act(
      `answer ${task.id}`,
      () => answerTask(id, task.id, body),
      () => {
        done = true;
        setAsked(null);
      },
    );
    return done;
  };
  return (
    <Section
      title={t('mobile.svc2.task.title')}
      add={changes && { to: { pathname: '/service/work-orders/line', params: { id, type: 'task' } } }}
      empty={tasks.length === 0 && t('mobile.svc2.task.empty')}
    >
      {open > 0 && <Text style={kit.muted}>{t('mobile.svc2.task.required_open_n', { n: open })}</Text>}
      {tasks.map((task, i) => (
        <Task
          key={task.id}
          task={task}
          first={i === 0}
          onTick={changes ? () => act('tick', () => answerTask(id, task.id, { done: !task.done })) : undefined}
          onAnswer={changes ? () => ask(task) : undefined}
          onRemove={changes ? () => act('task', () => removeTask(id, task.id)) : undefined}
        />
      ))}
      {changes && (
        <Templates
          busy={busy === 'template'}
          onPick={(template) => act('template', () => applyTemplate(id, template))}
        />
      )}
      {asked && (
        <TextSheet
          key={asked.id}
          visible
          keep
          title={asked.title}
          initial={answerOf(asked)}
          min={0}
          confirm={t('mobile.svc2.save')}
          busy={busy === `answer ${asked.id}`}
          isBad={isNumber ? isBadNumber : undefined}
          onSubmit={(text) => answer(asked, text)}
          onClose={() => busy === null && setAsked(null)}
        >
          {refusal && <ErrorLine text={refusal} />}
        </TextSheet>
      )}
    </Section>
  );
}

type TaskProps = {
  task: WoTask;
  first: boolean;
  onTick?: () => Promise<unknown>;
  onAnswer?: () => void;
  onRemove?: () => Promise<unknown>;
};

function Task({ task, first, onTick, onAnswer, onRemove }: TaskProps) {
  const { t } = useTranslation();
  const { title, answer_type, done, required } = task;
  const isTyped = answer_type === 'text' || answer_type === 'number';
  const hint = isTyped ? t('mobile.svc2.task.tap_answer') : t('mobile.svc2.task.attach_photo');
  const sub = (isTyped && answerOf(task)) || (onAnswer && answer_type !== 'check' && hint);
  const box = <TickBox on={done} />;
  return (
    <View style={[kit.row, { minHeight: 48 }, !first && kit.divided]}>
      {onTick ? (
        <Tap role="checkbox" on={done} name={title} onPress={onTick}>
          {box}
        </Tap>
      ) : (
        box
      )}
      <Tap style={[kit.fill, { paddingVertical: 8 }]} onPress={isTyped ? onAnswer : undefined}>
        <Text style={[kit.text, done && { color: colors.textMuted }]}>
          {title}
          {required && <Text style={{ color: colors.danger }}> *</Text>}
        </Text>
        {!!sub && <Text style={kit.muted}>{sub}</Text>}
      </Tap>
      {onRemove && <Bin name={`${t('common.delete')}: ${title}`} onPress={onRemove} />}
    </View>
  );
}

type TemplatesProps = { busy: boolean; onPick: (template: TaskTemplate) => unknown };

/** Adds the tasks of a ready checklist. */
function Templates({ busy, onPick }: TemplatesProps) {
  const { t } = useTranslation();
  const list = useFresh(
    orNone(() => fetchTaskTemplates()),
    { focus: false, errorText: svcErr },
  );
  const active = (list.data ?? []).filter((one) => one.active);
  if (active.length === 0 && !list.error) return null;
  return (
    <PickButton
      list={list}
      options={active.map(({ id, name }) => ({ id, label: name }))}
      title={t('mobile.svc2.task.template')}
      label={t('mobile.svc2.task.apply_template')}
      icon="playlist-check"
      busy={busy}
      onPick={(id) => {
        const template = active.find((one) => one.id === id);
        if (template) onPick(template);
      }}
    />
  );
}
