import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { ChipSet } from '@/ui/chipSet';
import { SearchBox, ToggleRow } from '@/ui/form';
import { fmtDate, joined } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { ListRow } from '@/ui/rows';
import { toneOf } from '@/ui/theme';
import { useDebounced } from '@/ui/useDebounced';
import { useFresh } from '@/ui/useFresh';
import { projectErr } from '@/workspaces/projects/errors';
import { fetchProjectList, PRJ_STATUSES, type ProjectRow } from '@/workspaces/projects/projects';
import { HEALTH_TINT, healthText, projectStatusText } from '@/workspaces/projects/texts';

const FILTERS = ['open', 'all', ...PRJ_STATUSES] as const;
type Filter = (typeof FILTERS)[number];

/** The projects by their status, with how far each one is. */
export default function ProjectList() {
  const { t } = useTranslation();
  const manages = useAuthStore(({ claims }) => hasPerm(claims, 'projects.manage'));
  const [typed, setTyped] = useState('');
  const [status, setStatus] = useState<Filter>('open');
  const [mine, setMine] = useState(false);
  const filter = { q: useDebounced(typed.trim()), status, mine };
  const tab = `${status} ${mine}`;
  const {
    data: last,
    error,
    refreshing,
    reload,
  } = useFresh(async () => ({ tab, items: await fetchProjectList(filter) }), {
    watch: JSON.stringify(filter),
    errorText: projectErr,
  });
  const labelOf = (one: Filter) => (one === 'open' || one === 'all' ? t(`prj.${one}`) : projectStatusText(one));
  return (
    <ListFrame
      items={last?.tab === tab ? last.items : null} // open ones never stand under those closed
      keyOf={({ id }) => id}
      row={(project) => <Row project={project} />}
      head={
        <>
          {manages && <AddButton label={t('prj.new')} to={'/projects/project/new'} />}
          <SearchBox inset placeholder={t('prj.search')} value={typed} onChangeText={setTyped} />
          <ChipSet scroll tabs look="tint" options={FILTERS} value={status} onChange={setStatus} labelOf={labelOf} />
          <ToggleRow title={t('prj.only_mine')} value={mine} onChange={setMine} />
        </>
      }
      error={error}
      errorAbove
      empty={t('prj.empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

function Row({ project }: { project: ProjectRow }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { id, name, doc_no, customer_name, progress, status, health, counts } = project;
  const start = project.go_live_date || project.planned_go_live;
  return (
    <ListRow
      icon="folder-outline"
      tint="blue"
      title={name}
      lines={3}
      subtitle={joined(
        doc_no,
        customer_name,
        `${progress}%`,
        start && `${t('prj.planned_go_live')}: ${fmtDate(start)}`,
        counts.late > 0 && t('mobile.prj.overdue_n', { n: counts.late }),
      )}
      subLines={4}
      badge={{ label: joined(projectStatusText(status), healthText(health)), tone: toneOf(HEALTH_TINT, health) }}
      onPress={() => router.navigate({ pathname: '/projects/project/[id]', params: { id } })}
    />
  );
}
