import type { HeldFile } from '@/core/heldFiles';
import { sameUser } from '@/core/stored';
import { addDamagePhoto, uploadOrderPhoto } from '../serviceOrders';

const TAG = 'damage:';
/** The purpose of a photo of this damage. */
export const damageTag = (n: number) => TAG + n;
export const damageOf = ({ purpose }: Pick<HeldFile, 'purpose'>) => Number(purpose.slice(TAG.length));

const uploaded = new Map<string, string>(); // by the held photo: its id on the server, until the damage has it

/** Uploads the photo and puts it to its damage. Tried again it goes on where it got stuck. */
export async function sendDamagePhoto(order: string, one: HeldFile) {
  const n = damageOf(one);
  const check = sameUser();
  const photo = uploaded.get(one.key) ?? (await uploadOrderPhoto(order, one.file, 'damage', `#${n}`)).id;
  uploaded.set(one.key, photo);
  check();
  const answer = await addDamagePhoto({ order, n, photo });
  uploaded.delete(one.key);
  return answer;
}
