import { type Ref, type RefObject, use, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { type GestureResponderEvent, StyleSheet, Text, View } from 'react-native';
import { Drawing, type DrawingHandle } from '@/platform/drawing';
import { type FilePart, writeCache } from '@/platform/files';
import { FieldLabel } from './form';
import { kit } from './styles';
import { Tap } from './tap';
import { colors } from './theme';
import { Sending } from './working';

export type SignatureHandle = {
  clear: () => void;
  isEmpty: () => boolean;
  /** The drawing as a PNG in base64. */
  toBase64: () => Promise<string>;
  /** The same as a file, ready to be sent as part of a form. Until something is drawn or cleared it stays one file. */
  toFile: () => Promise<FilePart>;
};

type Props = { height?: number; onChange?: (isEmpty: boolean) => void; ref?: Ref<SignatureHandle> };

/** Where a person signs with a finger. Its page puts the buttons beside it. */
export function SignaturePad({ height = 220, onChange, ref }: Props) {
  const paper = useRef<DrawingHandle>(null);
  const finished = useRef<string[]>([]);
  const stroke = useRef('');
  const frame = useRef(0);
  const file = useRef<FilePart>(null);
  const [paths, setPaths] = useState<string[]>([]);

  const draw = () => {
    cancelAnimationFrame(frame.current);
    frame.current = 0;
    setPaths(stroke.current ? [...finished.current, stroke.current] : [...finished.current]);
  };
  useEffect(() => () => cancelAnimationFrame(frame.current), []);

  const pointOf = ({ nativeEvent: { locationX, locationY } }: GestureResponderEvent) =>
    `${locationX.toFixed(1)} ${locationY.toFixed(1)}`;
  const start = (e: GestureResponderEvent) => {
    stroke.current = `M${pointOf(e)}l0.1 0`; // a tap leaves a dot
    draw();
    return true; // or Android hands the finger to a page that scrolls
  };
  const move = (e: GestureResponderEvent) => {
    stroke.current = `${stroke.current.replace('l0.1 0', '')}L${pointOf(e)}`;
    frame.current ||= requestAnimationFrame(draw);
  };
  const lift = () => {
    if (!stroke.current) return;
    file.current = null;
    finished.current.push(stroke.current);
    stroke.current = '';
    draw();
    onChange?.(false);
  };

  const toBase64 = async () => {
    if (!paper.current) throw new Error('signature capture unavailable');
    return paper.current.toPng();
  };
  useImperativeHandle(ref, () => ({
    clear: () => {
      file.current = null;
      finished.current = [];
      draw();
      onChange?.(true);
    },
    isEmpty: () => finished.current.length === 0,
    toBase64,
    toFile: async () => {
      if (file.current) return file.current;
      const uri = await writeCache(`signature-${Date.now()}.png`, await toBase64(), 'base64');
      file.current = { uri, name: 'signature.png', type: 'image/png' };
      return file.current;
    },
  }));

  return (
    <View
      style={[s.pad, OWN_TOUCH, { height }]}
      onStartShouldSetResponder={() => true}
      onMoveShouldSetResponder={() => true}
      onResponderTerminationRequest={() => false}
      onResponderGrant={start}
      onResponderMove={move}
      onResponderRelease={lift}
      onResponderTerminate={lift}
    >
      <View style={s.paper}>
        <Drawing ref={paper} paths={paths} color="#111827" width={2.6} />
      </View>
      <View style={s.line} />
    </View>
  );
}

type FieldProps = {
  label: string;
  /** What clears it is called. */
  clear: string;
  height: number;
  pad: RefObject<SignatureHandle | null>;
  onChange: (isEmpty: boolean) => void;
  /** Nothing can be drawn or cleared any more; a form that is sent locks it by itself. */
  locked?: boolean;
};

/** The pad in a form: below its caption, with what clears it. */
export function SignatureField({ label, clear, height, pad, onChange, locked }: FieldProps) {
  const [isEmpty, setEmpty] = useState(true);
  const sending = use(Sending);
  return (
    <>
      <View style={s.head}>
        <FieldLabel required>{label}</FieldLabel>
        <Tap onPress={() => pad.current?.clear()} disabled={isEmpty || locked} style={s.clear}>
          <Text style={kit.link}>{clear}</Text>
        </Tap>
      </View>
      <View pointerEvents={sending || locked ? 'none' : 'auto'}>
        <SignaturePad
          ref={pad}
          height={height}
          onChange={(empty) => {
            setEmpty(empty);
            onChange(empty);
          }}
        />
      </View>
    </>
  );
}

/** A browser takes a stroke for a swipe "back" otherwise. */
const OWN_TOUCH: object = { touchAction: 'none' };

const s = StyleSheet.create({
  head: { flexDirection: 'row', justifyContent: 'space-between', alignItems: 'center' },
  clear: { minHeight: 44, justifyContent: 'center' },
  pad: { overflow: 'hidden', borderWidth: 1, borderColor: colors.border, borderRadius: 14 },
  paper: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  line: {
    position: 'absolute',
    left: 24,
    right: 24,
    bottom: 44,
    height: 1,
    backgroundColor: '#D4D4D8',
    pointerEvents: 'none',
  },
});
