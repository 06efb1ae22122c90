import { sharedAnswer } from '@/ui/sharedAnswer';
import { fetchCrmMeta, fetchDealsMeta } from './meta';

// The office's lists show at once what came last and load behind it: prices come with the logo of the offers, half a
// megabyte. `useShared(dealsMeta, { focus: true })` is what a screen sees of them.

export const crmMeta = sharedAnswer(fetchCrmMeta, { renews: true, personal: true });
export const dealsMeta = sharedAnswer(fetchDealsMeta, { renews: true, personal: true });

/** Reads the answer that the list has just shown, and from the second time on a new one. */
export function seenFirst<T>({ ask, last }: ReturnType<typeof sharedAnswer<T>>): () => Promise<T> {
  let seen = last();
  return async () => {
    const there = seen ?? (await ask());
    seen = null;
    return there;
  };
}
