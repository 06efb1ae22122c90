import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { fmtDate, joined } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { kit } from '@/ui/styles';
import { useUtcToday } from '@/ui/useDay';
import type { PrjTask } from '../projects';
import { isLate } from '../rules';
import { taskStatusText } from '../texts';

type Props = { task: PrjTask; owner: string; project: string; first: boolean };

export function TaskRow({ task, owner, project, first }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const late = isLate(task, useUtcToday(), ['done', 'cancelled']);
  return (
    <InnerRow
      first={first}
      title={task.title}
      sub={joined(taskStatusText(task.status), owner, task.due_date && fmtDate(task.due_date))}
      right={late && <Text style={kit.error}>{t('mobile.prj2.late')}</Text>}
      onPress={() =>
        router.navigate({ pathname: '/projects/task/[id]', params: { id: task.id, pid: project } } as never)
      }
    />
  );
}
