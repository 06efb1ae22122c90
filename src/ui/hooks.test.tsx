import { act, fireEvent, render, renderHook, screen } from '@testing-library/react-native';
import { router, Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import { useEffect, useState } from 'react';
import { Text, View } from 'react-native';
import { ApiError, NoAnswerError } from '@/core/api';
import { createsRecord } from '@/core/booked';
import { UnsureError } from '@/core/sendOnce';
import { useAuthStore } from '@/core/session';
import { i18n, initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { BottomSheet } from './bottomSheet';
import { Button } from './button';
import { leadsToEarlier } from './earlier';
import { Field, SearchBox } from './form';
import { FormScreen } from './formScreen';
import { ListFrame } from './listFrame';
import { BY_HAND, Tap } from './tap';
import { useAction } from './useAction';
import { useAnswer } from './useAnswer';
import { useClose } from './useClose';
import { useFill } from './useFill';
import { useFresh } from './useFresh';
import { usePaged } from './usePaged';
import { setParams } from './useParams';
import { useForm, useRecord, useRowAction } from './useRecord';

beforeAll(() => initI18n());

/** Calls that the test answers itself, in any order. */
function server<T>() {
  const calls: { asked: unknown; answer(value: T): Promise<void>; refuse(error: unknown): Promise<void> }[] = [];
  const ask = (asked?: unknown) =>
    new Promise<T>((resolve, reject) => {
      calls.push({
        asked,
        answer: (value) => act(async () => resolve(value)),
        refuse: (error) => act(async () => reject(error)),
      });
    });
  return { ask, calls };
}

/** The hook on a screen of the router, with another screen to go to. */
function onScreen<T>(useHook: (question: string) => T) {
  let question = 'a';
  const ask = (next: string) => {
    question = next;
    act(() => setParams({ question })); // draws the screen again
  };
  const now = { ask } as { ask: typeof ask; hook: T };
  function Screen() {
    now.hook = useHook(question);
    return <Text>{question}</Text>;
  }
  renderRouter({ _layout: () => <Stack />, index: Screen, other: () => <Text>other</Text> });
  return now;
}

const leaveAndReturn = async () => {
  await act(async () => router.push('/other' as never));
  await act(async () => router.back());
};

test('a second press does nothing until the first is done', async () => {
  const { ask, calls } = server<void>();
  render(
    <Tap onPress={() => ask()}>
      <Text>Pay</Text>
    </Tap>,
  );
  const press = () => fireEvent.press(screen.getByRole('button'));
  press();
  press();
  expect(calls).toHaveLength(1);
  await calls[0].answer();
  press();
  expect(calls).toHaveLength(2);
});

describe('a finger that comes down again', () => {
  const places: Record<string, [left: number, right: number]> = {
    Next: [0, 200],
    Draft: [0, 95],
    Send: [105, 200],
    '1': [0, 50],
    Row: [0, 50],
    '2': [55, 105],
  };
  const tap = (name: string, pageX: number) => {
    const [button] = screen.getAllByRole('button', { name });
    fireEvent.press(button, {
      nativeEvent: { pageX, pageY: 20 },
      currentTarget: {
        measure(answer: (...box: number[]) => void) {
          const [left, right] = places[name];
          if (screen.queryAllByRole('button', { name }).includes(button)) answer(0, 0, right - left, 44, left, 0);
        },
      },
    });
  };
  const wait = (ms: number) => act(async () => void jest.advanceTimersByTime(ms));
  let day = 0; // what was pressed in one test is long past in the next
  const done: string[] = [];
  const button = (name: string, work?: () => unknown) => (
    <Button
      key={name}
      label={name}
      onPress={() => {
        done.push(name);
        return work?.() as undefined;
      }}
    />
  );
  beforeEach(() => {
    done.length = 0;
    day += 1;
    jest.useFakeTimers({ now: new Date(2030, 0, day) });
  });
  afterEach(() => jest.useRealTimers());

  test.each([
    ['at once', 0, 0],
    ['with the answer', 700, 0],
    ['once the next page has loaded', 0, 1500],
  ])('does not press what the first tap has brought there %s', async (_, takes, loads) => {
    const later = (ms: number, then: () => void) => new Promise((done) => setTimeout(done, ms)).then(then);
    function Steps() {
      const [step, setStep] = useState(1);
      const load = () => {
        setStep(2);
        later(loads, () => setStep(3));
      };
      if (step === 1) return button('Next', () => (takes ? later(takes, load) : load()));
      return step === 2 && loads ? null : [button('Draft'), button('Send')];
    }
    render(<Steps />);
    tap('Next', 98);
    await wait(takes);
    await wait(loads);
    await wait(300);
    tap('Send', 110);
    tap('Draft', 90);
    expect(done).toEqual(['Next']);
    await wait(400);
    tap('Send', 110);
    expect(done).toEqual(['Next', 'Send']);
  });

  test.each([
    ['scrolled', () => fireEvent(screen.getByRole('button', { name: '1' }), 'touchCancel')],
    ['searched', () => fireEvent.changeText(screen.getByPlaceholderText('Search'), 'Row')],
  ])('presses the row that somebody has %s there', (_, bring) => {
    const head = <SearchBox placeholder="Search" />;
    const rows = () => (
      <View {...BY_HAND}>
        <ListFrame head={head} items={['1', 'Row']} keyOf={(name) => name} row={(name) => button(name)} />
      </View>
    );
    renderRouter({ index: rows });
    tap('1', 20);
    tap('Row', 20);
    expect(done).toEqual(['1']);
    bring();
    tap('Row', 20);
    expect(done).toEqual(['1', 'Row']);
  });

  test('removes one row, and turns as many pages as it taps', async () => {
    function Rows() {
      const [rows, setRows] = useState(['a', 'b', 'c']);
      const [page, setPage] = useState(1);
      return (
        <>
          {rows.map((row) => (
            <Button key={row} label="Row" onPress={() => setRows(rows.filter((one) => one !== row))} />
          ))}
          <Button key={page} label="Next" onPress={() => setPage(page + 1)} />
          <Text>{`${rows.join('')} ${page}`}</Text>
        </>
      );
    }
    render(<Rows />);
    await wait(1000);
    tap('Row', 20);
    await wait(200);
    tap('Row', 20);
    expect(screen.getByText('bc 1')).toBeTruthy();
    await wait(1000);
    for (let i = 0; i < 3; i++) {
      tap('Next', 20);
      await wait(200);
    }
    expect(screen.getByText('bc 4')).toBeTruthy();
  });

  test('presses the neighbour that it means, and the same button again', async () => {
    render(
      <>
        {button('1', () => Promise.resolve())}
        {button('2')}
      </>,
    );
    for (const [name, x] of [
      ['1', 47],
      ['1', 44],
      ['2', 57],
      ['1', 48],
      ['1', 52], // beside it
      ['2', 57],
    ] as const) {
      tap(name, x);
      await wait(80);
    }
    expect(done).toEqual(['1', '1', '2', '1', '1', '2']);
  });

  test('does not press the row that the other thumb has brought there', async () => {
    const stand = (rows: string[]) => rows.forEach((row, i) => void (places[row] = [i * 100, i * 100 + 50]));
    function Rows() {
      const [rows, setRows] = useState(['a', 'b', 'c']);
      const remove = () => {
        setRows(['b', 'c']);
        stand(['b', 'c']);
      };
      return rows.map((row) => button(row, row === 'a' ? remove : undefined));
    }
    stand(['a', 'b', 'c']);
    render(<Rows />);
    await wait(1000);
    tap('b', 120);
    await wait(100);
    tap('a', 20);
    await wait(100);
    tap('c', 120);
    expect(done).toEqual(['b', 'a']);
    await wait(700);
    tap('c', 120);
    expect(done).toEqual(['b', 'a', 'c']);
  });

  test('presses also while the other thumb is still down', () => {
    render(
      <>
        {button('1')}
        {button('2')}
      </>,
    );
    const touch = (name: string, kind: string, identifier: number, pageX: number, touches: number[]) =>
      fireEvent(screen.getByText(name), kind, {
        nativeEvent: { identifier, pageX, pageY: 20, touches },
        stopPropagation() {},
      });
    touch('1', 'touchStart', 0, 20, [0]); // React Native's own
    touch('2', 'touchStart', 1, 80, [0, 1]);
    touch('1', 'touchEnd', 0, 20, [1]);
    touch('2', 'touchEnd', 1, 85, []);
    expect(done).toEqual(['2']);
    touch('2', 'touchStart', 1, 80, [0, 1]);
    touch('2', 'touchEnd', 1, 190, []); // drawn away
    expect(done).toEqual(['2']);
  });

  test('does not press the button of the same name on the page that the first tap has opened', async () => {
    const first = () => button('Next', () => router.push('/other' as never));
    const app = renderRouter({ _layout: () => <Stack />, index: first, other: () => button('Next') });
    await wait(1000);
    tap('Next', 98);
    await wait(300);
    expect(app.getPathname()).toBe('/other');
    tap('Next', 98);
    expect(done).toEqual(['Next']);
    await wait(1000);
    tap('Next', 98);
    expect(done).toEqual(['Next', 'Next']);
  });
});

test('a form closes when it is saved, and a user who has left it before stays where he is', async () => {
  let close = () => {};
  function Form() {
    close = useClose('/');
    return <Text>form</Text>;
  }
  const { getPathname } = renderRouter({
    _layout: () => <Stack />,
    index: () => null,
    list: () => <Text>list</Text>,
    form: Form,
  });
  await act(async () => router.push('/list' as never));
  for (const left of [false, true]) {
    await act(async () => router.push('/form' as never));
    if (left) await act(async () => router.back());
    await act(async () => close());
    expect(getPathname()).toBe('/list');
  }
});

test('a sheet is away as long as another screen lies on top', async () => {
  const Sheet = () => (
    <BottomSheet visible onClose={() => {}}>
      <Text>Reject</Text>
    </BottomSheet>
  );
  renderRouter({ _layout: () => <Stack />, index: Sheet, other: () => <Text>other</Text> });
  const isThere = () => screen.queryByText('Reject', { includeHiddenElements: true }) !== null;
  expect(isThere()).toBe(true);
  await act(async () => router.push('/other' as never));
  expect(isThere()).toBe(false);
  await act(async () => router.back());
  expect(isThere()).toBe(true);
});

test('a screen asks again when it is returned to, and shows only the newest answer', async () => {
  const { ask, calls } = server<string>();
  const now = onScreen(() => useFresh(() => ask()));
  expect(now.hook).toMatchObject({ data: null, busy: true });
  await leaveAndReturn();
  expect(calls).toHaveLength(2);
  await calls[1].answer('new');
  await calls[0].answer('old');
  expect(now.hook).toMatchObject({ data: 'new', busy: false });
  await leaveAndReturn();
  await calls[2].refuse(new ApiError(500, 'Server xətası'));
  expect(now.hook).toMatchObject({ data: 'new', error: 'Server xətası', busy: false });
});

test('another question drops the answer at once, something watched does not', async () => {
  const { ask, calls } = server<string>();
  const asked = onScreen((question) => useFresh(() => ask(question), { question, focus: false }));
  await calls[0].answer('to a');
  asked.ask('b');
  expect(asked.hook).toMatchObject({ data: null, busy: true });
  await calls[1].answer('to b');
  await leaveAndReturn();
  expect(calls.map((call) => call.asked)).toEqual(['a', 'b']);

  const watched = onScreen((watch) => useFresh(() => ask(watch), { watch }));
  await calls[2].answer('to a');
  watched.ask('b');
  expect(watched.hook).toMatchObject({ data: 'to a', busy: true });
});

test('what a save gave back stands against an answer from before it', async () => {
  const { ask, calls } = server<string>();
  const now = onScreen(() => useFresh(() => ask()));
  act(() => now.hook.setData('saved'));
  await calls[0].answer('before');
  expect(now.hook).toMatchObject({ data: 'saved', busy: false });
});

describe('a paged list', () => {
  const rows = (from: number, to: number) => Array.from({ length: to - from }, (_, i) => ({ id: `${from + i}` }));
  const ids = (list: { id: string }[] | null) => list?.map((row) => row.id).join(' ');

  function show() {
    const { ask, calls } = server<{ items: { id: string }[]; total: number }>();
    const now = onScreen((key) => usePaged((offset) => ask(`${key}${offset}`), key));
    return { now, calls, more: () => act(async () => void now.hook.loadMore()) };
  }

  test('grows by one page at a time up to its total', async () => {
    const { now, calls, more } = show();
    await calls[0].answer({ items: rows(0, 2), total: 5 });
    await more();
    await more();
    expect(now.hook.loadingMore).toBe(true);
    await calls[1].refuse(new Error('offline'));
    await more();
    await calls[2].answer({ items: rows(1, 4), total: 4 }); // a row above was added meanwhile, another was deleted
    await more();
    expect(calls.map((call) => call.asked)).toEqual(['a0', 'a2', 'a2']);
    expect(now.hook).toMatchObject({ total: 4, error: null, loadingMore: false });
    expect(ids(now.hook.items)).toBe('0 1 2 3');
  });

  test('keeps no further page of an older first one', async () => {
    const { now, calls, more } = show();
    await calls[0].answer({ items: rows(0, 2), total: 9 });
    await more();
    now.ask('b');
    expect(now.hook.items).toBeNull();
    await calls[2].answer({ items: rows(5, 7), total: 9 });
    expect(now.hook.loadingMore).toBe(false); // that was the other list
    await more();
    await calls[1].answer({ items: rows(2, 4), total: 9 });
    expect(ids(now.hook.items)).toBe('5 6');
    await calls[3].answer({ items: rows(7, 9), total: 9 });
    expect(ids(now.hook.items)).toBe('5 6 7 8');
    await leaveAndReturn();
    await calls[4].answer({ items: rows(4, 6), total: 9 });
    expect(ids(now.hook.items)).toBe('4 5');
  });

  test('changes the rows that are there by then, and those of no other list', async () => {
    const { now, calls } = show();
    const { change } = now.hook;
    const drop = () => act(async () => change((row) => ({ ...row, id: `-${row.id}` })));
    await calls[0].answer({ items: rows(0, 2), total: 2 });
    await leaveAndReturn();
    await calls[1].answer({ items: rows(0, 3), total: 3 });
    await drop();
    expect(ids(now.hook.items)).toBe('-0 -1 -2');
    now.ask('b');
    await calls[2].answer({ items: rows(5, 7), total: 2 });
    await drop();
    expect(ids(now.hook.items)).toBe('5 6');
  });

  test('fetches the row that has come in above and moved the others on', async () => {
    const { now, calls, more } = show();
    await calls[0].answer({ items: rows(1, 3), total: 2 + 1 });
    await more();
    await calls[1].answer({ items: rows(2, 3), total: 3 });
    await calls[2].answer({ items: rows(0, 2), total: 3 });
    expect(calls.map((call) => call.asked)).toEqual(['a0', 'a2', 'a0']);
    expect([ids(now.hook.items), now.hook.total]).toEqual(['0 1 2', 3]);
  });

  test('does not ask on and on when the total promises rows that never come', async () => {
    const { now, calls, more } = show();
    await calls[0].answer({ items: rows(0, 2), total: 3 });
    const { items } = now.hook;
    await more();
    await calls[1].answer({ items: [], total: 3 });
    expect(now.hook.items).toBe(items); // a list asks again when it gets other rows
    expect(now.hook.total).toBe(2);
  });
});

test('a search asks once the typing has stopped, and only its newest answer counts', async () => {
  jest.useFakeTimers();
  const { ask, calls } = server<string>();
  const { result, rerender } = renderHook(({ key }: { key: string | null }) => useAnswer(() => ask(key), key), {
    initialProps: { key: 'ç' as string | null },
  });
  const wait = (ms: number) => act(async () => void jest.advanceTimersByTime(ms));
  await wait(299);
  rerender({ key: 'ça' });
  await wait(300);
  rerender({ key: 'çay' });
  await wait(300);
  expect(calls.map((call) => call.asked)).toEqual(['ça', 'çay']);
  await calls[1].answer('tea');
  await calls[0].answer('other');
  expect(result.current).toEqual({ data: 'tea', error: null, busy: false });
  rerender({ key: 'x' });
  expect(result.current).toEqual({ data: null, error: null, busy: true });
  await wait(300);
  await calls[2].refuse(new ApiError(500, 'no'));
  expect(result.current).toEqual({ data: null, error: 'no', busy: false });
  rerender({ key: null });
  expect(result.current).toEqual({ data: null, error: null, busy: false });
  jest.useRealTimers();
});

test('one action at a time, and it says why it failed', async () => {
  const { ask, calls } = server<void>();
  const { result } = renderHook(() => useAction());
  const done: boolean[] = [];
  const run = (name: string) => act(async () => void result.current.run(name, () => ask()).then((ok) => done.push(ok)));
  await run('approve');
  await run('reject');
  expect(result.current.busy).toBe('approve');
  await calls[0].refuse(new TypeError('fetch failed'));
  expect(result.current).toMatchObject({ busy: null, error: 'Yadda saxlanmadı' });
  await run('reject');
  expect(result.current.error).toBeNull();
  await calls[1].answer();
  await run('reject');
  await calls[2].refuse(new NoAnswerError(new ApiError(502, 'Bad Gateway', '<html>')));
  expect(result.current.error).toBe('Yadda saxlanmadı');
  expect(done).toEqual([false, false, true, false]);
});

test('while an action runs, the other buttons of its screen are off, until its part of the screen is gone', async () => {
  const { ask, calls } = server<void>();
  function Check() {
    const { busy, run } = useAction();
    return <Button label="Check" busy={busy !== null} onPress={() => run('check', ask)} />;
  }
  function Form() {
    const [open, setOpen] = useState(true);
    return (
      <>
        {open && <Check />}
        <Button label="Save" onPress={() => {}} />
        <Button label="Help" leads onPress={() => setOpen(false)} />
      </>
    );
  }
  renderRouter({ _layout: () => <Stack />, index: Form, other: () => <Button label="Other" onPress={() => {}} /> });
  const press = (name: string) => act(async () => void fireEvent.press(screen.getByRole('button', { name })));
  const off = (name: string) => screen.getByRole('button', { name }).props.accessibilityState.disabled === true;
  await press('Check');
  expect(off('Save')).toBe(true);
  await act(async () => router.push('/other' as never));
  expect(off('Other')).toBe(false);
  await act(async () => router.back());
  await calls[0].answer();
  expect(off('Save')).toBe(false);
  await press('Check');
  expect(off('Save')).toBe(true);
  await press('Help');
  expect(off('Save')).toBe(false);
});

test("the phone's copy shows while the server takes its time, and never in place of an answer", async () => {
  const { ask, calls } = server<string>();
  jest.useFakeTimers();
  const now = onScreen(() => useFresh(() => ask(), { copy: async () => 'kept' }));
  await act(() => jest.advanceTimersByTimeAsync(5000));
  expect(now.hook).toMatchObject({ data: 'kept', busy: true });
  await calls[0].answer('new');
  act(() => void now.hook.reload());
  await act(() => jest.advanceTimersByTimeAsync(5000));
  jest.useRealTimers();
  expect(now.hook).toMatchObject({ data: 'new', busy: true });
});

describe('a record and what is done with it', () => {
  type Debt = { left: string; stock: number };
  const start = async (terms?: (debt: Debt, action: string) => unknown) => {
    const [reads, writes] = [server<Debt>(), server<void>()];
    const now = onScreen(() => useRecord(() => reads.ask(), { terms }));
    await reads.calls[0].answer({ left: '100', stock: 5 });
    const pay = () => act(async () => void now.hook.act('pay', () => writes.ask()));
    return { now, reads: reads.calls, writes: writes.calls, pay, send: () => writes.ask() };
  };

  test('terms that have changed meanwhile are shown first', async () => {
    const { now, reads, writes, pay } = await start(({ left }) => left);
    await pay();
    await reads[1].answer({ left: '60', stock: 5 });
    expect(writes).toHaveLength(0);
    const refusal = i18n.t('mobile.common.changed');
    expect(now.hook).toMatchObject({ data: { left: '60' }, refusal, busy: null });
    await pay();
    await reads[2].answer({ left: '60', stock: 4 });
    expect(writes).toHaveLength(1);
  });

  test('the same rights in another order are no change', async () => {
    const { now, reads, writes, pay } = await start(({ left }) => ({ rights: new Set(left) }));
    await pay();
    await reads[1].answer({ left: '001', stock: 5 });
    expect([writes.length, now.hook.refusal]).toEqual([1, null]);
  });

  test('what the server takes long to work out may take it as long at the press', async () => {
    jest.useFakeTimers();
    const [reads, writes] = [server<string>(), server<void>()];
    const now = onScreen(() => useRecord(() => reads.ask(), { terms: (total) => total }));
    const wait = () => act(() => jest.advanceTimersByTimeAsync(12_000));
    await wait();
    await reads.calls[0].answer('100');
    await act(async () => void now.hook.act('book', () => writes.ask()));
    await wait();
    await reads.calls[1].answer('100');
    jest.useRealTimers();
    expect([writes.calls.length, now.hook.refusal]).toEqual([1, null]);
  });

  test('an action that decides nothing does not wait for the record', async () => {
    const { reads, writes, pay } = await start(({ left }, action) => (action === 'pay' ? undefined : left));
    await pay();
    expect([reads.length, writes.length]).toEqual([1, 1]);
  });

  test('it is read again after a refusal, too, and the user may leave by then', async () => {
    const { now, reads, writes, pay } = await start();
    await pay();
    await writes[0].refuse(new ApiError(409, 'Ödənilib'));
    expect(now.hook).toMatchObject({ refusal: 'Ödənilib', busy: 'pay', sending: false });
    await reads[1].answer({ left: '0', stock: 5 });
    expect(now.hook).toMatchObject({ data: { left: '0' }, busy: null });
  });

  test('what could not be read after an action is read before the next one', async () => {
    const { now, reads, writes, pay } = await start();
    await pay();
    await writes[0].answer();
    await reads[1].refuse(new Error('no connection'));
    expect(now.hook).toMatchObject({ error: i18n.t('mobile.common.not_reloaded'), busy: null });
    await pay();
    await reads[2].answer({ left: '0', stock: 5 });
    expect(writes).toHaveLength(1);
    expect(now.hook).toMatchObject({ data: { left: '0' }, error: null });
  });

  test('"press again" goes once the record shows that the step was taken', async () => {
    const { now, reads, writes, pay } = await start();
    await pay();
    await writes[0].refuse(Object.assign(new UnsureError('unknown'), { settle: async () => true }));
    expect(now.hook.refusal).toBe(i18n.t('mobile.common.booked.unknown'));
    await reads[1].answer({ left: '0', stock: 5 });
    expect(now.hook).toMatchObject({ data: { left: '0' }, refusal: null, busy: null });
  });

  test.each([
    ['found', true],
    ['what only the user can tell', false],
  ])('pressed again after a lost answer and a lost look, %s counts as done', async (_, isFound) => {
    const { now, reads, writes, send } = await start();
    const after = jest.fn();
    const pay = () => act(async () => void now.hook.act('pay', send, after));
    await pay();
    const settle = jest.fn(async () => isFound);
    await writes[0].refuse(Object.assign(new UnsureError('unknown'), { byPress: true, settle }));
    await reads[1].refuse(new Error('no connection'));
    await pay();
    await reads[2].answer({ left: '0', stock: 5 });
    expect(settle).toHaveBeenCalledWith({ pressed: true }); // the write itself finds it again, or asks
    await writes[1].answer();
    expect(after).toHaveBeenCalledTimes(1);
    expect(now.hook.refusal).toBeNull();
  });

  test('a payment without an answer is sent once, though the page has loaded again before the next press', async () => {
    const booked: { id: string }[] = [];
    let isReached = true;
    const takePayment = createsRecord({
      kind: 'payment',
      of: () => 'customer',
      list: async () => (isReached ? [...booked] : Promise.reject(new NoAnswerError(null))),
      same: () => true,
      send: async (_: { amount: number }) => {
        booked.push({ id: `${booked.length}` });
        isReached = false;
        throw new NoAnswerError(null);
      },
    });
    const now = onScreen(() => useRecord(async () => ({ id: 'customer' }), { terms: () => 'the same' }));
    await act(async () => {});
    const pay = () => act(() => now.hook.act('pay', () => takePayment({ amount: 5 })));
    await pay();
    expect(now.hook.refusal).toBe(i18n.t('mobile.common.booked.unknown'));
    isReached = true;
    await leaveAndReturn();
    await pay();
    expect([booked.length, now.hook.refusal]).toEqual([1, null]);
  });

  test('that another step is booked is not told as if it were this one', async () => {
    const { now, reads, writes, pay, send } = await start();
    await pay();
    await writes[0].refuse(Object.assign(new UnsureError('unknown'), { settle: async () => true }));
    await reads[1].refuse(new Error('no connection'));
    await act(async () => void now.hook.act('close', send));
    await reads[2].answer({ left: '0', stock: 5 });
    expect([writes.length, now.hook.refusal]).toEqual([1, i18n.t('mobile.common.booked.earlier')]);
  });

  test('what a field asks for while another action runs waits its turn', async () => {
    const { now, reads, writes, pay, send } = await start(() => undefined);
    await pay();
    await act(async () => void now.hook.actInTurn('note', send));
    expect(writes).toHaveLength(1);
    await writes[0].answer();
    await reads[1].answer({ left: '0', stock: 5 });
    expect([writes.length, now.hook.busy]).toEqual([2, 'note']);
  });

  test('figures that grow by themselves are no change', async () => {
    const [reads, writes] = [server<Debt>(), server<void>()];
    const now = onScreen(() => useRecord(() => reads.ask(), { steady: ({ left }) => left }));
    await reads.calls[0].answer({ left: '100', stock: 5 });
    const pay = () => act(async () => void now.hook.act('pay', () => writes.ask()));
    await pay();
    await writes.calls[0].refuse(new ApiError(409, 'no'));
    await reads.calls[1].refuse(new Error('no connection'));
    await pay();
    await reads.calls[2].answer({ left: '100', stock: 6 });
    expect(writes.calls).toHaveLength(2);
  });

  test('why an action has failed never stands above another record', async () => {
    const { ask, calls } = server<void>();
    const now = onScreen((question) => useRecord<Debt>(null, { question }));
    const pay = () => act(async () => void now.hook.act('pay', () => ask()));
    await pay();
    await calls[0].refuse(new ApiError(409, 'Ödənilib'));
    expect(now.hook.refusal).toBe('Ödənilib');
    now.ask('b');
    expect(now.hook.refusal).toBeNull();
    await pay();
    now.ask('c');
    await calls[1].refuse(new ApiError(409, 'Kilidlidir'));
    expect(now.hook.refusal).toBeNull();
    expect(phone.alerts.at(-1)).toMatchObject({ message: 'Kilidlidir' });
  });

  test('of a session that has ended with the action only the login screen tells', async () => {
    const { ask, calls } = server<void>();
    const now = onScreen(() => useRecord<Debt>(null));
    useAuthStore.setState({ accessToken: 'token' });
    await act(async () => void now.hook.act('pay', () => ask()));
    useAuthStore.setState({ accessToken: null });
    await calls[0].refuse(new ApiError(401, 'session_replaced'));
    expect(now.hook).toMatchObject({ refusal: null, busy: null });
  });

  test('a fault after the work does not make it a failure, and locks nothing', async () => {
    const now = onScreen(() => useRecord<Debt>(null));
    const after = () => {
      throw new TypeError('no lines');
    };
    await act(() => expect(now.hook.act('pay', async () => {}, after)).rejects.toThrow('no lines'));
    expect(now.hook).toMatchObject({ refusal: null, busy: null, sending: false });
  });
});

test("a form is sent with a colleague's change in the fields that nobody touched", async () => {
  type Vendor = { name: string; note: string; balance: number };
  const [reads, writes] = [server<Vendor>(), server<void>()];
  let made = 0;
  const toForm = ({ name, note }: Vendor) => ({ name, lines: [{ key: `${++made}`, note }] });
  const rows = { lines: ({ note }: { note: string }) => ({ note }) };
  const now = onScreen(() => useForm(() => reads.ask(), toForm, { name: '', lines: [] }, { rows }));
  await reads.calls[0].answer({ name: 'Araz', note: '', balance: 1 });
  act(() => now.hook.set({ name: 'Araz MMC' }));
  const save = () => act(async () => void now.hook.act('save', () => writes.ask()));
  await save();
  await reads.calls[1].answer({ name: 'Araz', note: 'new', balance: 2 });
  expect(writes.calls).toHaveLength(0);
  expect(now.hook.form).toMatchObject({ name: 'Araz MMC', lines: [{ note: 'new' }] });
  await save();
  await reads.calls[2].answer({ name: 'Araz', note: 'new', balance: 3 });
  expect(writes.calls).toHaveLength(1);
});

test('what a colleague has saved in a field that somebody types in shows, and what was typed can be put back', async () => {
  type Vendor = { name: string; note: string };
  const [reads, writes] = [server<Vendor>(), server<void>()];
  const now = onScreen(() =>
    useForm(
      () => reads.ask(),
      (there: Vendor) => there,
      { name: '', note: '' },
    ),
  );
  await reads.calls[0].answer({ name: 'Araz', note: '' });
  act(() => now.hook.set({ name: 'Araz MMC', note: 'mine' }));
  const save = () => act(async () => void now.hook.act('save', () => writes.ask()));
  await save();
  await reads.calls[1].answer({ name: 'Araz', note: 'his' });
  expect(now.hook).toMatchObject({
    form: { name: 'Araz MMC', note: 'his' },
    refusal: i18n.t('mobile.common.changed'),
  });
  act(() => now.hook.showMine?.());
  expect(now.hook).toMatchObject({ form: { name: 'Araz MMC', note: 'mine' }, showMine: null });
  await save();
  await reads.calls[2].answer({ name: 'Araz', note: 'his' });
  expect(writes.calls).toHaveLength(1);
});

test('a payment whose answer is lost can be sent again as it is, though the debt may be smaller by now', async () => {
  const [reads, writes] = [server<{ left: string }>(), server<string>()];
  const now = onScreen(() =>
    useForm(
      () => reads.ask(),
      ({ left }) => ({ amount: left }),
      { amount: '' },
    ),
  );
  await reads.calls[0].answer({ left: '100' });
  const pay = () => act(async () => void now.hook.act('pay', () => writes.ask()));
  await pay();
  await reads.calls[1].answer({ left: '100' });
  await writes.calls[0].refuse(new UnsureError('unknown'));
  expect(now.hook).toMatchObject({ form: { amount: '100' }, busy: null });
  await pay();
  expect([reads.calls.length, writes.calls.length]).toEqual([2, 2]);
  await writes.calls[1].refuse(new UnsureError('earlier'));
  await reads.calls[2].answer({ left: '0' });
  expect(now.hook.form).toEqual({ amount: '0' });
});

test('a save whose answer is lost does not go over what a colleague has saved since', async () => {
  const [reads, writes] = [server<{ name: string }>(), server<void>()];
  const now = onScreen(() =>
    useForm(
      () => reads.ask(),
      ({ name }) => ({ name }),
      { name: '' },
    ),
  );
  await reads.calls[0].answer({ name: 'Nur' });
  act(() => now.hook.set({ name: 'Nur MMC' }));
  const save = () => act(async () => void now.hook.act('save', () => writes.ask()));
  await save();
  await reads.calls[1].answer({ name: 'Nur' });
  await writes.calls[0].refuse(Object.assign(new UnsureError('unknown'), { settle: async () => false }));
  await save();
  await reads.calls[2].answer({ name: 'Nur ASC' });
  expect(writes.calls).toHaveLength(1);
  expect(now.hook).toMatchObject({ form: { name: 'Nur ASC' }, refusal: i18n.t('mobile.common.changed') });
});

test('what is corrected after a save whose answer is lost stands, and a new line is there once', async () => {
  type Order = { note: string; lines: { key: string; qty: string }[] };
  const [reads, writes] = [server<Order>(), server<void>()];
  const rows = { lines: ({ qty }: { qty: string }) => ({ qty }) };
  const empty: Order = { note: '', lines: [] };
  const now = onScreen(() => {
    const [press, setPress] = useState<() => void>();
    useEffect(() => press?.(), [press]); // as after scans that a press has waited for
    const form = useForm(
      () => reads.ask(),
      (there: Order) => there,
      empty,
      { rows },
    );
    return { ...form, press: () => setPress(() => () => void form.act('save', () => writes.ask())) };
  });
  await reads.calls[0].answer(empty);
  const save = async (note: string, qty: string) => {
    act(() => now.hook.set({ note, lines: [{ key: '+1', qty }] }));
    await act(async () => now.hook.press());
  };
  await save('first', '5');
  await reads.calls[1].answer(empty);
  await writes.calls[0].refuse(new NoAnswerError('lost'));
  await reads.calls[2].refuse(new NoAnswerError('lost'));
  await save('second', '7');
  await reads.calls[3].answer({ note: 'first', lines: [{ key: 'tea 1', qty: '5' }] });
  expect(now.hook).toMatchObject({ form: { note: 'second', lines: [{ key: 'tea 1', qty: '7' }] }, showMine: null });
});

test('a form cannot be changed while it is sent', async () => {
  const { ask, calls } = server<void>();
  function Form() {
    const note = useRecord<string>(null);
    return (
      <FormScreen saveLabel="Save" record={note} onSave={() => note.act('save', () => ask())}>
        <Field label="Note" />
      </FormScreen>
    );
  }
  renderRouter({ _layout: () => <Stack />, index: Form });
  const editable = () => screen.getByLabelText('Note').props.editable;
  await act(async () => void fireEvent.press(screen.getByRole('button', { name: 'Save' })));
  expect(editable()).toBe(false);
  await calls[0].refuse(new ApiError(422, 'no'));
  expect(editable()).toBe(true);
});

test('a form that is saved and about to close is not sent again', async () => {
  const { ask, calls } = server<void>();
  let save = async () => {};
  function Form() {
    const note = useRecord<string>(null);
    const close = useClose('/');
    save = () => note.act('save', () => ask(), close);
    return <Text>form</Text>;
  }
  renderRouter({ _layout: () => <Stack />, index: Form, other: () => <Text>other</Text> });
  await act(async () => void save());
  await act(async () => router.push('/other' as never)); // it closes when it is returned to
  await calls[0].answer();
  await act(async () => void save());
  expect(calls).toHaveLength(1);
});

test('what one row does leaves the others free, and waits for the list', async () => {
  const [writes, lists] = [server<void>(), server<void>()];
  function Row({ row }: { row: { name: string } }) {
    const { busy, act } = useRowAction(() => lists.ask(), { title: 'Not closed', row });
    return <Button label={row.name} busy={busy !== null} onPress={() => act('close', () => writes.ask())} />;
  }
  const rows = [{ name: 'May' }, { name: 'June' }];
  const List = () => (
    <>
      {rows.map((row) => (
        <Row key={row.name} row={row} />
      ))}
    </>
  );
  const { getPathname } = renderRouter({ _layout: () => <Stack />, index: () => null, list: List });
  await act(async () => router.push('/list' as never));
  const press = (name: string) => act(async () => void fireEvent.press(screen.getByRole('button', { name })));
  const off = () =>
    ['May', 'June'].map((name) => screen.getByRole('button', { name }).props.accessibilityState.disabled);
  await press('May');
  expect(off()).toEqual([true, false]);
  await press('June');
  await writes.calls[0].refuse(new ApiError(409, 'Kilidlidir'));
  expect(phone.alerts.at(-1)).toMatchObject({ title: 'Not closed', message: 'Kilidlidir' });
  await act(async () => router.back());
  expect(getPathname()).toBe('/list'); // June is still being closed
  expect(off()).toEqual([true, true]);
  await lists.calls[0].answer();
  expect(off()).toEqual([false, true]);
  await writes.calls[1].answer();
  await lists.calls[1].answer(); // with the same rows: it could not be loaded
  await press('June');
  expect([writes.calls.length, lists.calls.length]).toEqual([2, 3]);
  expect(phone.alerts.at(-1)).toMatchObject({ message: i18n.t('mobile.common.not_reloaded') });
});

test('who has opened what he had sent before reads it in the form on return, and in no second alert', async () => {
  const now = onScreen(() => useRecord(null));
  const open = leadsToEarlier(() => router.push('/other' as never));
  const earlier = new UnsureError('earlier', { id: 7 });
  phone.alerts = [];
  await act(async () => void now.hook.act('save', () => Promise.reject(earlier).catch(open)));
  await act(async () => pressAlert('Aç'));
  screen.getByText('other');
  expect([phone.alerts.length, now.hook.refusal]).toEqual([1, earlier.message]);
});

test('a row that is no longer what it shows does nothing but load the list', async () => {
  const [asks, writes, lists] = [server<boolean>(), server<void>(), server<void>()];
  const row = {};
  const now = onScreen(() => useRowAction(() => lists.ask(), { title: 'Not removed', row, still: () => asks.ask() }));
  const remove = () => act(async () => void now.hook.act('remove', () => writes.ask()));
  await remove();
  await asks.calls[0].answer(false);
  expect(phone.alerts.at(-1)).toMatchObject({ message: i18n.t('mobile.common.changed') });
  expect([writes.calls.length, lists.calls.length]).toEqual([0, 1]);
  await lists.calls[0].answer();
  await remove();
  await asks.calls[1].answer(true);
  expect(writes.calls).toHaveLength(1);
  await writes.calls[0].refuse(new NoAnswerError('lost'));
  await asks.calls[2].answer(false);
  expect(phone.alerts.at(-1)).toMatchObject({ title: i18n.t('mobile.common.booked.there') });
});

test.each([
  [false, 'typed'],
  ['untouched', 'typed'],
  [true, 'second'],
] as const)('a form that is filled again (%s) then shows what was %s', (again, name) => {
  type Source = { name: string };
  const toForm = ({ name }: Source) => ({ name, note: '' });
  const { result, rerender } = renderHook(
    ({ source }: { source: Source | null }) => useFill(source, toForm, { name: '', note: '' }, again),
    { initialProps: { source: null as Source | null } },
  );
  expect(result.current.form.name).toBe('');
  rerender({ source: { name: 'first' } });
  expect(result.current).toMatchObject({ form: { name: 'first' }, touched: false });
  act(() => result.current.set({ name: 'typed' }));
  expect(result.current).toMatchObject({ form: { name: 'typed', note: '' }, touched: true });
  rerender({ source: { name: 'second' } });
  expect(result.current).toMatchObject({ form: { name }, touched: again !== true });
  act(() => result.current.reset());
  expect(result.current).toMatchObject({ form: { name: 'second' }, touched: false });
});

test.each([
  ['0123456', '123456', 'another barcode'],
  ['1,50', '1.5', 'the same number'],
])('of %s, typed while a colleague saves %s, the form knows that it is %s', (typed, saved, what) => {
  type Source = { code: string };
  const { result, rerender } = renderHook(
    ({ source }: { source: Source }) =>
      useFill(source, (there: Source) => there, { code: '' }, false, { yields: true }),
    { initialProps: { source: { code: '' } } },
  );
  act(() => result.current.set({ code: typed }));
  rerender({ source: { code: saved } });
  act(() => result.current.showMine?.());
  expect(result.current.form.code).toBe(what === 'the same number' ? saved : typed);
});

test('what somebody has typed as "05" and saved as 5 is no change of a colleague', async () => {
  const [reads, writes] = [server<{ days: string }>(), server<void>()];
  const toForm = ({ days }: { days: string }) => ({ days });
  const now = onScreen(() => useForm(() => reads.ask(), toForm, { days: '' }));
  await reads.calls[0].answer({ days: '0' });
  act(() => now.hook.set({ days: '05' }));
  await act(async () => void now.hook.act('save', () => writes.ask()));
  await reads.calls[1].answer({ days: '0' });
  await writes.calls[0].answer();
  await reads.calls[2].answer({ days: '5' });
  expect(now.hook).toMatchObject({ data: { days: '5' }, showMine: null });
});

test('what has yielded in one row can be put back, though others have yielded or been typed since', () => {
  type Line = { id: string; qty: string };
  type Order = { lines: Line[] };
  const order = (...all: string[]): Order => ({ lines: all.map((qty, i) => ({ id: `${i}`, qty })) });
  const merging = { yields: true, rows: { lines: (line: Line) => line } };
  const { result, rerender } = renderHook(
    ({ source }: { source: Order }) => useFill(source, (there: Order) => there, order(), false, merging),
    { initialProps: { source: order('1', '1', '1') } },
  );
  const type = (id: string, qty: string) =>
    act(() => result.current.set(({ lines }) => ({ lines: lines.map((one) => (one.id === id ? { id, qty } : one)) })));
  const shown = () => result.current.form.lines.map(({ qty }) => qty).join(' ');
  type('0', '5');
  type('1', '6');
  rerender({ source: order('7', '1', '1') });
  expect(shown()).toBe('7 6 1');
  rerender({ source: order('7', '8', '1') });
  type('2', '9');
  expect(shown()).toBe('7 8 9');
  act(() => result.current.showMine?.());
  expect([shown(), result.current.showMine]).toEqual(['5 6 9', null]);
});

test.each([
  ['what a colleague has done there stands', true, ['rice', 'theirs', 'mine']],
  ['what the record only proposes changes nothing', false, ['salt', 'rice', 'mine']],
])('in a list of ids somebody adds and takes out his own: %s', (_, yields, ids) => {
  type Source = { ids: string[] };
  const { result, rerender } = renderHook(
    ({ source }: { source: Source }) => useFill(source, (there: Source) => there, { ids: [] }, false, { yields }),
    { initialProps: { source: { ids: ['salt', 'tea', 'rice'] } } },
  );
  act(() => result.current.set({ ids: ['salt', 'rice', 'mine'] }));
  rerender({ source: { ids: ['tea', 'rice', 'theirs'] } });
  expect(result.current).toMatchObject({ form: { ids }, showMine: null });
});
