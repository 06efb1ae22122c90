import type { HeldFile } from '@/core/heldFiles';
import { dropStored, readStored, sameUser, writeStored } from '@/core/stored';
import { addDamagePhoto, uploadOrderPhoto } from '../serviceOrders';

const TAG = 'damage:';
/** The purpose of a photo of this damage. */
export const damageTag = (n: number) => TAG + n;
export const isOfDamage = ({ purpose }: Pick<HeldFile, 'purpose'>) => purpose.startsWith(TAG);
export const damageOf = ({ purpose }: Pick<HeldFile, 'purpose'>) => Number(purpose.slice(TAG.length));

/** Uploads the photo and puts it to its damage. Tried again it goes on where it got stuck, also after the end of the app. */
export async function sendDamagePhoto(order: string, one: HeldFile) {
  const n = damageOf(one);
  const check = sameUser();
  const uploaded = `damage_photo|${one.key}`; // its id on the server, until the damage has it
  const photo = (await readStored<string>(uploaded)) ?? (await uploadOrderPhoto(order, one.file, 'damage', `#${n}`)).id;
  await writeStored(uploaded, photo).catch(() => {});
  check();
  const answer = await addDamagePhoto({ order, n, photo });
  await dropStored(uploaded).catch(() => {});
  return answer;
}
