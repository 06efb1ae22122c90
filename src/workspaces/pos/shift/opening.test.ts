import { lacksNote, mismatch, newOpening, type Opening, openInput } from './opening';

test.each<[string, number | null, ReturnType<typeof mismatch>]>([
  ['0', null, null],
  ['150.004', 150, null],
  ['150,01', 150, { direction: 'in', amount: 0.01 }],
  ['', 150.5, { direction: 'out', amount: 150.5 }],
  ['1,2,3', 20, { direction: 'out', amount: 20 }],
])('a float of "%s" against the %s that the last shift left', (float, expected, off) => {
  expect(mismatch(float, expected)).toEqual(off);
});

test.each<[string, Partial<Opening>, object]>([
  ['only what was filled in', { terminal: ' ', sourceNote: '' }, {}],
  [
    'texts without blanks at their ends',
    { terminal: ' Kassa 1 ', sourceNote: ' Leyla ', source: 'other' },
    { terminal_name: 'Kassa 1', opening_source_note: 'Leyla', opening_source: 'other' },
  ],
  ['no adjustment once the amounts agree', { reconcile: true, float: '100' }, {}],
  ['no adjustment that nobody asked for', { float: '80' }, { opening_float: 80 }],
  [
    'the reason of its own direction',
    { reconcile: true, float: '80', reasons: { in: 'change_fund', out: 'to_safe' }, reconcileNote: ' seyf ' },
    {
      opening_float: 80,
      pre_open_adjustment: { direction: 'out', amount: 20, reason: 'to_safe', reason_note: 'seyf' },
    },
  ],
])('an opening sends %s', (_, change, sent) => {
  expect(openInput('shop', { ...newOpening, float: '100', ...change }, 100)).toEqual({
    location_id: 'shop',
    opening_float: 100,
    opening_source: 'carry_over',
    ...sent,
  });
});

test('another source has to be explained', () => {
  const opening = (sourceNote: string): Opening => ({ ...newOpening, source: 'other', sourceNote });
  expect([lacksNote(opening('  ')), lacksNote(opening('bank')), lacksNote(newOpening)]).toEqual([true, false, false]);
});
