import type { ReactNode } from 'react';

/** Of each tab of the working calendar. */
export type YearProps = {
  year: number;
  /** Whether the user may change anything. */
  edits: boolean;
  head: ReactNode;
};
