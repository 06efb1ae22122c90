import { type ComponentProps, type ReactNode, use, useCallback, useEffect, useRef, useState } from 'react';
import { type ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { KeyboardScroll } from '@/platform/keyboard';
import { Button } from './button';
import { ErrorLine } from './errorLine';
import type { IconName } from './icon';
import { MineAgain } from './mineAgain';
import { PageScroll } from './pageScroll';
import { PageState } from './pageState';
import { kit } from './styles';
import type { Press } from './tap';
import type { useForm, useRecord } from './useRecord';
import { Blocking, Sending } from './working';

/** A scroll view for screens of their own form: the focused field stays above the keyboard. */
export const KeyboardScrollView = (props: ComponentProps<typeof KeyboardScroll>) => (
  <KeyboardScroll keyboardShouldPersistTaps="handled" showsVerticalScrollIndicator={false} {...props} />
);

type FooterButtonProps = {
  label: string;
  icon?: IconName;
  onPress: Press;
  disabled?: boolean;
  busy?: boolean;
  danger?: boolean;
  /** As of `Button`. */
  leads?: boolean;
  secondaryLabel?: string;
  onSecondary?: Press;
  /** The second button is the one that takes something away. */
  secondaryDanger?: boolean;
};

/** The bar at the bottom of a screen with what it is there for. */
export function FooterButton({
  label,
  icon,
  onPress,
  disabled,
  busy,
  danger,
  leads,
  secondaryLabel = '',
  onSecondary,
  secondaryDanger,
}: FooterButtonProps) {
  const { bottom } = useSafeAreaInsets();
  return (
    <View style={[s.bar, { paddingBottom: Math.max(bottom, 16) }]}>
      {onSecondary && (
        <Button
          label={secondaryLabel}
          onPress={onSecondary}
          disabled={busy}
          look={secondaryDanger ? 'line' : 'soft'}
          tone={secondaryDanger ? 'red' : 'purple'}
          size="l"
          style={s.secondary}
        />
      )}
      <Button
        label={label}
        icon={icon}
        onPress={onPress}
        disabled={disabled}
        leads={leads}
        busy={busy}
        tone={danger ? 'red' : 'purple'}
        size="l"
        style={s.primary}
      />
    </View>
  );
}

/** For `showAt`: a page scrolls no further than it is long. */
export const PAGE_END = 100_000;

type FormScreenProps = {
  children?: ReactNode;
  saveLabel: string;
  onSave: Press;
  /** What `useForm` or `useRecord` gives. Otherwise `saving` and `error` tell of the saving. */
  record?: Pick<ReturnType<typeof useRecord>, 'busy' | 'sending' | 'refusal' | 'missing' | 'error' | 'reload'> &
    Partial<Pick<ReturnType<typeof useForm>, 'showMine'>>;
  saving?: boolean;
  disabled?: boolean;
  /** Only shows the record, to somebody who may not change it: without its buttons, its fields within `Locked`. */
  readOnly?: boolean;
  danger?: boolean;
  error?: string | null;
  /** Scrolls down to there when it appears: something new asks for an entry. */
  showAt?: number | null;
  onDelete?: Press;
  deleteLabel?: string;
  deleteIcon?: IconName;
  /** "purple" for what harms nothing. */
  deleteTone?: 'red' | 'purple';
  secondaryLabel?: string;
  onSecondary?: Press;
  /** Above the button, and in view wherever the page stands. */
  sum?: ReactNode;
};

/** Fields that can't be changed; what leads elsewhere stands outside. */
export function Locked({ on, children }: { on: boolean; children: ReactNode }) {
  const sending = use(Sending);
  return <Sending value={sending || on}>{children}</Sending>;
}

/** The frame of every edit form: empty until its record is there, and locked while it is sent. */
export function FormScreen({
  children,
  saveLabel,
  onSave,
  record,
  disabled,
  readOnly,
  onDelete,
  ...p
}: FormScreenProps) {
  const saving = p.saving ?? (record ? record.busy !== null : false);
  const error = p.error ?? record?.refusal;
  const page = useRef<ScrollView>(null);
  useEffect(() => {
    if (error) page.current?.scrollToEnd(); // it stands at the end of what may be a long form
  }, [error]);
  const { showAt } = p;
  useEffect(() => {
    if (typeof showAt === 'number') page.current?.scrollTo({ y: showAt });
  }, [showAt]);
  const [blocked, setBlocked] = useState(0);
  const block = useCallback(() => {
    setBlocked((n) => n + 1);
    return () => setBlocked((n) => n - 1);
  }, []);
  if (record?.missing) return <PageState error={record.error} onRetry={() => record.reload()} />;
  return (
    <PageScroll
      ref={page}
      foot={
        !readOnly && (
          <>
            {p.sum}
            <FooterButton
              label={saveLabel}
              onPress={() => {
                if (error) page.current?.scrollToEnd(); // the next try may end with the same one
                return onSave();
              }}
              busy={saving}
              disabled={disabled || blocked > 0}
              danger={p.danger}
              secondaryLabel={p.secondaryLabel}
              onSecondary={p.onSecondary}
            />
          </>
        )
      }
    >
      <Blocking value={block}>
        <Sending value={record ? record.sending : saving}>{children}</Sending>
      </Blocking>
      {error ? <ErrorLine text={error} /> : null}
      {!readOnly && <MineAgain record={record} />}
      {onDelete && !readOnly && (
        <Button
          label={p.deleteLabel ?? ''}
          icon={p.deleteIcon ?? 'trash-can-outline'}
          onPress={onDelete}
          look="line"
          tone={p.deleteTone ?? 'red'}
          size="l"
          style={s.delete}
        />
      )}
    </PageScroll>
  );
}

const s = StyleSheet.create({
  bar: { ...kit.foot, flexDirection: 'row', gap: 10 },
  secondary: { flexGrow: 1, flexBasis: 108, paddingHorizontal: 8 }, // a narrow phone has room for its longest word
  primary: { flexGrow: 2, flexBasis: 150 },
  delete: { marginTop: 4 },
});
