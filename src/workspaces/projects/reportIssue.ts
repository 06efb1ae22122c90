import type { CapturedPhoto } from '@/core/photo';
import { pressedForm, pressedIn } from '@/core/sendOnce';
import { sameUser } from '@/core/stored';
import { i18n } from '@/i18n/i18n';
import { uploadPrjFile } from './projectFiles';
import { createIssue, type IssueInput } from './projectRows';
import { projectMeta } from './useProject';

const arrived = new WeakMap<CapturedPhoto, { project: string; filename: string }>();

type Report = Omit<IssueInput, 'owner_id' | 'description'> & { description: string };
/**
 * Reports an issue, which then belongs to whoever has reported it. The photo goes among the project's files first: once,
 * however often the issue is tried. Its text names it.
 */
export async function reportIssue(project: string, { description, ...issue }: Report, photo: CapturedPhoto | null) {
  const form = pressedForm() ?? {};
  const check = sameUser();
  const { me } = projectMeta.last() ?? (await projectMeta.ask());
  check();
  if (photo && arrived.get(photo)?.project !== project) {
    const { filename } = await pressedIn(form, () => uploadPrjFile(project, photo, 'other'));
    arrived.set(photo, { project, filename });
  }
  check();
  const named = photo && `${i18n.t('mobile.prj.photo')}: ${arrived.get(photo)?.filename}`;
  const text = [description.trim(), named].filter(Boolean).join('\n\n');
  const body = { ...issue, owner_id: me || null, description: text || null };
  return pressedIn(form, () => createIssue(project, body));
}
