import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { pathId } from '@/core/paths';
import { Button } from '@/ui/button';
import { fmtDateTime, joined } from '@/ui/format';
import { HeaderSquare } from '@/ui/header';
import { InnerRow } from '@/ui/innerRow';
import { LongPage, Rows } from '@/ui/longPage';
import { Panel } from '@/ui/panel';
import { MenuGroup, MenuRow, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { eventText } from '@/workspaces/projects/project/event';
import { ProjectFacts, ProjectHeadline } from '@/workspaces/projects/project/facts';
import { sectionsOf } from '@/workspaces/projects/project/sections';
import { StatusCard } from '@/workspaces/projects/project/statusCard';
import { ownerText, taskGroups } from '@/workspaces/projects/project/taskGroups';
import { TaskRow } from '@/workspaces/projects/project/taskRow';
import { PRJ_ACTIONS } from '@/workspaces/projects/projects';
import { isOpenProject, manages } from '@/workspaces/projects/rules';
import { useProject } from '@/workspaces/projects/useProject';

const EVENTS = 30;

export default function ProjectPage() {
  const { id } = useParams<{ id: string }>();
  return <ProjectCard key={id} id={id} />;
}

/** A project: how it stands, the ways to all of its parts, its tasks by phase and what has happened. */
function ProjectCard({ id }: { id: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const record = useProject(id, { terms: ({ status }) => status });
  const [reason, setReason] = useState('');
  const { data: project, error, refreshing, reload } = record;
  const open = (page: string) => router.navigate(`/projects/project/${pathId(id)}/${page}`);
  useHeader({
    title: project?.doc_no ?? '',
    headerRight: () =>
      project &&
      manages(project) && <HeaderSquare icon="pencil-outline" label={t('common.edit')} onPress={() => open('edit')} />,
  });
  const groups = project ? taskGroups(project) : [];
  return (
    <LongPage
      head={project && <ProjectHeadline project={project} />}
      error={record.refusal ?? error}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
      none={t('mobile.prj2.no_tasks')}
    >
      {project && (
        <>
          <ProjectFacts project={project} />
          {project.description && (
            <Panel>
              <Text style={kit.text}>{project.description}</Text>
            </Panel>
          )}
          {project.can_manage && PRJ_ACTIONS[project.status]?.length > 0 && (
            <StatusCard project={project} reason={reason} setReason={setReason} record={record} />
          )}
          <MenuGroup>
            {sectionsOf(project).map(({ page, icon, tint, title, sub }, i) => (
              <MenuRow
                key={page}
                first={i === 0}
                icon={icon}
                tint={tint}
                title={title}
                lines={2}
                subtitle={sub}
                subLines={2}
                onPress={() => open(page)}
              />
            ))}
          </MenuGroup>
          <View style={kit.row}>
            <View style={kit.fill}>
              <SectionLabel>{joined(t('prj.tabs.tasks'), String(project.tasks.length))}</SectionLabel>
            </View>
            {isOpenProject(project) && (
              <Button leads size="s" look="soft" icon="plus" label={t('prj.task.new')} onPress={() => open('task')} />
            )}
          </View>
          {groups.length === 0 && <Rows rows={[]} />}
          {groups.map(({ id: phase, title, tasks }) => (
            <Rows
              key={phase}
              title={title}
              rows={tasks}
              row={(task, first) => (
                <TaskRow task={task} owner={ownerText(task, project.users)} project={project.id} first={first} />
              )}
            />
          ))}
          {!!project.events?.length && (
            <Rows
              title={t('prj.tabs.history')}
              rows={project.events.slice(0, EVENTS)}
              row={(event, first) => (
                <InnerRow
                  first={first}
                  title={eventText(event)}
                  sub={joined(fmtDateTime(event.at), event.actor_name)}
                />
              )}
            />
          )}
        </>
      )}
    </LongPage>
  );
}
