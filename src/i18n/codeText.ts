import { textOf } from './i18n';

/** The label of a code that the server sent: the text under prefix and code, else the fallback. */
export const codeText = (prefix: string, code: string, fallback = code) =>
  textOf(`${prefix}${code}`, { defaultValue: fallback });
