import type { ReactNode } from 'react';

/** A sheet scrolls by itself, also that of a field which stands in a list. On a phone it does so anyway. */
export const OwnScroll = ({ children }: { children: ReactNode }) => children;
