import { focusIsTaken } from '@/platform/keyboard';

type Field = { focus: () => void };

const SHEET_GONE = 350; // ms: a closed sheet first gives the focus back to what opened it

let field: Field | null = null;

/** The field into which a scanner types. It keeps the focus until the returned function is called. */
export function holdScanFocus(mine: Field) {
  field = mine;
  return () => {
    if (field === mine) field = null;
  };
}

/** After a press: the line end that a scanner sends would otherwise press the same thing again. */
export function returnScanFocus() {
  if (!field) return;
  setTimeout(() => {
    if (!focusIsTaken()) field?.focus();
  }, SHEET_GONE);
}
