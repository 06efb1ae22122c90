import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type HeldFile, holdFile, sendHeld, useHeldFiles } from '@/core/heldFiles';
import { pathId } from '@/core/paths';
import { Bin } from '@/ui/bin';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { ChoiceChips } from '@/ui/form';
import { fmtDateTime, joined, kb } from '@/ui/format';
import { HeldFiles } from '@/ui/heldFiles';
import { LongPage, Rows } from '@/ui/longPage';
import { Panel } from '@/ui/panel';
import { useAction } from '@/ui/useAction';
import { useParams } from '@/ui/useParams';
import { projectErr } from '@/workspaces/projects/errors';
import { pickAnyFile, shareProjectFile } from '@/workspaces/projects/fileShare';
import { FileRow } from '@/workspaces/projects/project/fileRow';
import { removePrjFile, uploadPrjFile } from '@/workspaces/projects/projectFiles';
import { FILE_KINDS, type FileKind, type PrjFile } from '@/workspaces/projects/projects';
import { isOpenProject } from '@/workspaces/projects/rules';
import { fileKindText } from '@/workspaces/projects/texts';
import { useProject } from '@/workspaces/projects/useProject';

export default function ProjectFiles() {
  const { id } = useParams<{ id: string }>();
  return <Files key={id} id={id} />;
}

/** The papers of a project. One that can't be sent waits here until it can. */
function Files({ id }: { id: string }) {
  const { t } = useTranslation();
  const record = useProject(id);
  const sharing = useAction((e) => projectErr(e, 'share'));
  const [kind, setKind] = useState<FileKind>('spec');
  const { data: project, busy } = record;
  const place = `/projects/project/${pathId(id)}/files`;
  const waiting = useHeldFiles(place).length > 0;
  const isOpen = project !== null && isOpenProject(project);

  const act = (name: string, work: () => Promise<unknown>) => {
    sharing.setError(null);
    return record.act(name, work);
  };
  const send = (one: HeldFile) =>
    act('upload', () => sendHeld(one, () => uploadPrjFile(id, one.file, one.purpose as FileKind)));
  const upload = async () => {
    const file = await pickAnyFile();
    if (file) await send(await holdFile(place, file, kind));
  };
  const remove = async ({ id: file, filename }: PrjFile) => {
    const message = `${filename}\n${t('mobile.prj2.files.delete_hint')}`;
    const question = { title: t('mobile.prj2.files.delete_q'), message, yes: t('common.delete'), danger: true };
    if (await ask(question)) await act(file, () => removePrjFile(id, file));
  };
  const itemOf = (file: PrjFile) => project?.migration.find((item) => item.id === file.migration_item_id)?.name;
  return (
    <LongPage
      head={
        (isOpen || waiting) && (
          <Panel>
            {isOpen && (
              <>
                <ChoiceChips
                  label={t('prj.files.kind')}
                  options={FILE_KINDS}
                  selected={kind}
                  onSelect={setKind}
                  labelOf={fileKindText}
                />
                <Button icon="upload" label={t('prj.files.upload')} busy={busy === 'upload'} onPress={upload} />
              </>
            )}
            <HeldFiles place={place} onSend={send} />
          </Panel>
        )
      }
      error={record.refusal ?? sharing.error ?? record.error}
      refreshing={record.refreshing}
      onRefresh={() => record.reload(true)}
      none={t('prj.files.empty')}
    >
      {project && (
        <Rows
          rows={project.files ?? []}
          row={(file, first) => (
            <FileRow
              first={first}
              name={file.filename}
              sub={joined(
                fileKindText(file.kind),
                itemOf(file),
                kb(file.size_bytes),
                file.uploaded_at && fmtDateTime(file.uploaded_at),
              )}
              busy={[busy, sharing.busy].includes(file.id)}
              onShare={() => sharing.run(file.id, () => shareProjectFile(id, file))}
            >
              {project.can_manage && (
                <Bin
                  name={`${t('common.delete')}: ${file.filename}`}
                  disabled={busy !== null}
                  onPress={() => remove(file)}
                />
              )}
            </FileRow>
          )}
        />
      )}
    </LongPage>
  );
}
