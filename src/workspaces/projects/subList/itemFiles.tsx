import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { type HeldFile, holdFile, sendHeld } from '@/core/heldFiles';
import { pathId } from '@/core/paths';
import { Button } from '@/ui/button';
import { ErrorLine } from '@/ui/errorLine';
import { fmtDateTime, joined, kb } from '@/ui/format';
import { HeldFiles } from '@/ui/heldFiles';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { useRecord } from '@/ui/useRecord';
import { projectErr } from '../errors';
import { pickAnyFile, shareProjectFile } from '../fileShare';
import { FileRow } from '../project/fileRow';
import { uploadPrjFile } from '../projectFiles';
import type { Project } from '../projects';
import { isOpenProject } from '../rules';

type Props = {
  project: Project;
  /** The data to take over. */
  item: string;
  /** The project has one more file, and the server may have moved the item on. */
  onUpload: () => Promise<unknown>;
};

/** The files that hold the data. Whoever sees them may add one, also who may not change the rest. */
export function ItemFiles({ project, item, onUpload }: Props) {
  const { t } = useTranslation();
  const sharing = useAction((e) => projectErr(e, 'share'));
  const { busy, refusal, refuse, act } = useRecord(null, { errorText: projectErr });
  const files = (project.files ?? []).filter((file) => file.migration_item_id === item);
  const place = `/projects/project/${pathId(project.id)}/sub?item=${encodeURIComponent(item)}`;
  const send = (one: HeldFile) => {
    sharing.setError(null);
    const upload = () => sendHeld(one, () => uploadPrjFile(project.id, one.file, 'migration', item));
    return act('upload', upload, () => onUpload().catch((e) => refuse(projectErr(e))));
  };
  const add = async () => {
    const file = await pickAnyFile();
    if (file) await send(await holdFile(place, file));
  };
  const problem = refusal ?? sharing.error;
  return (
    <Panel title={t('prj.mig.file')}>
      {files.length === 0 && <Text style={kit.muted}>{t('prj.files.empty')}</Text>}
      {files.map((file, i) => (
        <FileRow
          key={file.id}
          first={i === 0}
          name={file.filename}
          sub={joined(kb(file.size_bytes), fmtDateTime(file.uploaded_at))}
          busy={sharing.busy === file.id}
          onShare={() => sharing.run(file.id, () => shareProjectFile(project.id, file))}
        />
      ))}
      <HeldFiles place={place} onSend={send} />
      {problem && <ErrorLine text={problem} />}
      {isOpenProject(project) && (
        <Button look="soft" icon="paperclip" label={t('prj.mig.upload')} busy={busy === 'upload'} onPress={add} />
      )}
    </Panel>
  );
}
