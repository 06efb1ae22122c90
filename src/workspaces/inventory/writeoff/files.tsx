import { useTranslation } from 'react-i18next';
import { choosePicture } from '@/core/choosePicture';
import { Attachments } from '@/ui/attachments';
import { kb } from '@/ui/format';
import { errText } from '@/workspaces/catalog/errors';
import { deleteWriteoffFile, uploadWriteoffFile, type WriteOff, writeoffFilePath } from '../writeoffs';

const whyNot = errText('wo');

/** The name that the copy of a file gets on the phone. */
export const copyName = (name: string): string => name.replace(/[^A-Za-z0-9_.-]+/g, '_').slice(-80) || 'file';

type Props = {
  doc: WriteOff;
  mayAdd: boolean;
  mayRemove: boolean;
  /** The files have changed on the server; `text` says how. */
  onChange: (text: string) => Promise<unknown>;
};

/** The photos of the paper act behind a write-off. */
export function DocFiles({ doc, mayAdd, mayRemove, onChange }: Props) {
  const { t } = useTranslation();
  return (
    <Attachments
      files={doc.attachments}
      texts={{
        title: t('mobile.inv2.wo.files'),
        none: t('mobile.inv2.wo.no_files'),
        add: t('mobile.inv2.wo.add_file'),
        remove: t('common.delete'),
        removeTitle: t('mobile.inv2.wo.remove_file'),
        notOpened: t('mobile.mgmt.load_failed'),
      }}
      icon="file-image-outline"
      subOf={(file) => kb(file.size_bytes)}
      pathOf={(file) => writeoffFilePath(doc.id, file.id)}
      nameOf={(file) => copyName(file.filename)}
      choose={() => choosePicture()}
      onAdd={
        mayAdd
          ? async (photo) => {
              await uploadWriteoffFile(doc.id, photo);
              await onChange(t('mobile.inv2.wo.file_added'));
            }
          : undefined
      }
      onRemove={
        mayRemove
          ? async (file) => {
              await deleteWriteoffFile(doc.id, file.id);
              await onChange(t('mobile.inv2.wo.saved'));
            }
          : undefined
      }
      errorText={whyNot}
    />
  );
}
