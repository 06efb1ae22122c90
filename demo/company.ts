import type { Sessions } from './auth';
import type { Books } from './books/books';
import type { Faults } from './faults';
import type { App, Row } from './kit';
import type { Person } from './people';
import type { Writes } from './writes';

/** What each workspace's endpoints get of the company. */
export type Company = {
  name: string;
  people: Person[];
  app: App;
  /** The company's records, by the name of their table; `received` has each queued write that was accepted, in order. */
  tables: Record<string, Row[]>;
  books: Books;
  sessions: Sessions;
  faults: Faults;
  writes: Writes;
  /** The company that a person works for, on the same server. */
  companyOf: (person: Person | undefined) => Company;
  /** Answers a request to the company's server; fails with `Lost` when the answer is lost on the way. */
  fetch: (request: Request) => Promise<Response>;
};
