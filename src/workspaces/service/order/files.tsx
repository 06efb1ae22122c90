import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type HeldFile, sendHeld, useHeldFiles, useHeldPhotos } from '@/core/heldFiles';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { ChoiceChips } from '@/ui/form';
import { fmtDate, joined, kb } from '@/ui/format';
import { HeldFiles } from '@/ui/heldFiles';
import { attachmentKindText } from '../texts';
import {
  ATTACHMENT_KINDS,
  type AttachmentKind,
  removeAttachment,
  uploadAttachment,
  type WoAttachment,
} from '../workOrders';
import type { BlockProps } from './block';
import { useRights } from './rules';
import { Line, Section } from './section';

/** Takes the photos of an order. One that can't be sent waits until it can, also while the order doesn't load. */
export function useOrderPhotos(id: string, act: BlockProps['act']) {
  const route = `/service/work-orders/${id}`;
  const send = (one: HeldFile) => act('photo', () => sendHeld(one, () => uploadAttachment(id, one.file, one.purpose)));
  const snap = useHeldPhotos(route, send);
  const waiting = useHeldFiles(route).length > 0 && (
    <HeldFiles place={route} nameOf={({ purpose }) => attachmentKindText(purpose)} onSend={send} />
  );
  return { snap, waiting };
}

/** Photos of the work and its papers. */
export function Files({ order, busy, act, snap, waiting }: BlockProps & ReturnType<typeof useOrderPhotos>) {
  const { t } = useTranslation();
  const changes = useRights().create;
  const [kind, setKind] = useState<AttachmentKind>('photo');
  const { id, attachments } = order;
  const remove = async ({ id: file, file_name }: WoAttachment) => {
    const question = { title: t('mobile.svc2.att.delete_q'), message: file_name, yes: t('common.delete') };
    if (await ask({ ...question, danger: true })) await act('file', () => removeAttachment(id, file));
  };
  return (
    <Section title={t('mobile.svc2.att.title')} empty={attachments.length === 0 && t('mobile.svc2.att.empty')}>
      {changes && (
        <>
          <ChoiceChips options={ATTACHMENT_KINDS} selected={kind} onSelect={setKind} labelOf={attachmentKindText} />
          <Button
            look="soft"
            icon="camera-outline"
            label={t('mobile.svc2.att.snap')}
            busy={busy === 'photo'}
            onPress={() => snap(kind)}
          />
        </>
      )}
      {waiting}
      {attachments.map((file, i) => (
        <Line
          key={file.id}
          first={i === 0}
          title={file.file_name}
          sub={joined(attachmentKindText(file.kind), kb(file.size_bytes), fmtDate(file.created_at))}
          onRemove={changes ? () => remove(file) : undefined}
        />
      ))}
    </Section>
  );
}
