import { type MouseEvent, type SyntheticEvent, useEffect, useId, useRef, useState } from 'react';
import { create } from 'zustand';

export type AlertButton = { text: string; style?: 'default' | 'cancel' | 'destructive'; onPress?: () => void };
type Dialog = {
  id: number;
  title: string;
  message?: string;
  buttons: AlertButton[];
  cancelable: boolean;
  copies?: boolean;
};

let made = 0;
const useWaiting = create<Dialog[]>(() => []);
const show = (dialog: Omit<Dialog, 'id'>) => useWaiting.setState((all) => [...all, { ...dialog, id: ++made }], true);

export function alert(title: string, message?: string, buttons?: AlertButton[], options?: { cancelable?: boolean }) {
  const shown = buttons?.length ? buttons : [{ text: 'OK' }];
  show({ title, message, buttons: shown, cancelable: options?.cancelable ?? false });
}

/** Shows what a phone would hand to its share sheet: a text to read or to copy. */
export const showText = (text: string, title = '') =>
  show({ title, message: text, buttons: [{ text: 'OK' }], cancelable: true, copies: true });

/** Draws the alerts, one after another. */
export function AlertHost() {
  const dialog = useWaiting((all) => all[0]);
  return dialog && <Box key={dialog.id} {...dialog} />;
}

const REST = 600; // ms
const NEAR = 44; // pixels

const isTouch = (event: Event) => (event as PointerEvent).pointerType === 'touch';

/** A quick second tap on an answer isn't for what has come to light below it. */
function shield({ nativeEvent: { clientX, clientY } }: MouseEvent) {
  const stop = (event: PointerEvent) => {
    const isNear = Math.hypot(event.clientX - clientX, event.clientY - clientY) < NEAR;
    if (!isNear || !isTouch(event)) return;
    event.stopPropagation();
    event.preventDefault(); // it may be on the next message
  };
  window.addEventListener('click', stop, true);
  setTimeout(() => window.removeEventListener('click', stop, true), REST);
}

/** With the focus a closed dialog doesn't always give the cursor back: the field would take no key. */
function returnCursor() {
  const field = document.activeElement as HTMLInputElement | null;
  if (field?.selectionStart != null) field.setSelectionRange(field.selectionStart, field.selectionEnd);
}

/** The browser's own dialog: it keeps the focus inside, the page behind it still, and gives the focus back. */
function Box({ title, message, buttons, cancelable, copies }: Dialog) {
  const box = useRef<HTMLDialogElement>(null);
  const id = useId();
  useEffect(() => box.current?.showModal(), []);
  const [start] = useState(Date.now);
  const answer = (event: MouseEvent) => {
    if (isTouch(event.nativeEvent) && Math.abs(Date.now() - start) < REST)
      event.preventDefault(); // nobody has read it yet
    else shield(event);
  };

  const closed = ({ currentTarget }: SyntheticEvent<HTMLDialogElement>) => {
    const button = buttons[Number.parseInt(currentTarget.returnValue, 10)];
    if (!button && !cancelable) return currentTarget.showModal(); // a browser that knows no `closedby`
    returnCursor();
    useWaiting.setState((all) => all.slice(1), true);
    button?.onPress?.();
  };
  return (
    <dialog
      ref={box}
      role="alertdialog"
      aria-labelledby={title ? `${id}title` : undefined}
      aria-describedby={`${id}message`}
      closedby={cancelable ? 'any' : 'none'}
      onClose={closed}
      onKeyUp={(e) => e.stopPropagation()} // Escape is not for the sheet below
      style={BOX}
    >
      <form method="dialog" style={{ display: 'flex', flexDirection: 'column', maxHeight: '80vh' }}>
        {title && (
          <strong id={`${id}title`} style={{ padding: '20px 20px 0', fontSize: 18, lineHeight: '24px' }}>
            {title}
          </strong>
        )}
        <div
          id={`${id}message`}
          style={{ ...MESSAGE, marginTop: title ? 10 : 20, color: copies ? '#0B0B1F' : '#6B6B7B' }}
        >
          {message}
        </div>
        <div
          style={{ display: 'flex', flexWrap: 'wrap', justifyContent: 'flex-end', gap: 4, padding: '12px 12px 10px' }}
        >
          {copies && (
            <button
              type="submit"
              aria-label="Copy"
              onClick={() => navigator.clipboard.writeText(message ?? '').catch(() => {})} // not every browser allows it
              style={{ ...BUTTON, color: '#5B3FE5' }}
            >
              <svg width="20" height="20" viewBox="0 0 24 24" fill="currentColor" aria-hidden="true">
                <path d="M16 1H4a2 2 0 0 0-2 2v14h2V3h12zm3 4H8a2 2 0 0 0-2 2v14c0 1.1.9 2 2 2h11a2 2 0 0 0 2-2V7a2 2 0 0 0-2-2zm0 16H8V7h11z" />
              </svg>
            </button>
          )}
          {buttons.map(({ text, style = 'default' }, i) => (
            <button key={i} type="submit" value={i} onClick={answer} style={{ ...BUTTON, color: INK[style] }}>
              {text}
            </button>
          ))}
        </div>
      </form>
    </dialog>
  );
}

const FONT = '-apple-system, BlinkMacSystemFont, "Segoe UI", Roboto, Helvetica, Arial, sans-serif';
const BOX = {
  width: 300,
  padding: 0,
  border: 0,
  borderRadius: 18,
  color: '#0B0B1F',
  font: `15px ${FONT}`,
  boxShadow: '0 0 0 100vmax rgba(11,11,31,0.35)', // the shade over the page
};
const MESSAGE = {
  padding: '0 20px',
  overflow: 'auto',
  outline: 'none',
  lineHeight: '21px',
  whiteSpace: 'pre-wrap',
  overflowWrap: 'anywhere',
} as const;
const BUTTON = {
  minWidth: 44,
  minHeight: 44,
  padding: '0 12px',
  border: 0,
  borderRadius: 10,
  background: 'none',
  outlineColor: '#5B3FE5',
  cursor: 'pointer',
  font: `700 15px ${FONT}`,
};
const INK = { default: '#5B3FE5', cancel: '#6B6B7B', destructive: '#DC2626' };
