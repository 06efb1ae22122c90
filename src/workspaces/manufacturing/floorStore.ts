import { create } from 'zustand';
import { onOtherUser } from '@/core/stored';
import { deleteItem, getItem, setItem } from '@/platform/secureStore';

/** Who works at the terminal; without a token when the company asks for no PINs. */
export type FloorOperator = { user_id: string | null; name: string; token?: string; expires_at?: string };

const KEY = 'tarquen_mfg_wc';
const IDLE = 5; // minutes

type FloorState = {
  /** The work centre that this phone stands at. */
  wcId: string | null;
  /** Whether it is known. */
  loaded: boolean;
  /** Forgotten when the app ends. */
  operator: FloorOperator | null;
  /** After so many minutes without a touch the operator is signed out. */
  idleMin: number;
  lastTouch: number;
  load: () => Promise<void>;
  setWc: (id: string | null) => Promise<void>;
  setOperator: (operator: FloorOperator | null) => void;
  setIdleMin: (minutes: number | null | undefined) => void;
  /** Who touches a terminal that was left long ago is somebody else, even before the next `check`. */
  touch: () => void;
  /** Signs out who has left. */
  check: () => void;
};

const hasLeft = ({ idleMin, lastTouch }: FloorState) => Date.now() - lastTouch > idleMin * 60_000;

/** The phone as a terminal of the shop floor. A failure to store the work centre does no harm: it is asked for again. */
export const useFloorStore = create<FloorState>()((set, get) => ({
  wcId: null,
  loaded: false,
  operator: null,
  idleMin: IDLE,
  lastTouch: Date.now(),
  load: async () => {
    if (get().loaded) return;
    const stored = await getItem(KEY).catch(() => null);
    if (!get().loaded) set({ wcId: stored, loaded: true });
  },
  setWc: async (id) => {
    set({ wcId: id || null, loaded: true });
    await (id ? setItem(KEY, id) : deleteItem(KEY)).catch(() => {});
  },
  setOperator: (operator) => set({ operator, lastTouch: Date.now() }),
  setIdleMin: (minutes) => set({ idleMin: minutes && minutes > 0 ? minutes : IDLE }),
  touch: () => set((now) => (hasLeft(now) ? { operator: null } : { lastTouch: Date.now() })),
  check: () => hasLeft(get()) && set({ operator: null }),
}));

onOtherUser(() => useFloorStore.setState({ operator: null }));
