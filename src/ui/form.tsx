import { Children, createContext, type ReactNode, type Ref, use, useRef } from 'react';
import { StyleSheet, Switch, Text, TextInput, type TextInputProps, View } from 'react-native';
import { focusInPlace } from '@/platform/keyboard';
import { ChipSet } from './chipSet';
import { ErrorLine } from './errorLine';
import { Icon, type IconName } from './icon';
import { isBarcode } from './numbers';
import { isUsual, isWhole, useStrayCodes, useTextInput } from './strayCodes';
import { forgetTap, Tap } from './tap';
import { colors, fonts, TINT } from './theme';
import { Sending } from './working';

type FormSectionProps = { icon?: IconName; title?: string; subtitle?: string; children?: ReactNode };

export function FormSection({ icon, title, subtitle, children }: FormSectionProps) {
  return (
    <View style={s.section}>
      {title && (
        <View style={s.head}>
          {icon && (
            <View style={s.disc}>
              <Icon name={icon} size={22} color={colors.primary} />
            </View>
          )}
          <View style={s.fill}>
            <Text style={s.title} accessibilityRole="header">
              {title}
            </Text>
            {!!subtitle && <Text style={s.subtitle}>{subtitle}</Text>}
          </View>
        </View>
      )}
      {children}
    </View>
  );
}

export function FieldLabel({ children, required }: { children: string; required?: boolean }) {
  return (
    <Text style={s.label}>
      {children}
      {required && <Text style={s.mark}> *</Text>}
    </Text>
  );
}

export type FieldProps = TextInputProps & {
  label?: string;
  required?: boolean;
  helper?: string;
  /** What is wrong with the text; the input is then outlined in red. Fields side by side show the outline only. */
  fault?: string | null;
  ref?: Ref<TextInput>;
};

/** For codes that nobody's password manager may know or fill in. */
export const noAutofill = { autoComplete: 'off', importantForAutofill: 'no', textContentType: 'none' } as const;

/** Whether a field has neighbours: a text under one of them would push it out of their line. */
const Beside = createContext(false);

/**
 * A text input with its caption; every setting of a text input reaches it. One that codes are scanned into says
 * `selectTextOnFocus`: the next code then takes the place of the last one. From any other they go to where the screen takes them.
 */
export function Field({ label, required, helper, fault, style, ...input }: FieldProps) {
  const beside = use(Beside);
  const editable = !use(Sending) && input.editable !== false;
  const typing = useTextInput(input);
  const isText = !input.keyboardType && !input.selectTextOnFocus && !input.secureTextEntry;
  return (
    <View style={s.field}>
      {label && <FieldLabel required={required}>{label}</FieldLabel>}
      <TextInput
        accessibilityLabel={label}
        accessibilityHint={fault ?? undefined}
        placeholderTextColor={colors.textMuted}
        {...input}
        {...(isText && typing)}
        editable={editable}
        style={[s.input, input.multiline && s.tall, !editable && s.locked, style, fault != null && s.wrong]}
      />
      {!!fault && !beside && <ErrorLine text={fault} />}
      {!!helper && <Text style={s.helper}>{helper}</Text>}
    </View>
  );
}

/** Fields side by side, equally wide. */
export const Across = ({ children }: { children: ReactNode }) => (
  <Beside value={true}>
    <View style={s.across}>
      {Children.map(children, (field) => (
        <View style={s.fill}>{field}</View>
      ))}
    </View>
  </Beside>
);

type SearchBoxProps = TextInputProps & {
  inset?: boolean;
  /** The name of a button that empties the box. */
  clear?: string;
  ref?: Ref<TextInput>;
};

export function SearchBox({ inset, clear, style, ...input }: SearchBoxProps) {
  const box = (
    <View style={[s.search, inset ? s.well : s.searchCard]}>
      <Icon name="magnify" size={22} color={colors.textMuted} />
      <TextInput
        accessibilityLabel={input.placeholder}
        placeholderTextColor={colors.textMuted}
        autoCapitalize="none"
        autoCorrect={false}
        returnKeyType="search"
        selectTextOnFocus={isBarcode(input.value ?? '')} // a scanner's next code takes its place
        {...input}
        onChangeText={(text) => {
          forgetTap();
          input.onChangeText?.(text);
        }}
        style={[s.query, style]}
      />
      {clear && !!input.value && (
        <Tap name={clear} onPress={() => input.onChangeText?.('')}>
          <Icon name="close" size={22} color={colors.textMuted} />
        </Tap>
      )}
    </View>
  );
  return inset ? <View style={s.frame}>{box}</View> : box;
}

type GoodsSearchBoxProps = Omit<SearchBoxProps, 'ref' | 'onSubmitEditing'> & {
  /** Takes a code once its line has ended, and whether a scanner has typed it. */
  onCode?: (code: string, isScanned: boolean) => void;
};

/** Where scanners type, too: after a code the box waits for the next one, which takes its place. */
export function GoodsSearchBox({ onCode, ...props }: GoodsSearchBoxProps) {
  const input = useRef<TextInput>(null);
  const take = (code: string, isScanned = true) => {
    setTimeout(() => focusInPlace(input.current), 50); // the line end lets go of it
    if (onCode) onCode(code, isScanned);
    else props.onChangeText?.(code);
  };
  useStrayCodes(props.editable !== false, take);
  const typing = useTextInput(
    {
      ...props, // a code that is scanned behind a typed name is looked for alone
      onSubmitEditing: ({ nativeEvent }) => {
        const code = ((nativeEvent.text || props.value) ?? '').trim();
        const isCode = onCode ? isUsual(code) && isWhole(code) : isBarcode(code);
        if (isCode) take(code, false); // a part of one, typed by hand, is looked for
      },
    },
    true,
  );
  return <SearchBox {...props} {...typing} ref={input} />;
}

type ChoiceChipsProps<T extends string | number> = {
  label?: string;
  required?: boolean;
  options: readonly T[];
  selected: T | null | undefined;
  onSelect: (value: T) => void;
  labelOf?: (value: T) => string;
  disabled?: boolean;
};

/** One of a few choices, below their caption. */
export function ChoiceChips<T extends string | number>({
  label,
  required,
  selected,
  onSelect,
  ...chips
}: ChoiceChipsProps<T>) {
  const set = <ChipSet {...chips} value={selected ?? undefined} onChange={onSelect} />;
  if (!label) return set;
  return (
    <View style={s.field}>
      <FieldLabel required={required}>{label}</FieldLabel>
      {set}
    </View>
  );
}

const THUMB = { thumbColor: colors.surface, activeThumbColor: colors.surface }; // the second is the browser's

type ToggleProps = { title: string; value: boolean; onChange: (value: boolean) => void; disabled?: boolean };

/** The switch alone; the title is for a screen reader. */
export function Toggle({ title, onChange, disabled, ...input }: ToggleProps) {
  const off = use(Sending) || disabled;
  return (
    <Switch
      accessibilityLabel={title}
      onValueChange={onChange}
      trackColor={{ true: colors.primary, false: colors.border }}
      disabled={off}
      {...input}
      {...THUMB}
    />
  );
}

export function ToggleRow({ subtitle, ...toggle }: ToggleProps & { subtitle?: string }) {
  return (
    <View style={s.toggle}>
      <View style={s.fill}>
        <Text style={s.toggleTitle}>{toggle.title}</Text>
        {!!subtitle && <Text style={s.subtitle}>{subtitle}</Text>}
      </View>
      <Toggle {...toggle} />
    </View>
  );
}

const s = StyleSheet.create({
  fill: { flex: 1 },
  section: {
    gap: 12,
    padding: 14,
    backgroundColor: colors.surface,
    borderWidth: 1,
    borderColor: colors.border,
    borderRadius: 18,
  },
  head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  disc: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 20,
    backgroundColor: TINT.purple.bg,
  },
  title: { ...fonts.bodyBold, fontSize: 16.5, color: colors.text },
  subtitle: { ...fonts.body, fontSize: 14, color: colors.textMuted },
  field: { gap: 6 },
  label: { ...fonts.bodyMedium, fontSize: 14.5, color: colors.caption },
  mark: { color: colors.danger },
  input: {
    ...fonts.body,
    minHeight: 44,
    paddingHorizontal: 12,
    paddingVertical: 8,
    fontSize: 16,
    color: colors.text,
    backgroundColor: colors.surface,
    borderWidth: 1,
    borderColor: colors.inputBorder,
    borderRadius: 10,
    outlineColor: colors.primary,
  },
  tall: { minHeight: 84, textAlignVertical: 'top' },
  locked: { backgroundColor: colors.bg },
  wrong: { borderColor: colors.danger },
  helper: { ...fonts.body, fontSize: 13, color: colors.textMuted },
  across: { flexDirection: 'row', alignItems: 'flex-end', gap: 10 },
  search: { flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: 40, paddingHorizontal: 12 },
  searchCard: { backgroundColor: colors.surface, borderWidth: 1, borderColor: colors.border, borderRadius: 14 },
  frame: { padding: 4, backgroundColor: colors.surface, borderWidth: 1, borderColor: colors.border, borderRadius: 16 },
  well: { backgroundColor: colors.well, borderRadius: 12 },
  query: {
    ...fonts.body,
    flex: 1,
    minWidth: 0, // a browser's own is wider than a narrow box
    minHeight: 40,
    paddingVertical: 0,
    fontSize: 16,
    color: colors.text,
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  toggle: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 44 },
  toggleTitle: { ...fonts.displayMedium, fontSize: 16.5, color: colors.text },
});
