import { useTranslation } from 'react-i18next';
import { type HeldFile, sendHeld, useHeldFiles } from '@/core/heldFiles';
import { tell } from '@/ui/dialog';
import { HeldFiles } from '@/ui/heldFiles';
import { avtoErr } from '../errors';
import { uploadInspectionPhoto } from '../inspection';
import { damageOf, isOfDamage, sendDamagePhoto } from '../order/damagePhotos';

const TAG = 'insp:';
/** The purpose of a photo of this line of the checklist. */
export const inspectionTag = (line: string) => TAG + line;

/** Sends a photo of a work order, by its purpose. */
export const sendOrderPhoto = (order: string, one: HeldFile, reload: () => unknown) =>
  sendHeld(one, async () => {
    if (isOfDamage(one)) await sendDamagePhoto(order, one);
    else await uploadInspectionPhoto({ order, line: one.purpose.slice(TAG.length), file: one.file });
  }).then(
    () => void reload(),
    (e) => tell(avtoErr(e)),
  );

/** All photos of a work order that are still to be sent, for when the order doesn't load. Else each shows where it belongs. */
export function useWaitingPhotos(order: string, route: string, reload: () => unknown) {
  const { t } = useTranslation();
  const nameOf = (one: HeldFile) => (isOfDamage(one) ? t('svcA.damage_n', { n: damageOf(one) }) : t('svcA.photo'));
  const send = (one: HeldFile) => sendOrderPhoto(order, one, reload);
  return useHeldFiles(route).length > 0 && <HeldFiles place={route} nameOf={nameOf} onSend={send} />;
}
