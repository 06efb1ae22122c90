import { useRouter } from 'expo-router';

/** Opens a screen on which the work for the customer is done. */
export function useOpen() {
  const router = useRouter();
  return (pathname: string, params: Record<string, string>) => router.navigate({ pathname, params } as never);
}
export type Open = ReturnType<typeof useOpen>;
