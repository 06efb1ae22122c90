import { api } from '@/core/api';
import type { IssuePriority, MigrationStatus, TaskStatus } from './projects';

type Mine = { id: string; project_id: string; project_name: string | null; due_date: string | null; overdue: boolean };
/** What the signed-in user still has to do, in all projects. */
export type PrjMyWork = {
  tasks: (Mine & { title: string; status: TaskStatus })[];
  issues: (Mine & { title: string; priority: IssuePriority })[];
  migration: (Mine & { name: string; status: MigrationStatus })[];
};
export const fetchMyTasks = (signal?: AbortSignal) => api<PrjMyWork>('/projects/my-tasks', { signal });
