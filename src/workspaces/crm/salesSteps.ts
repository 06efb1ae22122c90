import type { SalesSteps } from './meta';

type Status = SalesSteps['current'][number];

/** The statuses whose leads need a new place, and those that could be used again. */
export const statusesToMap = ({ current }: SalesSteps) =>
  current.filter(({ kept, is_active, leads }) => !kept && (is_active || leads > 0));

/** An open lead can go anywhere; one that has ended stays what it is. */
export const stepsFor = ({ kind }: Status, { steps }: SalesSteps) =>
  steps.filter((step) => kind === 'open' || step.kind === kind);

/** Where each status goes: where the user sends it, else where the server would. */
export const mappingOf = (there: SalesSteps, chosen: Record<string, string>) =>
  Object.fromEntries(statusesToMap(there).map(({ id, suggest }) => [id, chosen[id] ?? suggest]));

/** 1, 2, 3 … of the open steps; nothing for the others. */
export const numbersOf = ({ steps }: SalesSteps) =>
  steps.map(({ kind }, i) =>
    kind === 'open' ? String(steps.slice(0, i + 1).filter((step) => step.kind === 'open').length) : '',
  );
