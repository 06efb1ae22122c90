import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { ChoiceChips, Field, FormSection } from '@/ui/form';
import { fmtDate, joined } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { DigitField } from '@/ui/numberField';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useUtcToday } from '@/ui/useDay';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { projectErr } from '@/workspaces/projects/errors';
import { patchIssue, patchMigration } from '@/workspaces/projects/projectRows';
import {
  ISSUE_STATUSES,
  type IssueStatus,
  MIG_STATUSES,
  type MigrationStatus,
  type PrjIssue,
  type PrjMigrationItem,
  type Project,
} from '@/workspaces/projects/projects';
import { isLate } from '@/workspaces/projects/rules';
import {
  datasetText,
  ITEM_ICON,
  issuePriorityText,
  issueStatusText,
  migrationStatusText,
} from '@/workspaces/projects/texts';
import { loadProject } from '@/workspaces/projects/useProject';

export default function ProjectItem() {
  const { id = '', pid = '', kind } = useParams();
  const Card = kind === 'issues' ? IssueCard : MigrationCard;
  return <Card key={[pid, kind, id].join('/')} id={id} project={pid} />;
}

type Props = { id: string; project: string };

/** Moves an issue on, and says how it was solved. */
function IssueCard({ id, project: pid }: Props) {
  const { t } = useTranslation();
  const close = useClose('/projects');
  const today = useUtcToday();
  const find = ({ issues }: Project) => issues.find((one) => one.id === id);
  const record = useForm(
    () => loadProject(pid),
    (project) => ({ status: find(project)?.status ?? null, text: find(project)?.resolution ?? '' }),
    { status: null as IssueStatus | null, text: '' },
    { errorText: projectErr },
  );
  const { data: project, form, set } = record;
  const issue = project && find(project);
  useHeader({ title: issue ? t(`prj.iss.${issue.kind}`) : '' });
  if (project && !issue) return <PageState error={t('mobile.prj.not_found')} />;
  const save = async () => {
    const { status, text } = form;
    if (status) await record.act('save', () => patchIssue(pid, id, { status, resolution: text.trim() || null }), close);
  };
  return (
    <FormScreen record={record} saveLabel={t('prj.save')} onSave={save} disabled={!form.status}>
      {project && issue && (
        <Head
          title={issue.title}
          sub={joined(project.name, issuePriorityText(issue.priority))}
          item={issue}
          late={isLate(issue, today, ['resolved', 'closed'])}
        >
          {issue.blocks_go_live && <Text style={kit.error}>{t('prj.iss.blocks')}</Text>}
          {issue.description && <Text style={kit.text}>{issue.description}</Text>}
        </Head>
      )}
      <FormSection icon={ITEM_ICON.issue} title={t('prj.iss.status')}>
        <ChoiceChips
          options={ISSUE_STATUSES}
          selected={form.status}
          onSelect={(status) => set({ status })}
          labelOf={issueStatusText}
        />
        <Field
          multiline
          label={t('prj.iss.resolution')}
          value={form.text}
          onChangeText={(text) => set({ text })}
          maxLength={2000}
        />
      </FormSection>
    </FormScreen>
  );
}

/** Moves on a kind of data that is taken over, and counts its rows. */
function MigrationCard({ id, project: pid }: Props) {
  const { t } = useTranslation();
  const close = useClose('/projects');
  const today = useUtcToday();
  const find = ({ migration }: Project) => migration?.find((one) => one.id === id);
  const record = useForm(
    () => loadProject(pid),
    (project) => {
      const { status = null, note, rows_count } = find(project) ?? {};
      return { status, text: note ?? '', rows: String(rows_count ?? '') };
    },
    { status: null as MigrationStatus | null, text: '', rows: '' },
    { errorText: projectErr },
  );
  const { data: project, form, set } = record;
  const item = project && find(project);
  useHeader({ title: t('prj.migration') });
  if (project && !item) return <PageState error={t('mobile.prj.not_found')} />;
  const save = async () => {
    const { status, text, rows } = form;
    if (!status) return;
    const body = { status, rows_count: rows === '' ? null : Number(rows), note: text.trim() || null };
    await record.act('save', () => patchMigration(pid, id, body), close);
  };
  const dataset = datasetText(item?.dataset);
  return (
    <FormScreen record={record} saveLabel={t('prj.save')} onSave={save} disabled={!form.status}>
      {project && item && (
        <Head
          title={item.name ?? ''}
          sub={joined(project.name, dataset !== item.name && dataset)}
          item={item}
          late={isLate(item, today, ['final_imported', 'not_needed'])}
        />
      )}
      <FormSection icon={ITEM_ICON.migration} title={t('prj.mig.status')}>
        <ChoiceChips
          options={MIG_STATUSES}
          selected={form.status}
          onSelect={(status) => set({ status })}
          labelOf={migrationStatusText}
        />
        <DigitField label={t('prj.mig.rows')} value={form.rows} onChange={(rows) => set({ rows })} />
        <Field
          multiline
          label={t('prj.mig.note')}
          value={form.text}
          onChangeText={(text) => set({ text })}
          maxLength={2000}
        />
      </FormSection>
    </FormScreen>
  );
}

type HeadProps = {
  title: string;
  sub: string;
  item: PrjIssue | PrjMigrationItem;
  late: boolean;
  children?: ReactNode;
};

function Head({ title, sub, item, late, children }: HeadProps) {
  const { t } = useTranslation();
  return (
    <Panel>
      <Text style={kit.heading}>{title}</Text>
      <Text style={kit.muted}>{sub}</Text>
      {item.due_date && (
        <Text style={late ? kit.error : kit.muted}>{`${t('prj.task.due')}: ${fmtDate(item.due_date)}`}</Text>
      )}
      {children}
    </Panel>
  );
}
