import { create } from 'zustand';
import { api } from './api';
import { useAuthStore } from './session';

export const fetchMyUiLayout = () => api<{ hidden?: string[] }>('/auth/me/ui-layout');

type UiLayoutState = { hidden: ReadonlySet<string>; refresh: () => Promise<void>; reset: () => void };

/** The fields, buttons and sections that the company leaves out for this user. */
export const useUiLayoutStore = create<UiLayoutState>()((set) => ({
  hidden: new Set(),
  refresh: async () => {
    const user = useAuthStore.getState().claims?.sub;
    const hidden = await fetchMyUiLayout()
      .then((answer) => new Set(answer.hidden))
      .catch(() => new Set<string>()); // better one field too many than one that is missed
    if (useAuthStore.getState().claims?.sub === user) set({ hidden });
  },
  reset: () => set({ hidden: new Set() }),
}));

/** For a screen: whether to leave out an element, such as "button.clear_basket". */
export function useUiHidden(scope: string) {
  const hidden = useUiLayoutStore((s) => s.hidden);
  return (element: string) => hidden.has(`${scope}.${element}`);
}
