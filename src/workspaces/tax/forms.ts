import type { Amount } from '@/core/amount';
import { api, put } from '@/core/api';
import { pathId, query } from '@/core/paths';
import { sharedAnswer } from '@/ui/sharedAnswer';

// The state's declaration forms, which the server fills from the books.

/** `period`: how often it is filed, "annual", "quarterly" or "monthly". */
export type OfficialForm = { form: string; title: string; period: string };
const PATH = '/tax/forms';
const one = (form: string) => `${PATH}/${pathId(form)}`;
export const fetchOfficialForms = () => api<OfficialForm[]>(PATH);

/** The same, asked for once while the app runs; after a failure again. */
export const officialForms = sharedAnswer(fetchOfficialForms);

/** The filled form of a period, as a workbook. */
export const officialFormPath = (form: string, period: string) => `${one(form)}/file${query({ period })}`;

// ---------------------------------------------------------------- where its figures come from

export type FormLineField = {
  /** Its place in the line, from 0. */
  index: number;
  caption: string | null;
  /** A figure's key, "accounts:601,602", or a formula such as "=[200.1]+[200.2]"; nothing or "manual" is none. */
  source: string | null;
  /** What that gives for the period. */
  value: Amount | null;
};
export type FormLine = {
  line_key: string;
  /** As the form prints it. */
  code: string;
  sheet: string;
  label: string;
  fields: FormLineField[];
};
export type OfficialFormLines = {
  template: string;
  year: number;
  lines: FormLine[];
  catalogue: { key: string; label: string }[];
  accounts: { code: string; name: string }[];
  problems: string[];
};
export const fetchFormLines = (form: string, period: string) =>
  api<OfficialFormLines>(`${one(form)}/lines${query({ period })}`);
/** `line_code`: the line's `line_key`. `field`: its `index`. An empty `source_key` leaves the field without one. */
export const saveFormLine = (form: string, body: { line_code: string; field: number; source_key: string }) =>
  put<void>(`${one(form)}/lines`, body);
