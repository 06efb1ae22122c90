/** Addresses for the routes with an id in their path, with records of the demo company. */
export const EXAMPLES: Record<string, string> = {};

/** Who visits the routes below a path; everywhere else it is the owner. */
export const PEOPLE_OF: [prefix: string, person: string][] = [
  ['/connect', 'none'],
  ['/login', 'none'],
  ['/portal', 'customer-admin'],
];
