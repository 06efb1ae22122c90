type Value = string | number | boolean | null | undefined;

/** The filters of a report as its address has them, in their order. What is missing, empty or false is left out. */
export const reportQuery = (filter: Record<string, Value>): string =>
  Object.entries(filter)
    .filter(([, value]) => value !== undefined && value !== null && value !== '' && value !== false)
    .map(([name, value]) => `${encodeURIComponent(name)}=${encodeURIComponent(String(value))}`)
    .join('&');

/** The address of a report; the "?" stands there without any filter, too. */
export const reportPath = (path: string, filter: Record<string, Value>): string => `${path}?${reportQuery(filter)}`;
