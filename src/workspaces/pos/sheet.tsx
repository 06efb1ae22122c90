import type { ReactNode } from 'react';
import { BottomSheet } from '@/ui/bottomSheet';
import { Button } from '@/ui/button';
import type { Press } from '@/ui/tap';

type SheetProps = { visible: boolean; title: string; subtitle?: string; onClose: () => void; children?: ReactNode };

/** The till's bottom sheet. What it holds starts afresh each time it opens. */
export const Sheet = ({ subtitle, children, ...sheet }: SheetProps) => (
  <BottomSheet {...sheet} sub={subtitle} scroll>
    {sheet.visible && children}
  </BottomSheet>
);

type ButtonProps = {
  label: string;
  onPress: Press;
  disabled?: boolean;
  busy?: boolean;
  tone?: 'primary' | 'danger' | 'ghost';
  /** Takes the free width of its row. */
  grow?: boolean;
};

export const SheetButton = ({ tone = 'primary', grow, ...button }: ButtonProps) => (
  <Button
    {...button}
    size="l"
    spin="label"
    look={tone === 'ghost' ? 'line' : 'fill'}
    tone={tone === 'danger' ? 'red' : 'purple'}
    style={grow && { flex: 1 }}
  />
);
