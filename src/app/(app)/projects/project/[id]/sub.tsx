import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';
import { pathId, query } from '@/core/paths';
import { changedFields } from '@/core/sameFields';
import { ask } from '@/ui/dialog';
import { FormSection } from '@/ui/form';
import { fmtDate, fmtDateTime, joined } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { useShared } from '@/ui/sharedAnswer';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { projectErr } from '@/workspaces/projects/errors';
import { deleteSub, saveSub } from '@/workspaces/projects/projectRows';
import type { Project } from '@/workspaces/projects/projects';
import { isOpenProject } from '@/workspaces/projects/rules';
import { type SubListSpec, type SubRow, subSpec } from '@/workspaces/projects/subList/fields';
import { ItemFiles } from '@/workspaces/projects/subList/itemFiles';
import { SubControl } from '@/workspaces/projects/subList/subControl';
import { initial, isIncomplete, out, type SubForm, shown } from '@/workspaces/projects/subList/values';
import { knowingWho, loadProject, projectMeta } from '@/workspaces/projects/useProject';

export default function ProjectSubForm() {
  const { id, key = '', item } = useParams<{ id: string; key?: string; item?: string }>();
  return <RowForm key={[id, key, item].join('/')} id={id} list={key} item={item} />;
}

const formOf = (spec: SubListSpec | null, row: SubRow | null): SubForm =>
  Object.fromEntries((spec?.fields ?? []).map((field) => [field.k, initial(field, row)]));
const bodyOf = ({ fields }: SubListSpec, form: SubForm) =>
  Object.fromEntries(fields.map((field) => [field.k, out(field, form[field.k])]));
/** What has happened to the row, and when. */
type Stamps = { done_at?: string | null; approved_at?: string | null };

/** Adds, changes or shows a row of one of the project's lists. */
function RowForm({ id, list, item }: { id: string; list: string; item?: string }) {
  const { t } = useTranslation();
  const close = useClose(`/projects/project/${pathId(id)}/list${query({ key: list })}`);
  const meta = useShared(projectMeta, { errorText: projectErr });
  const specOf = (project: Project) => subSpec(list, t, project, meta.data);
  const rowOf = (spec: SubListSpec | null) => spec?.rows.find((row) => row.id === item) ?? null;
  /** A new row begins as the fields do; only what was typed is held. */
  const fromServer = (project: Project): SubForm => {
    const row = rowOf(specOf(project));
    return row ? formOf(specOf(project), row) : {};
  };
  const record = useForm(() => loadProject(id), fromServer, {} as SubForm, {
    errorText: projectErr,
    ...(!item && { terms: () => undefined }),
  });
  const { data: project } = record;
  const spec = project && specOf(project);
  const row = rowOf(spec);
  useHeader({ title: (row ? spec?.rowTitle(row) : !item && spec?.addLabel) || '' });

  const mayBeMine = !!row && 'owner_id' in row && !!project && isOpenProject(project) && !project.can_manage;
  const choosesData = list === 'migration' && !!project?.can_manage; // of the kinds that `meta` has
  const known = knowingWho(record, meta, mayBeMine || choosesData);
  if (known.missing || !project) return <PageState error={known.error} onRetry={() => known.reload()} />;
  if (!spec || (item && !row)) return <PageState error={t('mobile.prj.not_found')} />;

  const files = list === 'migration' && row && (
    <ItemFiles
      project={project}
      item={row.id}
      onUpload={async () => {
        record.setData(await loadProject(id));
        record.untype('status'); // the file may have moved it on
      }}
    />
  );
  if (!(row ? spec.canEditRow(row) : spec.canAdd)) {
    if (!row) return <PageState error={t(`prj.errors.${isOpenProject(project) ? 'forbidden' : 'project_closed'}`)} />;
    return (
      <RecordPage record={record}>
        {() => (
          <>
            <Panel>
              {spec.fields.map((field) => (
                <Pair key={field.k} label={field.label} value={shown(field, row, project)} />
              ))}
            </Panel>
            {files}
          </>
        )}
      </RecordPage>
    );
  }

  const form = { ...formOf(spec, row), ...record.form };
  const { done_at, approved_at } = (row ?? {}) as Stamps;
  const stamps = joined(
    done_at && `${t('prj.setup.done')}: ${fmtDateTime(done_at)}`,
    approved_at && `${t('prj.chg.st.approved')}: ${fmtDate(approved_at)}`,
  );
  const save = () =>
    record.act(
      'save',
      (there) => {
        const now = bodyOf(spec, form);
        const body = item ? changedFields(bodyOf(spec, fromServer(there)), now) : { ...spec.fixed, ...now };
        return saveSub(id, spec.api, item, body);
      },
      close,
    );
  const remove = async (one: SubRow) => {
    const question = { title: t('mobile.prj2.delete_row_q'), message: spec.rowTitle(one), yes: t('common.delete') };
    if (await ask({ ...question, danger: true })) {
      await record.act('delete', () => deleteSub(id, spec.api, one.id), close);
    }
  };
  return (
    <FormScreen
      record={record}
      saveLabel={t(item ? 'prj.save' : 'prj.add')}
      onSave={save}
      disabled={isIncomplete(spec.fields, form)}
      onDelete={row && spec.canDelete ? () => remove(row) : undefined}
      deleteLabel={t('common.delete')}
    >
      <FormSection icon={spec.icon} title={spec.title} subtitle={spec.hint}>
        {spec.fields.map((field) => (
          <SubControl
            key={field.k}
            field={field}
            value={form[field.k]}
            onChange={(value) => record.set({ [field.k]: value })}
            users={project.users}
          />
        ))}
      </FormSection>
      {files}
      {stamps !== '' && <Text style={[kit.muted, s.stamps]}>{stamps}</Text>}
    </FormScreen>
  );
}

const s = StyleSheet.create({ stamps: { textAlign: 'center' } });
