import { useEffect, useRef, useSyncExternalStore } from 'react';

export type AlertButton = { text: string; style?: 'default' | 'cancel' | 'destructive'; onPress?: () => void };
type Dialog = { title: string; message?: string; buttons: AlertButton[]; cancelable: boolean; pre?: boolean };

let waiting: Dialog[] = [];
const listeners = new Set<() => void>();
const change = (next: Dialog[]) => {
  waiting = next;
  for (const listener of listeners) listener();
};

export function alert(title: string, message?: string, buttons?: AlertButton[], options?: { cancelable?: boolean }) {
  const shown = buttons?.length ? buttons : [{ text: 'OK' }];
  change([...waiting, { title, message, buttons: shown, cancelable: options?.cancelable ?? false }]);
}

/** A text that a phone would hand to its share sheet. */
export function showText(text: string) {
  const copy = { text: '📋', onPress: () => void navigator.clipboard.writeText(text) };
  change([...waiting, { title: '', message: text, buttons: [copy, { text: 'OK' }], cancelable: true, pre: true }]);
}

/** Draws the alerts, one after another. The browser's own dialog keeps the focus inside and the page behind it still. */
export function AlertHost() {
  const dialog = useSyncExternalStore(
    (listener) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
    () => waiting[0],
  );
  const box = useRef<HTMLDialogElement>(null);
  useEffect(() => {
    if (dialog && !box.current?.open) box.current?.showModal();
  }, [dialog]);
  if (!dialog) return null;

  const close = (button?: AlertButton) => {
    box.current?.close();
    change(waiting.slice(1));
    button?.onPress?.();
  };
  return (
    <dialog
      ref={box}
      style={BOX}
      aria-label={dialog.title || undefined}
      onCancel={(e) => {
        e.preventDefault();
        if (dialog.cancelable) close(dialog.buttons.find((b) => b.style === 'cancel'));
      }}
    >
      {dialog.title && <strong style={{ fontSize: 18, lineHeight: '24px' }}>{dialog.title}</strong>}
      {dialog.message && (
        <p
          style={{
            margin: '10px 0 0',
            lineHeight: '21px',
            whiteSpace: 'pre-wrap',
            color: dialog.pre ? '#0B0B1F' : '#6B6B7B',
          }}
        >
          {dialog.message}
        </p>
      )}
      <div style={{ display: 'flex', flexWrap: 'wrap', justifyContent: 'flex-end', gap: 8, marginTop: 18 }}>
        {dialog.buttons.map((button) => (
          <button
            key={button.text}
            type="button"
            onClick={() => close(button)}
            style={{ ...BUTTON, color: INK[button.style ?? 'default'] }}
          >
            {button.text}
          </button>
        ))}
      </div>
    </dialog>
  );
}

const FONT = 'system-ui, -apple-system, "Segoe UI", Roboto, Helvetica, Arial, sans-serif';
const BOX = {
  width: 300,
  maxHeight: '80vh',
  padding: 20,
  border: 0,
  borderRadius: 18,
  color: '#0B0B1F',
  font: `15px ${FONT}`,
  boxShadow: '0 12px 40px rgba(11,11,31,0.3)',
};
const BUTTON = {
  minHeight: 44,
  padding: '0 12px',
  border: 0,
  borderRadius: 10,
  background: 'none',
  cursor: 'pointer',
  font: `700 15px ${FONT}`,
};
const INK = { default: '#5B3FE5', cancel: '#6B6B7B', destructive: '#DC2626' };
