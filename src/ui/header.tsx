import { type NativeStackHeaderProps, type NativeStackNavigationOptions, Stack, useRouter } from 'expo-router';
import type { ParseKeys } from 'i18next';
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { FitText } from './fitText';
import { Icon, type IconName } from './icon';
import { forgetTap, type Press, Tap } from './tap';
import { colors, fonts } from './theme';
import { useGoBack } from './useGoBack';
import { staysOnBack } from './useStay';

const SIDE = 16;
const GAP = 12;
const TITLE = 18;
const SMALLEST = 0.85; // of the title's size, before it takes a second line
const NARROW = 360;

/** Where the title stands: in the middle of the screen, moved and narrowed only as far as its neighbours ask for. */
export function placeTitle(window: number, back: number, end: number, natural: number) {
  const from = SIDE + back + GAP;
  const reserve = end > 0 ? end + GAP : 0;
  const width = Math.min(natural, Math.max(0, window - from - SIDE - reserve));
  const left = Math.max(from, Math.min((window - width) / 2, window - SIDE - reserve - width));
  return { left, width };
}

const isReadable = (title: string | undefined): title is string => !!title && !/^[a-z0-9_[\]/()-]+$/.test(title);

const text = (...titles: unknown[]) => titles.find((title) => typeof title === 'string') as string;

/** A screen with nothing below it isn't asked by the router. */
function useBackPress(route: string) {
  const router = useRouter();
  const goBack = useGoBack();
  return () => {
    forgetTap(); // who taps three times wants to go back three screens
    if (router.canGoBack() || !staysOnBack(route)) goBack();
  };
}

function ManageHeader({ options, route, navigation, back }: NativeStackHeaderProps) {
  const { t } = useTranslation();
  const insets = useSafeAreaInsets();
  const window = useWindowDimensions().width;
  const goBack = useBackPress(route.key);
  const [pill, setPill] = useState({ label: '', width: 0 });
  const [endWidth, setEndWidth] = useState(0);
  const [natural, setNatural] = useState({ title: '', width: 0 });
  const [crowded, setCrowded] = useState({ title: '', steps: 0 }); // how much the way back has given up for a title

  const title = text(options.headerTitle, options.title, route.name);
  const first = !back || navigation.getState().routes[0].key === route.key;
  const accent = !options.headerBackTitle && first;
  const before = options.headerBackTitle || (!first && isReadable(back.title) ? back.title : t('mobile.common.back'));
  const steps = crowded.title === title ? crowded.steps : 0;
  const label = [before, t('mobile.common.back'), ''][steps];
  const ink = accent ? colors.primary : colors.text;
  const leadsBack = options.headerBackVisible !== false;
  const place = placeTitle(window, leadsBack ? pill.width : 0, endWidth, natural.width);
  const scale = natural.width > 0 ? place.width / natural.width : 1;
  const isMeasured = natural.title === title && pill.label === label && pill.width > 0;
  if (isMeasured && scale < SMALLEST && steps < 2) setCrowded({ title, steps: steps + 1 });

  return (
    <View style={[s.bar, { paddingTop: insets.top + 4 }]}>
      <View style={s.row}>
        {leadsBack ? (
          <Tap
            onPress={goBack}
            name={label ? undefined : t('mobile.common.back')}
            style={[s.back, !label && s.backBare]}
            onLayout={(e) => setPill({ label, width: e.nativeEvent.layout.width })}
          >
            <Icon name="chevron-left" size={accent ? 24 : 28} color={ink} />
            {label !== '' && (
              <Text style={[s.backLabel, accent && fonts.bodyBold, { color: ink }]} numberOfLines={1}>
                {label}
              </Text>
            )}
          </Tap>
        ) : (
          <View />
        )}
        <View onLayout={(e) => setEndWidth(e.nativeEvent.layout.width)}>
          {options.headerRight?.({ tintColor: colors.text, canGoBack: !!back })}
        </View>
      </View>
      <Text
        style={[s.title, s.measure]}
        numberOfLines={1}
        aria-hidden
        onLayout={(e) => setNatural({ title, width: Math.ceil(e.nativeEvent.layout.width) + 1 })}
      >
        {title}
      </Text>
      <View style={[s.middleLine, place]}>
        <Text
          style={[s.title, scale < SMALLEST ? s.twoLines : { fontSize: TITLE * scale }]}
          numberOfLines={scale < SMALLEST ? 2 : 1}
          accessibilityRole="header"
        >
          {title}
        </Text>
      </View>
    </View>
  );
}

/** The stacks of the office and of the managers. */
export const manageStackOptions: NativeStackNavigationOptions = {
  header: (props) => <ManageHeader {...props} />,
  contentStyle: { backgroundColor: colors.bg },
};

/** Such a stack, by what each screen is called; the others name themselves by what they show. */
export function ManageStack({ titles }: { titles: Partial<Record<string, ParseKeys>> }) {
  const { t } = useTranslation();
  const titleOf = (title: ParseKeys | undefined) => (title ? t(title) : '');
  return <Stack screenOptions={({ route: { name } }) => ({ ...manageStackOptions, title: titleOf(titles[name]) })} />;
}

export function HeaderActions({ children }: { children: ReactNode }) {
  return <View style={s.actions}>{children}</View>;
}

type ActionProps = { icon: IconName; label: string; onPress: Press };

export function HeaderPill({ icon, label, onPress }: ActionProps) {
  const isNarrow = useWindowDimensions().width < NARROW; // the title needs the room
  return (
    <Tap onPress={onPress} name={label} style={[s.pill, isNarrow && s.pillShort]}>
      <Icon name={icon} size={24} color={colors.primary} />
      {!isNarrow && <Text style={s.pillLabel}>{label}</Text>}
    </Tap>
  );
}

export function HeaderSquare({
  icon,
  label,
  onPress,
  dot,
  disabled,
}: ActionProps & { dot?: boolean; disabled?: boolean }) {
  return (
    <Tap onPress={onPress} name={label} disabled={disabled} style={[s.square, disabled && s.off]}>
      <Icon name={icon} size={22} color={colors.primary} />
      <FitText style={s.squareLabel}>{label}</FitText>
      {dot && <View style={s.dot} />}
    </Tap>
  );
}

function BackButton({ route }: { route: string }) {
  return (
    <Tap onPress={useBackPress(route)} name="Back">
      <Icon name="chevron-left" size={30} color={colors.text} />
    </Tap>
  );
}

function MoreButton() {
  const router = useRouter();
  return (
    <Tap onPress={() => router.navigate('/account')} name="More">
      <Icon name="dots-horizontal" size={26} color={colors.text} />
    </Tap>
  );
}

function AppStackHeader({ options, route, back }: NativeStackHeaderProps) {
  const insets = useSafeAreaInsets();
  const title = text(options.title, route.name);
  const { headerTitle, headerRight } = options;
  return (
    <View style={[s.bar, s.appBar, { paddingTop: insets.top + 4 }]}>
      <View style={s.slot}>
        <BackButton route={route.key} />
      </View>
      <View style={s.middle}>
        {typeof headerTitle === 'function' ? (
          headerTitle({ children: title, tintColor: colors.text })
        ) : (
          <Text style={s.appTitle} numberOfLines={2} accessibilityRole="header">
            {headerTitle ?? title}
          </Text>
        )}
      </View>
      <View style={[s.slot, s.end]}>
        {headerRight ? headerRight({ tintColor: colors.text, canGoBack: !!back }) : <MoreButton />}
      </View>
    </View>
  );
}

/** The stacks of the till, of the field agents and of the couriers. */
export const stackScreenOptions: NativeStackNavigationOptions = {
  header: (props) => <AppStackHeader {...props} />,
  contentStyle: { backgroundColor: colors.bg },
};

const shadow = { boxShadow: '0px 3px 10px rgba(30, 22, 80, 0.08)' };

const s = StyleSheet.create({
  bar: { paddingBottom: 8, backgroundColor: colors.bg },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    minHeight: 46,
    paddingHorizontal: SIDE,
  },
  back: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 40,
    paddingLeft: 6,
    paddingRight: 14,
    backgroundColor: colors.surface,
    borderRadius: 20,
    ...shadow,
  },
  backBare: { width: 40, paddingLeft: 0, paddingRight: 2, justifyContent: 'center' },
  backLabel: { ...fonts.body, maxWidth: 150, fontSize: 17 },
  middleLine: { position: 'absolute', bottom: 8, height: 46, justifyContent: 'center', pointerEvents: 'none' },
  title: { ...fonts.bodyBold, fontSize: TITLE, color: colors.text },
  twoLines: { fontSize: TITLE * SMALLEST, lineHeight: 19, textAlign: 'center' },
  measure: { position: 'absolute', left: 0, opacity: 0, pointerEvents: 'none' },
  actions: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    minHeight: 40,
    paddingLeft: 12,
    paddingRight: 16,
    backgroundColor: colors.headerPill,
    borderRadius: 20,
  },
  pillShort: { paddingRight: 12 },
  pillLabel: { ...fonts.bodyBold, fontSize: 17, color: colors.primary },
  square: {
    minWidth: 42,
    maxWidth: 60,
    height: 44,
    paddingHorizontal: 3,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.surface,
    borderRadius: 12,
    ...shadow,
  },
  off: { opacity: 0.45 },
  squareLabel: { ...fonts.bodyMedium, fontSize: 10, color: colors.primary },
  dot: {
    position: 'absolute',
    top: 5,
    right: 6,
    width: 8,
    height: 8,
    borderRadius: 4,
    backgroundColor: colors.danger,
  },
  appBar: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 8 },
  slot: { minWidth: 56 },
  end: { alignItems: 'flex-end', paddingRight: 4 },
  middle: { flex: 1, alignItems: 'center' },
  appTitle: { ...fonts.bodyBold, fontSize: 17, lineHeight: 21, textAlign: 'center', color: colors.text },
});
