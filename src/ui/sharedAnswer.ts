import { useState } from 'react';
import { onOtherCompany, onOtherUser, sameCompany } from '@/core/stored';
import { type FreshOptions, useFresh } from './useFresh';

/**
 * Lists that many forms choose from, asked for once for all of them. `renews`: a form shows at once what came last, and asks
 * for it again, with a number only when it is older than so many milliseconds. Otherwise only `forget` has them asked for anew. They go when another company signs in; `personal` ones, which
 * not every user may see, with the user.
 */
export function sharedAnswer<T>(
  load: () => Promise<T>,
  { renews = false, personal = false }: { renews?: boolean | number; personal?: boolean } = {},
) {
  let last: T | null = null;
  let since = 0;
  let asking: Promise<T> | null = null;
  const forget = () => {
    last = null;
    asking = null;
  };
  (personal ? onOtherUser : onOtherCompany)(forget);

  const ask = (): Promise<T> => {
    const isOld = renews === true || (renews !== false && Date.now() - since > renews);
    if (last !== null && !isOld) return Promise.resolve(last);
    if (asking) return asking;
    const check = sameCompany();
    const mine = load().then(
      (answer) => {
        check();
        if (asking === mine) [last, asking, since] = [answer, null, Date.now()];
        return answer;
      },
      (e) => {
        if (asking === mine) asking = null;
        throw e;
      },
    );
    asking = mine;
    return mine;
  };
  return { ask, forget, last: () => last };
}

type Shared<T> = ReturnType<typeof sharedAnswer<T>>;

/** What a form sees of it, as `ListField` takes it. A screen that lists it loads it again at each return. */
export function useShared<T>({ ask, last }: Shared<T>, { focus = false, errorText }: FreshOptions<T> = {}) {
  const [before] = useState(last);
  const fresh = useFresh(ask, { focus, errorText });
  return { ...fresh, data: fresh.data ?? before };
}
