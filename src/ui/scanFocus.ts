import { Platform } from 'react-native';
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

/**
 * After a press or an entry: the line end that a scanner sends would otherwise press the same thing again, and its next code
 * would land in the field that was left. A sheet that is just closing has paused the scan field until then.
 */
export function returnScanFocus() {
  const give = () => {
    if (!focusIsTaken()) field?.focus();
  };
  if (Platform.OS === 'web') setTimeout(give); // what was tapped there has taken it, and a code may be on its way
  setTimeout(give, SHEET_GONE);
}
