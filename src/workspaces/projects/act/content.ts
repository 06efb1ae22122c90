import type { TFunction } from 'i18next';
import { fmtDate, joined } from '@/ui/format';
import type { AcceptanceAct } from '../goLive';

/** The project's line of an act. */
export const projectText = ({ snapshot: { project } }: AcceptanceAct): string =>
  `${project.doc_no} · ${project.name} (${fmtDate(project.start_date)} – ${fmtDate(project.go_live_date)})`;

/** What was delivered, without the lists that are empty. */
export function deliveredIn({ snapshot }: AcceptanceAct, t: TFunction): { title: string; lines: string[] }[] {
  const { phases, migration, changes, trainings } = snapshot;
  return [
    { title: t('prj.act.phases'), lines: phases.map(({ name, done_tasks }) => `${name} (${done_tasks})`) },
    {
      title: t('prj.act.migration'),
      lines: migration.map(({ name, rows }) => (rows ? `${name}: ${rows}` : name)),
    },
    { title: t('prj.act.changes'), lines: changes.map(({ doc_no, title }) => joined(doc_no, title)) },
    { title: t('prj.act.trainings'), lines: trainings.map(({ at, topic }) => `${fmtDate(at)} · ${topic}`) },
  ].filter(({ lines }) => lines.length > 0);
}

export const signerText = ({ signer_name, signer_title }: AcceptanceAct): string =>
  [signer_name, signer_title].filter(Boolean).join(', ');

/** An act as a message for the customer. */
export function asText(act: AcceptanceAct, t: TFunction): string {
  const { seller, customer, project } = act.snapshot;
  return [
    `${t('prj.act.title')} ${act.doc_no} · ${fmtDate(act.act_date)}`,
    `${seller.name ?? ''} → ${customer.name ?? ''}`,
    `${t('prj.act.project')}: ${projectText(act)}`,
    ...deliveredIn(act, t).flatMap(({ title, lines }) => [`\n${title}:`, ...lines.map((line) => `• ${line}`)]),
    project.support_until && `\n${t('prj.act.support', { until: fmtDate(project.support_until) })}`,
    act.note && `\n${act.note}`,
    `\n${t('prj.act.client')}: ${signerText(act)}`,
  ]
    .filter(Boolean)
    .join('\n');
}
