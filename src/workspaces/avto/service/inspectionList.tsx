import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { type HeldFile, holdFile } from '@/core/heldFiles';
import { takePhoto, useRecoveredPhoto } from '@/core/photo';
import { useSyncStore } from '@/core/syncStore';
import { tell } from '@/ui/dialog';
import { Field } from '@/ui/form';
import { HeldFiles } from '@/ui/heldFiles';
import { AuthImage } from '@/ui/serverFiles';
import { Square } from '@/ui/square';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts, TINT } from '@/ui/theme';
import { avtoErr } from '../errors';
import { afterQueue, asSet, type SetHere, withSet } from '../inspection';
import { saveInspection, unsentInspection } from '../mechanicActions';
import { INSPECTION_TONE } from '../serviceKit';
import { type AvtoInspectionItem, type InspectionChange, orderFilePath } from '../serviceOrders';
import { inspectionTag, sendOrderPhoto } from './waitingPhotos';

const FINDINGS = ['green', 'yellow', 'red'] as const;

type Props = {
  order: { id: string; wo_no: string; inspection: AvtoInspectionItem[] };
  /** The address of the screen, for a photo whose capture outlives the app. */
  route: string;
  editable: boolean;
  /** Reads the order again, once a photo has arrived. */
  reload: () => unknown;
};

/** What is set here shows at once, until a record comes that knows it. */
function useInspection({ id, wo_no, inspection }: Props['order']) {
  const [set, setSet] = useState<readonly SetHere[]>([]);
  useEffect(() => {
    const look = () =>
      unsentInspection(id).then(
        (unsent) => setSet((all) => afterQueue(all, unsent, Date.now())),
        () => {},
      );
    look();
    return useSyncStore.subscribe(look);
  }, [id]);
  const change = async (line: AvtoInspectionItem, to: InspectionChange) => {
    const mine: SetHere = { line: line.id, change: to, state: 'sending' };
    setSet((all) => withSet(all, mine));
    const end = (state: SetHere['state'] | null) =>
      setSet((all) => all.flatMap((one) => (one !== mine ? one : state === null ? [] : { ...one, state })));
    try {
      const saw = 'status' in to ? { status: line.status } : { value: line.value };
      const saved = await saveInspection(id, line.id, to, { about: `${wo_no} · ${line.item}`, saw });
      if (saved.kind === 'rejected') tell(saved.message);
      end(saved.kind === 'rejected' ? null : saved.kind === 'queued' ? 'queued' : Date.now());
    } catch (e) {
      end(null);
      tell(avtoErr(e)); // the phone had no room for it
    }
  };
  return { lines: asSet(inspection, set), change };
}

/** The checklist of a work order. Findings and notes are kept on the phone without a network, photos until they are sent. */
export function InspectionList({ order, route, editable, reload }: Props) {
  const { lines, change } = useInspection(order);
  const send = (one: HeldFile) => sendOrderPhoto(order.id, one, reload);
  const add = async (tag: string, photo: HeldFile['file']) => send(await holdFile(route, photo, tag));
  useRecoveredPhoto(
    route,
    (tag, photo) => {
      if (lines.some(({ id }) => tag === inspectionTag(id))) void add(tag, photo);
    },
    inspectionTag(''),
  );
  const snap = async (line: string) => {
    const photo = await takePhoto({ route, tag: inspectionTag(line) });
    if (photo) await add(inspectionTag(line), photo);
  };
  return lines.map((line) => (
    <Line
      key={line.id}
      line={line}
      order={order.id}
      route={route}
      editable={editable}
      onChange={(to) => change(line, to)}
      onSnap={() => snap(line.id)}
      onSend={send}
    />
  ));
}

type LineProps = {
  line: AvtoInspectionItem;
  order: string;
  route: string;
  editable: boolean;
  onChange: (to: InspectionChange) => unknown;
  onSnap: () => Promise<unknown>;
  onSend: (one: HeldFile) => Promise<unknown>;
};

function Line({ line, order, route, editable, onChange, onSnap, onSend }: LineProps) {
  const { t } = useTranslation();
  const { item, status, value, photo_ids } = line;
  return (
    <View style={s.line}>
      <Text style={kit.strong}>{item}</Text>
      <View style={s.findings} accessibilityRole="radiogroup">
        {FINDINGS.map((one) => (
          <Finding
            key={one}
            finding={one}
            on={status === one}
            disabled={!editable}
            onPress={() => onChange({ status: status === one ? 'none' : one })}
          />
        ))}
      </View>
      {editable ? (
        <View style={kit.row}>
          <View style={kit.fill}>
            <Note name={item} value={value} onSave={(to) => onChange({ value: to })} />
          </View>
          <Square icon="camera-outline" name={`${t('svcA.photo')}: ${item}`} onPress={onSnap} />
        </View>
      ) : (
        !!value && <Text style={kit.text}>{value}</Text>
      )}
      <HeldFiles
        place={route}
        only={({ purpose }) => purpose === inspectionTag(line.id)}
        nameOf={() => t('svcA.photo')}
        onSend={onSend}
      />
      {photo_ids.length > 0 && (
        <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={s.photos}>
          {photo_ids.map((photo) => (
            <AuthImage key={photo} path={orderFilePath(order, photo)} style={s.photo} />
          ))}
        </ScrollView>
      )}
    </View>
  );
}

type FindingProps = { finding: (typeof FINDINGS)[number]; on: boolean; disabled: boolean; onPress: () => unknown };

function Finding({ finding, on, disabled, onPress }: FindingProps) {
  const { t } = useTranslation();
  const color = TINT[INSPECTION_TONE[finding]].fg;
  return (
    <Tap
      role="radio"
      on={on}
      plain
      disabled={disabled}
      onPress={async () => void onPress()}
      style={[s.finding, on && { borderColor: color, backgroundColor: color }]}
    >
      {!on && <View style={[s.dot, { backgroundColor: color }]} />}
      <Text style={[s.findingText, on && s.findingOn]}>{t(`svcA.ins_${finding}`)}</Text>
    </Tap>
  );
}

type NoteProps = { name: string; value: string | null; onSave: (value: string | null) => unknown };

/** Follows the record until somebody types. "Back" ends no editing, so it is saved when the field goes, too. */
function Note({ name, value, onSave }: NoteProps) {
  const { t } = useTranslation();
  const [typed, setTyped] = useState<string | null>(null);
  const save = () => {
    const text = typed?.trim();
    if (text !== undefined && text !== (value ?? '')) onSave(text || null);
  };
  const last = useRef(save);
  useEffect(() => {
    last.current = save;
  });
  useEffect(() => () => last.current(), []);
  return (
    <Field
      accessibilityLabel={`${t('svcA.value_note_ph')}: ${name}`}
      placeholder={t('svcA.value_note_ph')}
      value={typed ?? value ?? ''}
      onChangeText={setTyped}
      onBlur={() => {
        save();
        setTyped(null);
      }}
    />
  );
}

const s = StyleSheet.create({
  line: { gap: 8, paddingVertical: 10 },
  findings: { ...kit.wrap, gap: 6 }, // on one line, also on a narrow phone
  finding: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    minHeight: 36,
    paddingHorizontal: 8,
    borderRadius: 18,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.surface,
  },
  findingText: { ...fonts.bodyMedium, fontSize: 14.5, color: colors.textMuted },
  findingOn: { ...fonts.bodyBold, color: colors.primaryText },
  dot: { width: 8, height: 8, borderRadius: 4 },
  photos: { gap: 8 },
  photo: { width: 72, height: 72, borderRadius: 10 },
});
