import { type ReactNode, useState } from 'react';
import type { KeyboardTypeOptions } from 'react-native';
import { BottomSheet } from './bottomSheet';
import { Button } from './button';
import { Field } from './form';
import { DecimalField } from './numberField';

type Props = {
  visible: boolean;
  title: string;
  label?: string;
  hint?: string;
  placeholder?: string;
  confirm: string;
  cancel?: string;
  danger?: boolean;
  busy?: boolean;
  /** The fewest and the most characters; the fewest count without blanks at the ends. */
  min?: number;
  max?: number;
  initial?: string;
  /** Keeps what was typed until a submission has succeeded. */
  keep?: boolean;
  keyboard?: KeyboardTypeOptions;
  /** For a number: which texts are none, such as `isBadMoney`. They are marked and can't be submitted. */
  isBad?: (text: string) => boolean;
  /** Answers false where it has failed without an error. */
  onSubmit: (text: string) => void | Promise<unknown>;
  onClose: () => void;
  children?: ReactNode;
};

/** Asks for one text: a reason, a note, a number. */
export function TextSheet({ visible, title, label, hint, placeholder, confirm, cancel, danger, busy, ...p }: Props) {
  const { min = 1, max, initial = '', keep, keyboard, isBad, onSubmit, onClose, children } = p;
  const [text, setText] = useState(initial);
  const [shown, setShown] = useState(visible);
  if (visible !== shown) {
    setShown(visible);
    if (visible && !keep) setText(initial);
  }
  const ready = text.trim().length >= min && !isBad?.(text);
  const field = {
    label,
    accessibilityLabel: label ?? title,
    placeholder,
    value: text,
    maxLength: max,
    editable: !busy,
    autoFocus: true,
  };
  const submit = async () => {
    const done = await onSubmit(text.trim());
    if (keep && done !== false) setText(initial);
  };
  return (
    <BottomSheet
      visible={visible}
      title={title}
      sub={hint}
      onClose={onClose}
      foot={
        <>
          <Button
            label={confirm}
            tone={danger ? 'red' : 'purple'}
            size="l"
            busy={busy}
            disabled={!ready}
            onPress={submit}
          />
          {cancel && <Button label={cancel} look="soft" size="l" disabled={busy} onPress={onClose} />}
        </>
      }
    >
      {children}
      {isBad ? (
        <DecimalField minus {...field} isBad={isBad} onChange={setText} />
      ) : (
        <Field
          {...field}
          onChangeText={setText}
          keyboardType={keyboard}
          multiline={!keyboard}
          style={!keyboard && { minHeight: 88, textAlignVertical: 'top' }}
        />
      )}
    </BottomSheet>
  );
}
