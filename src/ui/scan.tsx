import { useIsFocused } from 'expo-router';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, StyleSheet, Text, TextInput, View } from 'react-native';
import { BarcodeCamera, useCameraPermission } from '@/platform/barcodeCamera';
import { beep, tap } from '@/platform/feedback';
import { focusInPlace, focusIsTaken } from '@/platform/keyboard';
import { openSettings } from '@/platform/links';
import { Button } from './button';
import { ChipSet } from './chipSet';
import { FieldLabel } from './form';
import { Icon } from './icon';
import { holdScanFocus } from './scanFocus';
import { useStrayCodes } from './strayCodes';
import { kit } from './styles';
import { type Press, Tap } from './tap';
import { colors, fonts } from './theme';

type OnScan = (code: string) => void;

/** Tells the hand and the ear that a code has been read. */
export function scanFeedback() {
  beep();
  tap();
}

/** The last code that any camera reported. While it stays in the picture it is not reported again. */
const seen = { code: '', at: 0 };
const OUT_OF_SIGHT = 1500;

/** True when a camera's sighting is a new code. */
function isNew(code: string): boolean {
  const now = Date.now();
  const same = code === seen.code && Math.abs(now - seen.at) < OUT_OF_SIGHT; // the clock may be set back
  seen.code = code;
  seen.at = now;
  return !same;
}

type CameraScannerProps = {
  onScan: OnScan;
  active?: boolean;
  label?: string;
  /** Draws the screen's own request for the camera; it is given what asks for it. */
  renderPermission?: (request: () => void) => ReactNode;
};

export function CameraScanner({ onScan, active = true, label, renderPermission }: CameraScannerProps) {
  const { t } = useTranslation();
  const { state, canAsk, ask } = useCameraPermission();
  const request = () => (canAsk ? ask() : openSettings());
  useEffect(() => {
    if (active) return;
    return () => {
      seen.at = Date.now(); // a code that is still there when the camera goes on is no new one
    };
  }, [active]);
  if (state === 'unknown') {
    return (
      <View style={[s.view, s.waiting]}>
        <ActivityIndicator color={colors.primary} />
      </View>
    );
  }
  if (state === 'denied') return renderPermission?.(request) ?? <AskForCamera ask={request} />;
  return (
    <View style={s.column}>
      {label && <FieldLabel>{label}</FieldLabel>}
      <View style={s.view}>
        <BarcodeCamera
          active={active}
          style={kit.fill}
          onCode={(text) => {
            const code = text.trim();
            if (active && code && isNew(code)) onScan(code);
          }}
        />
        <View style={s.overlay}>
          <View style={s.reticle} />
        </View>
      </View>
      <Text style={s.hint}>{t('mobile.scan.point_hint')}</Text>
    </View>
  );
}

function AskForCamera({ ask }: { ask: Press }) {
  const { t } = useTranslation();
  return (
    <View style={s.ask}>
      <View style={s.corners}>
        <View style={[s.corner, s.topLeft]} />
        <View style={[s.corner, s.topRight]} />
        <View style={[s.corner, s.bottomLeft]} />
        <View style={[s.corner, s.bottomRight]} />
        <Icon name="camera-outline" size={40} color={colors.primary} />
      </View>
      <Text style={s.askText}>{t('mobile.scan.permission_text')}</Text>
      <Button label={t('mobile.scan.grant_access')} onPress={ask} style={s.wide} />
      <Tap onPress={openSettings}>
        <Text style={kit.link}>{t('mobile.scan.open_settings')}</Text>
      </Tap>
      <View style={s.privacy}>
        <Icon name="lock-outline" size={16} color={colors.textMuted} />
        <Text style={[kit.muted, s.shrink]}>{t('mobile.scan.privacy_note')}</Text>
      </View>
    </View>
  );
}

type ScanInputProps = {
  onScan: OnScan;
  paused?: boolean;
  label?: string;
  placeholder?: string;
  /** Only a scanner types here: the phone's keyboard stays away. */
  noKeyboard?: boolean;
  /**
   * Takes what is scanned while no field has the cursor. It stands beside what scrolls: a page moves to the field that gets
   * the focus.
   */
  unseen?: boolean;
};

const ONE_SCAN = 120; // a scanner's line end and the keyboard's done action, one after the other
const NEXT_KEY = 100; // a scanner types faster

/** What has been typed of a code that has not ended yet. */
let begun = '';

/** Waits for the end of a code that a scanner is just typing: a question that opens meanwhile would cut it in two. */
export async function codeEnd() {
  for (let last = ''; begun && begun !== last; ) {
    last = begun;
    await new Promise((resolve) => setTimeout(resolve, NEXT_KEY));
  }
}

/** Takes codes from a scanner that types like a keyboard; so it keeps the focus. */
export function ScanInput({ onScan, paused = false, label, placeholder, noKeyboard, unseen }: ScanInputProps) {
  const { t } = useTranslation();
  const input = useRef<TextInput>(null);
  const last = useRef({ code: '', at: 0 });
  const [text, setText] = useState('');
  const off = useRef(paused);
  useEffect(() => {
    off.current = paused;
    if (paused) return;
    const focus = () => focusInPlace(input.current); // not a jump away from what was just pressed
    const release = holdScanFocus({ focus });
    // Beside a search, which opens with the keyboard, an unseen one comes second.
    const timer = unseen ? setTimeout(() => focusIsTaken() || focus(), 100) : setTimeout(focus, 50);
    return () => {
      release();
      clearTimeout(timer);
    };
  }, [paused, unseen]);

  const type = (typed: string) => {
    begun = typed;
    setText(typed);
  };
  const finish = (typed: string) => {
    type('');
    requestAnimationFrame(() => {
      if (!off.current) focusInPlace(input.current); // the code may have opened a question
    });
    const code = typed.replace(/[\r\n\t]/g, '').trim();
    const at = Date.now();
    if (!code || (code === last.current.code && Math.abs(at - last.current.at) < ONE_SCAN)) return;
    last.current = { code, at };
    onScan(code);
  };
  useStrayCodes(!paused, finish);
  return (
    <View style={unseen ? s.unseen : s.column}>
      {label && <FieldLabel>{label}</FieldLabel>}
      <TextInput
        ref={input}
        value={text}
        onChangeText={(typed) => (/[\r\n]/.test(typed) ? finish(typed) : type(typed))}
        onSubmitEditing={({ nativeEvent }) => finish(nativeEvent.text || text)}
        submitBehavior="submit"
        blurOnSubmit={false} // the same for a browser
        returnKeyType="done"
        autoCapitalize="none"
        autoCorrect={false}
        autoComplete="off"
        editable={!paused}
        autoFocus={noKeyboard}
        inputMode={noKeyboard || unseen ? 'none' : undefined}
        accessibilityLabel={label}
        placeholder={placeholder ?? t('mobile.ui.scan_placeholder')}
        placeholderTextColor={colors.textMuted}
        style={[s.input, text !== '' && fonts.mono, paused && s.off]}
      />
    </View>
  );
}

const MODES = ['scanner', 'camera'] as const;
type Mode = (typeof MODES)[number];

type ScanFieldProps = Pick<ScanInputProps, 'onScan' | 'paused' | 'label' | 'unseen'> & {
  defaultMode?: Mode;
  hideToggle?: boolean;
  /** The camera stays open after each code. */
  continuous?: boolean;
};

/** Reads codes with a scanner or with the camera, as the user likes. */
export function ScanField({
  onScan,
  label,
  defaultMode = 'scanner',
  hideToggle,
  continuous,
  unseen,
  ...p
}: ScanFieldProps) {
  const { t } = useTranslation();
  const [mode, setMode] = useState(defaultMode);
  const [open, setOpen] = useState(false);
  const paused = !useIsFocused() || !!p.paused;
  const scan = (code: string) => {
    scanFeedback();
    if (!continuous) setOpen(false);
    onScan(code);
  };
  if (unseen) return <ScanInput unseen onScan={scan} paused={paused} />;
  return (
    <View style={s.column}>
      {!hideToggle && (
        <ChipSet
          options={MODES}
          value={mode}
          onChange={(chosen) => {
            setMode(chosen);
            setOpen(false);
          }}
          labelOf={(m) => t(`mobile.scan.mode_${m}`)}
          iconOf={(m) => (m === 'scanner' ? 'barcode-scan' : 'camera-outline')}
          look="segment"
          tabs
        />
      )}
      {mode === 'scanner' ? (
        <ScanInput onScan={scan} paused={paused} label={label} />
      ) : continuous || open ? (
        <>
          <CameraScanner onScan={scan} active={!paused} label={label} />
          {!continuous && (
            <Tap onPress={() => setOpen(false)} style={s.close}>
              <Text style={kit.link}>{t('mobile.scan.close_camera')}</Text>
            </Tap>
          )}
        </>
      ) : (
        <Tap onPress={() => setOpen(true)} disabled={paused} style={[s.scan, paused && s.off]}>
          <Icon name="barcode-scan" size={30} color={colors.primary} />
          <Text style={kit.link}>{t('mobile.scan.scan_button')}</Text>
        </Tap>
      )}
    </View>
  );
}

const s = StyleSheet.create({
  column: { gap: 8 },
  unseen: { position: 'absolute', width: 1, height: 1, overflow: 'hidden', opacity: 0, pointerEvents: 'none' },
  shrink: { flexShrink: 1 },
  wide: { alignSelf: 'stretch' },
  off: { opacity: 0.5 },
  view: { height: 240, overflow: 'hidden', borderRadius: 16, backgroundColor: '#000000' },
  waiting: { alignItems: 'center', justifyContent: 'center', backgroundColor: colors.well },
  overlay: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center', pointerEvents: 'none' },
  reticle: { width: '70%', height: 90, borderWidth: 2, borderColor: '#FFFFFF', borderRadius: 12 },
  hint: { ...kit.muted, textAlign: 'center' },
  ask: { alignItems: 'center', gap: 14, padding: 20, backgroundColor: colors.surface, borderRadius: 16 },
  askText: { ...kit.text, textAlign: 'center' },
  corners: { width: 92, height: 92, alignItems: 'center', justifyContent: 'center' },
  corner: { position: 'absolute', width: 22, height: 22, borderColor: colors.primary },
  topLeft: { top: 0, left: 0, borderTopWidth: 3, borderLeftWidth: 3, borderTopLeftRadius: 8 },
  topRight: { top: 0, right: 0, borderTopWidth: 3, borderRightWidth: 3, borderTopRightRadius: 8 },
  bottomLeft: { bottom: 0, left: 0, borderBottomWidth: 3, borderLeftWidth: 3, borderBottomLeftRadius: 8 },
  bottomRight: { bottom: 0, right: 0, borderBottomWidth: 3, borderRightWidth: 3, borderBottomRightRadius: 8 },
  privacy: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  input: {
    ...fonts.body,
    minHeight: 56,
    paddingHorizontal: 14,
    fontSize: 17,
    color: colors.text,
    backgroundColor: colors.surface,
    borderWidth: 1,
    borderColor: colors.inputBorder,
    borderRadius: 12,
    outlineColor: colors.primary,
  },
  scan: {
    minHeight: 96,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: colors.primary,
    borderRadius: 16,
  },
  close: { alignSelf: 'center', paddingVertical: 6 },
});
