import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { pathId, query } from '@/core/paths';
import { Button } from '@/ui/button';
import { joined } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { LongPage, Rows } from '@/ui/longPage';
import { PageState } from '@/ui/pageState';
import { useShared } from '@/ui/sharedAnswer';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { subSpec } from '@/workspaces/projects/subList/fields';
import { projectMeta, useProject } from '@/workspaces/projects/useProject';

export default function ProjectSubList() {
  const { id, key = '' } = useParams<{ id: string; key?: string }>();
  return <SubList key={id + key} id={id} list={key} />;
}

/** One of the small lists of a project: phases, data to take over, changes, issues and so on. */
function SubList({ id, list }: { id: string; list: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const record = useProject(id);
  const meta = useShared(projectMeta); // the row that is opened next needs it
  const { data: project, error, refreshing, reload } = record;
  const spec = project && subSpec(list, t, project, meta.data);
  useHeader({ title: spec?.title ?? '' });
  const open = (item?: string) => router.navigate(`/projects/project/${pathId(id)}/sub${query({ key: list, item })}`);
  if (project && !spec) return <PageState error={t('mobile.prj.not_found')} />;
  return (
    <LongPage
      head={
        project &&
        spec && (
          <>
            {spec.canAdd && <Button leads look="soft" icon="plus" label={spec.addLabel} onPress={() => open()} />}
            <Text style={kit.muted}>{joined(project.doc_no, project.name)}</Text>
            {spec.hint && <Text style={kit.muted}>{spec.hint}</Text>}
          </>
        )
      }
      error={error}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    >
      {project && spec && (
        <Rows
          rows={spec.rows}
          row={(row, first) => (
            <InnerRow
              first={first}
              title={spec.rowTitle(row)}
              sub={spec.rowSub(row)}
              subLines={4}
              value={spec.rowRed?.(row) ? '!' : undefined}
              color={colors.danger}
              onPress={() => open(row.id)}
            />
          )}
        />
      )}
    </LongPage>
  );
}
