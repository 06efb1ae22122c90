import { useTranslation } from 'react-i18next';
import { choosePicture } from '@/core/choosePicture';
import { Attachments } from '@/ui/attachments';
import { fmtBytes, fmtDateTime, joined } from '@/ui/format';
import { useApiErrorText } from '../errors';
import type { OrderAttachment } from '../orderRecord';
import { attachmentPath, deleteAttachment, uploadAttachment } from '../orders';

/** A name that a phone can store a file under. */
export const storableName = (name: string): string => name.replace(/[\\/:*?"<>|]+/g, '_') || 'file';

type Props = {
  orderId: string;
  attachments: readonly OrderAttachment[];
  editable: boolean;
  /** The list may have changed on the server. */
  onChange: () => void;
};

/** The files of a sales order. */
export function AttachmentsCard({ orderId, attachments, editable, onChange }: Props) {
  const { t } = useTranslation();
  const add = t('mobile.sales2.att_add');
  const camera = t('mobile.sales2.att_camera');
  const gallery = t('mobile.sales2.att_gallery');
  /** After a failure, too, the list may be another one: the order has moved on, or the answer alone was lost. */
  const change = (work: Promise<unknown>) => work.finally(onChange);
  return (
    <Attachments
      files={attachments}
      texts={{
        title: `${t('mobile.sales2.attachments')} (${attachments.length})`,
        none: t('mobile.sales2.att_none'),
        add,
        remove: t('common.delete'),
        removeTitle: t('mobile.sales2.att_delete_q'),
        notOpened: t('mobile.sales2.file_failed'),
      }}
      subOf={(file) => joined(fmtBytes(file.size_bytes ?? 0), fmtDateTime(file.uploaded_at))}
      pathOf={(file) => attachmentPath(orderId, file.id)}
      nameOf={(file) => storableName(file.filename)}
      choose={() => choosePicture({ title: add, camera, gallery })}
      onAdd={editable ? (photo) => change(uploadAttachment(orderId, photo)) : undefined}
      onRemove={editable ? (file) => change(deleteAttachment(orderId, file.id)) : undefined}
      errorText={useApiErrorText()}
    />
  );
}
