import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { Field } from '@/ui/form';
import { Panel } from '@/ui/panel';
import type { useRecord } from '@/ui/useRecord';
import { PRJ_ACTIONS, type Project, type ProjectAction, setProjectStatus } from '../projects';
import { actionText } from '../texts';

type Props = {
  project: Project;
  /** Held by the page, which forgets a card that is scrolled far away. */
  reason: string;
  setReason: (reason: string) => void;
  record: Pick<ReturnType<typeof useRecord<Project>>, 'act' | 'busy' | 'refuse'>;
};

/** Moves the project on; why it was cancelled must be said. */
export function StatusCard({ project: { id, name, status }, reason, setReason, record }: Props) {
  const { t } = useTranslation();
  const take = async (action: ProjectAction) => {
    const note = reason.trim() || null;
    if (action === 'cancel' && !note) return record.refuse(t('prj.errors.reason_required'));
    const label = actionText(action);
    if (!(await ask({ title: label, message: name, yes: label, danger: action === 'cancel' }))) return;
    await record.act(
      action,
      () => setProjectStatus(id, action, note),
      () => setReason(''),
    );
  };
  return (
    <Panel title={t('prj.task.status')} gap={10}>
      <Field
        accessibilityLabel={t('prj.reason')}
        placeholder={t('prj.reason')}
        value={reason}
        onChangeText={setReason}
        maxLength={2000}
      />
      <View style={{ gap: 8 }}>
        {PRJ_ACTIONS[status].map((action) => (
          <Button
            key={action}
            label={actionText(action)}
            look={action === 'cancel' ? 'line' : 'soft'}
            tone={action === 'cancel' ? 'red' : 'purple'}
            busy={record.busy === action}
            disabled={record.busy !== null}
            onPress={() => take(action)}
          />
        ))}
      </View>
    </Panel>
  );
}
