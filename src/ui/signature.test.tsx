import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { createRef } from 'react';
import { type SignatureHandle, SignaturePad } from './signature';

const at = (locationX: number, locationY: number) => ({ nativeEvent: { locationX, locationY } });

test('keeps every point, also of a touch that the system takes away', async () => {
  const pad = createRef<SignatureHandle>();
  const changed = jest.fn();
  render(<SignaturePad ref={pad} onChange={changed} />);
  const paper = screen.root;
  const drawn = async () => Buffer.from((await pad.current?.toBase64()) ?? '', 'base64').toString();

  fireEvent(paper, 'responderGrant', at(5, 6));
  expect(pad.current?.isEmpty()).toBe(true);
  fireEvent(paper, 'responderRelease', at(5, 6));
  fireEvent(paper, 'responderGrant', at(1, 2));
  fireEvent(paper, 'responderMove', at(3, 4.25));
  fireEvent(paper, 'responderMove', at(5, 6));
  fireEvent(paper, 'responderTerminate', at(5, 6));
  expect(await drawn()).toBe('M5.0 6.0l0.1 0\nM1.0 2.0L3.0 4.3L5.0 6.0');

  const file = await pad.current?.toFile();
  expect(file).toMatchObject({ name: 'signature.png', type: 'image/png' });
  expect(await pad.current?.toFile()).toBe(file); // sent again it is the same one
  fireEvent(paper, 'responderGrant', at(7, 7));
  fireEvent(paper, 'responderRelease', at(7, 7));
  expect(await pad.current?.toFile()).not.toBe(file);

  act(() => pad.current?.clear());
  expect(pad.current?.isEmpty()).toBe(true);
  expect(changed.mock.calls).toEqual([[false], [false], [false], [true]]);
});
