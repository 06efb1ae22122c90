import { fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { initI18n } from '@/i18n/i18n';
import { Field, GoodsSearchBox } from './form';
import { DecimalField } from './numberField';
import { ScanInput } from './scan';

beforeAll(() => initI18n());

const CODE = '4761000014423';
const ONE_BY_ONE = [...CODE];

type Case = {
  /** What stands in the field, selected, as somebody enters it. */
  first?: string;
  /** Typed by hand, long before the rest. */
  typed?: string;
  /** What comes at once or key by key, and how many ms lie between. */
  keys: readonly string[];
  every?: number;
  /** The browser is busy after the first key. */
  stall?: number;
  /** Until the line end. */
  end?: number;
  /** The form puts this in the place of anything above it. */
  most?: number;
  /** The field takes no longer text. */
  maxLength?: number;
  /** A second tap has put the cursor before so many characters. */
  before?: number;
  /** The phone draws only once all has been typed. */
  late?: boolean;
  stays: string;
  scanned?: string[];
};

test.each<[string, Case]>([
  ['a scan behind a typed number', { typed: '1.5', keys: ONE_BY_ONE, stays: '1.5' }],
  ['a scan into an empty field', { keys: ONE_BY_ONE, stays: '' }],
  ['a scan over a number', { first: '12', keys: ONE_BY_ONE, stays: '12' }],
  ['a scan over a number that it begins with', { first: '4', keys: ONE_BY_ONE, stays: '4' }],
  ['a scan that comes in pieces', { typed: '2.5', keys: ['476', '10000144', '23'], stays: '2.5' }],
  ['a scan that comes at once', { typed: '12', keys: [CODE], stays: '12' }],
  ['a scan in a slow browser', { typed: '3', keys: ONE_BY_ONE, every: 150, end: 150, stays: '3' }],
  ['a short code', { typed: '3', keys: [...'96385074'], stays: '3', scanned: ['96385074'] }],
  ['a batch', { typed: '12', keys: [...'P-260'], stays: '12', scanned: ['P-260'] }],
  ['a batch over a number', { first: '30', keys: [...'2512-7'], stays: '30', scanned: ['2512-7'] }],
  ['a field that takes no more than is left', { typed: '3', keys: ONE_BY_ONE, most: 10, stays: '3' }],
  ['such a field on a slow phone', { typed: '3', keys: ONE_BY_ONE, most: 10, late: true, stays: '3' }],
  ['a field for short numbers', { typed: '1.5', keys: ONE_BY_ONE, maxLength: 6, stays: '1.5' }],
  ['a scan behind a number that was selected', { first: '12', keys: ['124', ...ONE_BY_ONE.slice(1)], stays: '12' }],
  ['a scan behind a 0 that was selected', { first: '0', keys: ['04', ...ONE_BY_ONE.slice(1)], stays: '0' }],
  ['a scan into the middle of a number', { first: '12', before: 1, keys: ONE_BY_ONE, stays: '12' }],
  ['somebody quick', { keys: [...'12500000'], every: 130, stays: '12500000', scanned: [] }],
  ['somebody very quick', { keys: [...'1250'], every: 60, end: 60, stays: '1250', scanned: [] }],
  ['a number typed into a phone that was busy', { typed: '3', keys: [...'1250'], stays: '31250', scanned: [] }],
  ['a pasted number', { keys: ['12500000'], end: 150, stays: '12500000', scanned: [] }],
  ['a scan that was cut in two', { typed: '1.5', keys: ONE_BY_ONE, stall: 400, stays: `1.5${CODE}`, scanned: [] }],
])(
  '%s',
  (_, {
    first = '',
    typed = '',
    keys,
    every = 4,
    stall = every,
    end = 4,
    most,
    maxLength,
    before = 0,
    late,
    stays,
    scanned = [CODE],
  }) => {
    const read = jest.fn();
    function Form() {
      const [text, setText] = useState(first);
      const shown = most !== undefined && Number(text) > most ? String(most) : text;
      return (
        <>
          <DecimalField label="Qty" value={shown} onChange={setText} maxLength={maxLength} />
          <ScanInput onScan={read} />
        </>
      );
    }
    render(<Form />);
    const field = () => screen.getByLabelText('Qty');
    let [now, there] = [1000, ''];
    const add = (more: string, after: number) => {
      now += after;
      const text = late || (there === '' && !before) ? there : field().props.value;
      const cursor = text.length - before;
      there = text.slice(0, cursor) + more + text.slice(cursor);
      if (there === field().props.value) return; // no change is told
      fireEvent(field(), 'change', { timeStamp: now });
      fireEvent.changeText(field(), there);
    };
    fireEvent(field(), 'focus');
    for (const key of typed) add(key, 150);
    for (const [i, key] of keys.entries()) add(key, [900, stall][i] ?? every);
    fireEvent(field(), 'submitEditing', { timeStamp: now + end });
    expect(field().props.value).toBe(stays);
    expect(read.mock.calls.flat()).toEqual(scanned);
  },
);

test.each([
  ['a note goes to where codes are read', { multiline: true }, true, 'Gate 4', [CODE]],
  ['a short text does, too', {}, true, 'Gate 4', [CODE]],
  ['a field for codes stays there', { selectTextOnFocus: true }, true, `Gate 4${CODE}`, []],
  ['a note stays where nothing reads codes', { multiline: true }, false, `Gate 4${CODE}\n`, []],
  ['a note by a quick hand stays there', { multiline: true }, true, `Gate 4${CODE}\n`, [], 130],
])(
  'a code that is scanned into %s',
  (_, kind: { multiline?: boolean; selectTextOnFocus?: boolean }, reads, stays, scanned, every = 4) => {
    const read = jest.fn();
    function Form() {
      const [text, setText] = useState('Gate 4');
      return (
        <>
          <Field label="Note" {...kind} value={text} onChangeText={setText} />
          {reads && <ScanInput onScan={read} />}
        </>
      );
    }
    render(<Form />);
    const note = () => screen.getByLabelText('Note');
    for (const [i, key] of [...CODE, ...(kind.multiline ? '\n' : '')].entries()) {
      fireEvent(note(), 'change', { timeStamp: 1000 + every * i });
      fireEvent.changeText(note(), note().props.value + key);
    }
    if (!kind.multiline) fireEvent(note(), 'submitEditing', { timeStamp: 1060 });
    expect(note().props.value).toBe(stays);
    expect(read.mock.calls.flat()).toEqual(scanned);
  },
);

test('a code that is scanned behind a typed name is looked for alone, and so is the next one', () => {
  function Form() {
    const [text, setText] = useState('Süd');
    return <GoodsSearchBox placeholder="Search" value={text} onChangeText={setText} />;
  }
  render(<Form />);
  const box = () => screen.getByPlaceholderText('Search');
  const scan = (code: string, from: number, selects = false) => {
    for (const [i, key] of [...code].entries()) {
      fireEvent(box(), 'change', { timeStamp: from + 4 * i });
      fireEvent.changeText(box(), (i === 0 && selects ? '' : box().props.value) + key);
    }
    fireEvent(box(), 'submitEditing', { timeStamp: from + 60, nativeEvent: { text: box().props.value } });
  };
  scan(CODE, 1000);
  expect(box().props.value).toBe(CODE);
  scan('4761000000006', 2000, true);
  expect(box().props.value).toBe('4761000000006');
});

test.each([
  ['a code that somebody types', CODE, 200, true],
  ['a part of one, which is looked for', '476100006', 200, false],
  ['a label without a check digit', '476100001', 10, true],
  ['a label with letters', 'ev-17', 10, true],
  ['a name with a number', '5W-30', 200, false],
])('on a document, the search takes for a scan or not: %s', (_, code, every, isTaken) => {
  const read = jest.fn();
  function Form() {
    const [text, setText] = useState('');
    return <GoodsSearchBox placeholder="Search" value={text} onChangeText={setText} onCode={read} />;
  }
  render(<Form />);
  const box = () => screen.getByPlaceholderText('Search');
  for (const [i, key] of [...code].entries()) {
    fireEvent(box(), 'change', { timeStamp: 1000 + every * i });
    fireEvent.changeText(box(), box().props.value + key);
  }
  fireEvent(box(), 'submitEditing', { timeStamp: 1000 + every * code.length, nativeEvent: { text: code } });
  expect(read.mock.calls).toEqual(isTaken ? [[code, every < 100]] : []);
});
