import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { shareDownload } from '@/core/files';
import { Button } from './button';
import { ask } from './dialog';
import { ErrorLine } from './errorLine';
import { Icon, type IconName } from './icon';
import { Panel } from './panel';
import { Square } from './square';
import { kit } from './styles';
import { Tap } from './tap';
import { colors } from './theme';
import { useAction } from './useAction';
import { useRecord } from './useRecord';

export type Attachment = { id: string; filename: string; mime_type?: string | null };

type Props<F extends Attachment, P> = {
  files: readonly F[];
  texts: { title: string; none: string; add: string; remove: string; removeTitle: string; notOpened: string };
  icon?: IconName;
  /** The line below a file's name. */
  subOf: (file: F) => string;
  /** Where the server keeps a file, and the name that its copy gets on the phone. */
  pathOf: (file: F) => string;
  nameOf: (file: F) => string;
  /** Of the button that adds one. */
  addIcon?: IconName;
  /** What is asked about a new one, above that button. */
  asks?: ReactNode;
  /** A new picture; null when the user has thought better of it. */
  choose: () => Promise<P | null>;
  /** Another place that pictures come from, with a button of its own. */
  also?: { icon: IconName; label: string; choose: () => Promise<P | null> };
  /** Both also bring the new list; without them nothing can be added or removed. */
  onAdd?: (photo: P) => Promise<unknown>;
  onRemove?: (file: F) => Promise<unknown>;
  errorText: (e: unknown, action: string) => string;
};

/** The files of a document: to open, and while the document allows it to remove, and to add to from the camera. */
export function Attachments<F extends Attachment, P>({ files, texts, icon = 'paperclip', ...p }: Props<F, P>) {
  const { onAdd, onRemove, also } = p;
  const opening = useAction(() => texts.notOpened);
  const { busy, refusal, act } = useRecord(null, { errorText: (e, name = 'add') => p.errorText(e, name) });
  const change = (name: string, work: () => Promise<unknown>) => {
    opening.setError(null);
    return act(name, work);
  };
  const add = async (send: NonNullable<typeof onAdd>, choose: typeof p.choose, name = 'add') => {
    const photo = await choose();
    if (photo) await change(name, () => send(photo));
  };
  const remove = async (file: F, send: NonNullable<typeof onRemove>) => {
    const { removeTitle: title, remove: yes } = texts;
    if (await ask({ title, message: file.filename, yes, danger: true })) await change('delete', () => send(file));
  };
  return (
    <Panel title={texts.title}>
      {files.length === 0 && <Text style={kit.muted}>{texts.none}</Text>}
      {files.map((file, i) => (
        <View key={file.id} style={[kit.row, s.row, i > 0 && kit.divided]}>
          <Tap
            disabled={opening.busy !== null}
            onPress={() =>
              opening.run('open', () => shareDownload(p.pathOf(file), p.nameOf(file), file.mime_type || null))
            }
            style={[kit.row, s.file]}
          >
            <Icon name={icon} size={22} color={colors.textMuted} />
            <View style={kit.fill}>
              <Text style={kit.title} numberOfLines={1} ellipsizeMode="middle">
                {file.filename}
              </Text>
              <Text style={kit.muted}>{p.subOf(file)}</Text>
            </View>
            <Icon name="share-variant-outline" size={20} color={colors.primary} />
          </Tap>
          {onRemove && (
            <Square
              icon="trash-can-outline"
              name={`${texts.remove}: ${file.filename}`}
              color={colors.danger}
              onPress={() => remove(file, onRemove)}
            />
          )}
        </View>
      ))}
      {(opening.error ?? refusal) && <ErrorLine text={opening.error ?? refusal ?? ''} />}
      {onAdd && p.asks}
      {onAdd && (
        <Button
          look="soft"
          icon={p.addIcon ?? 'camera-outline'}
          label={texts.add}
          busy={busy === 'add'}
          onPress={() => add(onAdd, p.choose)}
        />
      )}
      {onAdd && also && (
        <Button
          look="soft"
          icon={also.icon}
          label={also.label}
          busy={busy === 'also'}
          onPress={() => add(onAdd, also.choose, 'also')}
        />
      )}
    </Panel>
  );
}

const s = StyleSheet.create({
  row: { paddingVertical: 4 },
  file: { flex: 1, minHeight: 48 },
});
