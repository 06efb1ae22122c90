import type { ParseKeys } from 'i18next';
import { i18n } from '@/i18n/i18n';
import type { PrjEvent } from '../projects';
import { projectStatusText } from '../texts';

/** The part of the project that a row belongs to. */
const TABS: Record<string, ParseKeys> = {
  tasks: 'prj.tabs.tasks',
  phases: 'prj.tabs.tasks',
  migration: 'prj.tabs.migration',
  checklist: 'prj.tabs.setup',
  changes: 'prj.tabs.changes',
  trainings: 'prj.tabs.training',
  issues: 'prj.tabs.issues',
  members: 'prj.tabs.team',
};

/** A line of a project's history in words. */
export function eventText({ kind, message, meta }: PrjEvent): string {
  const { t } = i18n;
  const msg = message ?? '';
  switch (kind) {
    case 'status':
      return t('prj.ev.status', { from: projectStatusText(meta?.from), to: projectStatusText(meta?.to) });
    case 'golive':
    case 'acceptance':
    case 'file':
    case 'edit':
      return t(`prj.ev.${kind}`, { msg });
    case 'created':
      return t('prj.ev.created');
    default:
      return t('prj.ev.item', { kind: t(TABS[kind] ?? 'prj.tabs.history'), msg, action: meta?.action ?? '' });
  }
}
