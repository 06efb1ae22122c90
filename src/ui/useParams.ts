import { router, useLocalSearchParams } from 'expo-router';

type Params = Record<string, string | undefined>;

/** The parameters of the screen's address. Of one that is given twice the first counts. */
export function useParams<T extends object = Params>(): T {
  const given = useLocalSearchParams<Record<string, string | string[]>>();
  return Object.fromEntries(Object.entries(given).map(([name, value]) => [name, [value].flat()[0]])) as T;
}

/** Changes parameters of the address. The router's own function would try its types on all routes, which are too many. */
export const setParams = (params: Record<string, string | number | undefined>): void => router.setParams<'/'>(params);
