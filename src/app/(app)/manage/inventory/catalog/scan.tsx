import { useIsFocused, useRouter } from 'expo-router';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { fetchCategories, lookupByBarcode } from '@/core/catalog';
import { timeLimit } from '@/core/timeLimit';
import { BottomSheet } from '@/ui/bottomSheet';
import { Button } from '@/ui/button';
import { ErrorLine } from '@/ui/errorLine';
import { errorText } from '@/ui/errors';
import { Across, ChoiceChips, Field } from '@/ui/form';
import { upper } from '@/ui/format';
import { Icon, type IconName } from '@/ui/icon';
import { Notice } from '@/ui/notice';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { IconTile, Pill, SectionLabel } from '@/ui/rows';
import { CameraScanner, ScanInput, scanFeedback } from '@/ui/scan';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts, TINT, type Tone } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { ScannedProduct } from '@/workspaces/catalog/scannedProduct';

const WAIT = 5000; // for the server: the next piece is in the hand already
type Logged = { kind: 'exists' | 'added'; name: string; barcode: string };

function Option({
  icon,
  tint,
  title,
  sub,
  onPress,
}: {
  icon: IconName;
  tint: Tone;
  title: string;
  sub: string;
  onPress: () => void;
}) {
  return (
    <Tap onPress={onPress} style={s.option}>
      <IconTile icon={icon} tint={tint} size={52} />
      <View style={kit.fill}>
        <Text style={kit.title}>{title}</Text>
        <Text style={kit.muted}>{sub}</Text>
      </View>
      <Icon name="chevron-right" size={22} color={colors.textMuted} />
    </Tap>
  );
}

/** A phone that frames a barcode, locked. */
const CameraArt = () => (
  <View style={s.phone}>
    <Icon name="barcode-scan" size={48} color={colors.primary} />
    <View style={s.lock}>
      <Icon name="lock" size={18} color={colors.primaryText} />
    </View>
  </View>
);

export default function CatalogScanScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const focused = useIsFocused();
  const { data: categories } = useFresh(fetchCategories, { focus: false });
  const [mode, setMode] = useState<'scanner' | 'camera'>('scanner');
  const [manual, setManual] = useState(false);
  const [typed, setTyped] = useState('');
  const [missing, setMissing] = useState<string | null>(null); // the code that no product has
  const [exists, setExists] = useState<Logged | null>(null);
  const [banner, setBanner] = useState<string | null>(null);
  const [error, setError] = useState<string | null>(null);
  const [log, setLog] = useState<Logged[]>([]);
  const [busy, setBusy] = useState(false);
  const running = useRef(false);

  const lookup = async (barcode: string) => {
    if (missing || exists || running.current) return; // one code at a time: the next is read when this one is done
    running.current = true;
    setBusy(true);
    setError(null);
    setBanner(null);
    try {
      const product = await timeLimit(WAIT, (signal) => lookupByBarcode(barcode, signal));
      if (product) {
        const entry: Logged = { kind: 'exists', name: product.name_az, barcode };
        setLog((rows) => [entry, ...rows]);
        setExists(entry);
      } else setMissing(barcode);
    } catch (e) {
      setError(errorText(e, { none: 'mobile.ui.lookup_failed' }));
    }
    running.current = false;
    setBusy(false);
  };
  const scanned = (code: string) => {
    if (running.current) return; // no sound for a code that is not taken
    scanFeedback();
    lookup(code);
  };
  const submit = () => {
    const code = typed.trim();
    if (!code || running.current) return;
    setManual(false);
    setTyped('');
    return lookup(code);
  };
  const added = (name: string) => {
    setLog((rows) => [{ kind: 'added', name, barcode: missing ?? '' }, ...rows]);
    setBanner(t('mobile.catalog_scan.added_banner', { name }));
    setMissing(null);
  };

  const live = focused && !missing && !exists && !manual;
  return (
    <PageScroll>
      <ChoiceChips
        options={['scanner', 'camera'] as const}
        selected={mode}
        onSelect={setMode}
        labelOf={(one) => t(`mobile.scan.mode_${one}`)}
      />
      {mode === 'scanner' ? (
        <View style={s.card}>
          <ScanInput onScan={scanned} paused={!live} label={t('mobile.catalog_scan.scan_label')} />
        </View>
      ) : (
        <CameraScanner
          onScan={scanned}
          active={live}
          renderPermission={(request) => (
            <View style={[s.card, s.ask]}>
              <CameraArt />
              <Text style={kit.heading}>{t('mobile.mgmt.camera_needed')}</Text>
              <Text style={[kit.muted, s.centred]}>{t('mobile.mgmt.camera_needed_text')}</Text>
              <Button label={t('mobile.mgmt.grant_camera')} icon="camera-outline" onPress={request} />
            </View>
          )}
        />
      )}
      {busy && <PageState inline />}
      {banner && <Notice tone="green" icon="check" text={banner} />}
      {error && <ErrorLine text={error} />}
      {missing ? (
        <ScannedProduct
          barcode={missing}
          categories={categories ?? []}
          onCancel={() => setMissing(null)}
          onSaved={added}
        />
      ) : manual ? (
        <View style={s.card}>
          <Field
            label={t('mobile.mgmt.enter_manually')}
            autoFocus
            autoCapitalize="none"
            autoCorrect={false}
            keyboardType="number-pad"
            returnKeyType="search"
            placeholder={t('mobile.mgmt.barcode_placeholder')}
            value={typed}
            onChangeText={setTyped}
            onSubmitEditing={submit}
          />
          <Across>
            <Button look="soft" label={t('mobile.ui.cancel')} onPress={() => setManual(false)} />
            <Button label={t('mobile.mgmt.look_up')} disabled={!typed.trim()} onPress={submit} />
          </Across>
        </View>
      ) : (
        <>
          <SectionLabel>{upper(t('mobile.mgmt.or_another_way'))}</SectionLabel>
          <Option
            icon="keyboard-outline"
            tint="blue"
            title={t('mobile.mgmt.enter_manually')}
            sub={t('mobile.mgmt.enter_manually_sub')}
            onPress={() => setManual(true)}
          />
          <Option
            icon="cube-outline"
            tint="purple"
            title={t('mobile.mgmt.choose_existing')}
            sub={t('mobile.mgmt.choose_existing_sub')}
            onPress={() => router.navigate('/manage/inventory/catalog')}
          />
        </>
      )}
      {log.length > 0 && <SectionLabel>{t('mobile.catalog_scan.session', { count: log.length })}</SectionLabel>}
      {log.map(({ kind, name, barcode }, i) => (
        <View key={log.length - i} style={[s.option, s.logged]}>
          <Pill label={t(`mobile.catalog_scan.${kind}_tag`)} tone={kind === 'added' ? 'green' : 'grey'} />
          <View style={kit.fill}>
            <Text style={kit.text} numberOfLines={1}>
              {name}
            </Text>
            <Text style={s.code}>{barcode}</Text>
          </View>
        </View>
      ))}
      <BottomSheet
        visible={exists !== null}
        title={t('mobile.catalog_scan.exists_title')}
        onClose={() => setExists(null)}
      >
        <Text style={s.code}>{exists?.barcode}</Text>
        <Text style={kit.text}>{t('mobile.catalog_scan.exists_used_by', { name: exists?.name ?? '' })}</Text>
        <Button size="l" label={t('mobile.ui.ok')} onPress={() => setExists(null)} />
      </BottomSheet>
    </PageScroll>
  );
}

const s = StyleSheet.create({
  card: { ...kit.card, padding: 14, gap: 12 },
  ask: { alignItems: 'center' },
  phone: {
    width: 78,
    height: 120,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 4,
    borderRadius: 16,
    borderColor: colors.text,
    backgroundColor: TINT.purple.bg,
  },
  lock: {
    position: 'absolute',
    right: -14,
    bottom: -8,
    padding: 7,
    borderRadius: 16,
    backgroundColor: colors.primary,
  },
  centred: { textAlign: 'center' },
  option: { ...kit.card, ...kit.row, padding: 12 },
  logged: { borderRadius: 12, paddingVertical: 8 },
  code: { ...fonts.mono, fontSize: 14, color: colors.textMuted },
});
