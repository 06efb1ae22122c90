import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useStore } from 'zustand';
import { ApiError } from '@/core/api';
import { pickFile, shareExcel } from '@/core/files';
import { hasPerm, useAuthStore } from '@/core/session';
import { KeyboardRoom } from '@/platform/keyboard';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { unbroken } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { Icon, type IconName } from '@/ui/icon';
import { ListFrame } from '@/ui/listFrame';
import { Notice } from '@/ui/notice';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import type { Press } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useAskBack } from '@/ui/useAskBack';
import { useClose } from '@/ui/useClose';
import { useRecord } from '@/ui/useRecord';
import { Sending } from '@/ui/working';
import {
  type CostDoc,
  type CostDocKind,
  type CostDocPatch,
  costDocExportPath,
  deleteCostDoc,
  fetchCostDoc,
  fillCostDoc,
  importCostDoc,
  postCostDoc,
  updateCostDoc,
} from '../costing';
import { KINDS } from '../docList';
import { cfmt, costErr, costNumber } from '../format';
import { DocWarnings } from '../pieces';
import { DocHead } from './docHead';
import { DocLine } from './docLine';
import { makePrices, type Prices } from './prices';

const NAMED = 3;

/** The name of the workbook with the prices, without its ending. */
export const docFileName = (doc_no: string | null) => (doc_no || 'standart-qiymet').replace(/[^A-Za-z0-9_.-]+/g, '_');

/** A cost document of either kind: completed and approved while it is a draft, then only read. */
export function CostDocView({ id, kind }: { id: string; kind: CostDocKind }) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const close = useClose(KINDS[kind].path);
  const permitted = useAuthStore((session) => hasPerm(session.claims, KINDS[kind].perm));
  const [prices] = useState(makePrices);
  const load = async () => {
    const doc = await fetchCostDoc(id);
    prices.fill(doc, true);
    return doc;
  };
  const errorText = (e: unknown, name?: string) => {
    if (!(e instanceof ApiError) || e.code !== 'standard_price_required') return costErr(e, name);
    const names = prices.missing().map(({ product }) => product ?? '—'); // nobody finds them among thousands
    const more = names.length > NAMED ? `; +${names.length - NAMED}` : '';
    return `${costErr(e, name)} ${names.slice(0, NAMED).join('; ')}${more}`;
  };
  const record = useRecord(load, {
    focus: false,
    errorText,
    terms: ({ new_method, doc_date, lines }, action) =>
      action === 'approve' || action === 'save'
        ? [new_method, doc_date, lines.map(({ product_id, new_cost }) => [product_id, new_cost])]
        : undefined,
  });
  useAskBack(prices.isTyped);
  const { busy, refuse } = record;
  const sharing = useAction(errorText);
  const [notice, setNotice] = useState<string | null>(null);

  const doc = record.data;
  if (!doc) return <PageState error={record.error} onRetry={async () => record.reload()} />;

  const editable = doc.status === 'draft' && permitted;
  const priced = kind === 'standard' || doc.new_method === 'standard';
  const unsure = record.error !== null; // it could not be read again
  const locked = busy !== null || unsure;

  const act = (name: string, work: () => Promise<CostDoc>, done: string | null = null) => {
    setNotice(null);
    return record.act(name, work, (next) => {
      prices.fill(next, name === 'update'); // another date or method takes no typed price away
      setNotice(done);
    });
  };
  const update = (patch: CostDocPatch) => act('update', () => updateCostDoc(id, patch));
  /** Stops when a price can't be read: it would be sent as 0. */
  const checked = (): boolean => {
    const line = priced ? prices.unreadable() : undefined;
    if (line) refuse(`${line.product ?? '—'}: ${t('mobile.crm2.bad_number')}`);
    return !line;
  };
  const saveDraft = async () => {
    if (checked()) await act('save', () => updateCostDoc(id, prices.linesBody()));
  };
  const approve = async () => {
    if (!checked()) return;
    const agreed = await ask({
      title: t(`mobile.inv2.cost.${KINDS[kind].texts}.approve`),
      message: t('mobile.inv2.cost.approve_body'),
      yes: t('mobile.inv2.cost.approve_yes'),
    });
    if (!agreed) return;
    await act('approve', async () => {
      if (priced) await updateCostDoc(id, prices.linesBody());
      return postCostDoc(id);
    });
  };
  const cancel = async () => {
    const agreed = await ask({
      title: t('mobile.inv2.cost.cancel_doc'),
      message: t('mobile.inv2.cost.cancel_body'),
      yes: t('mobile.inv2.cost.cancel_doc'),
      no: t('common.no'),
      danger: true,
    });
    if (agreed) await record.act('cancel', () => deleteCostDoc(id), close);
  };
  const importXlsx = async () => {
    const file = await pickFile();
    if (file) await act('import', () => importCostDoc(id, file), t('mobile.inv2.cost.sq.imported'));
  };
  const exportXlsx = () => sharing.run('export', () => shareExcel(costDocExportPath(id), docFileName(doc.doc_no)));

  const error = record.refusal ?? sharing.error ?? record.error;
  const count = doc.lines.length;
  const total = <Total doc={doc} kind={kind} prices={priced ? prices : null} />;
  return (
    <KeyboardRoom sink={editable ? Math.max(bottom - 10, 0) : 0} style={kit.page}>
      <ListFrame
        items={doc.lines}
        keyOf={(line) => line.id}
        row={(line) => (
          <Sending value={locked}>
            <DocLine line={line} kind={kind} priced={priced} prices={editable && priced ? prices : null} />
          </Sending>
        )}
        head={
          <>
            <Sending value={locked}>
              <DocHead
                doc={doc}
                kind={kind}
                editable={editable}
                onMethod={(new_method) => update({ new_method })}
                onDate={(doc_date) => update({ doc_date })}
              />
            </Sending>
            <View style={kit.wrap}>
              {kind === 'standard' && editable && (
                <>
                  <Tool
                    icon="cart-arrow-down"
                    label={t('mobile.inv2.cost.sq.fill_last')}
                    disabled={unsure}
                    onPress={() => act('fill', () => fillCostDoc(id, 'last_purchase'))}
                  />
                  <Tool
                    icon="approximately-equal"
                    label={t('mobile.inv2.cost.sq.fill_avg')}
                    disabled={unsure}
                    onPress={() => act('fill', () => fillCostDoc(id, 'average'))}
                  />
                  <Tool
                    icon="file-upload-outline"
                    label={t('mobile.inv2.cost.sq.import')}
                    disabled={unsure}
                    onPress={importXlsx}
                  />
                </>
              )}
              {kind === 'standard' && (
                <Tool icon="microsoft-excel" label={t('mobile.inv2.cost.sq.export')} onPress={exportXlsx} />
              )}
              {editable && (
                <Tool
                  danger
                  icon="close-circle-outline"
                  label={t('mobile.inv2.cost.cancel_doc')}
                  disabled={unsure}
                  onPress={cancel}
                />
              )}
            </View>
            {permitted && <DocWarnings doc={doc} />}
            {notice && <Notice tone="green" text={notice} />}
            {!editable && error && <ErrorLine text={error} />}
            <View style={[kit.row, s.lines]}>
              <Icon name="format-list-bulleted" size={22} color={colors.primary} />
              <View style={kit.fill}>
                <Text style={kit.heading} accessibilityRole="header">
                  {t(kind === 'method' ? 'mobile.inv2.cost.md.preview' : 'mobile.inv2.cost.sq.lines', { count })}
                </Text>
                {editable && priced && kind === 'method' && (
                  <Text style={kit.muted}>{t('mobile.inv2.cost.md.enter_std')}</Text>
                )}
              </View>
            </View>
          </>
        }
        empty={t('mobile.inv2.cost.md.no_products')}
        foot={
          <>
            {!editable && count > 0 && total}
            {doc.new_method === 'fifo' && <Text style={kit.muted}>{t('mobile.inv2.cost.md.fifo_layers')}</Text>}
            {kind === 'method' && doc.status !== 'draft' && (
              <Text style={kit.muted}>{t('mobile.inv2.cost.md.posted_note')}</Text>
            )}
          </>
        }
      />
      {editable && (
        <>
          <View style={s.foot}>
            {error && <ErrorLine text={error} />}
            {count > 0 && total}
          </View>
          {unsure ? (
            <FooterButton label={t('common.retry')} busy={busy !== null} onPress={() => record.reload()} />
          ) : (
            <FooterButton
              label={t(`mobile.inv2.cost.${KINDS[kind].texts}.approve`)}
              busy={busy !== null}
              onPress={approve}
              secondaryLabel={t('mobile.inv2.cost.save_draft')}
              onSecondary={priced ? saveDraft : undefined}
            />
          )}
        </>
      )}
    </KeyboardRoom>
  );
}

type ToolProps = { icon: IconName; label: string; danger?: boolean; disabled?: boolean; onPress: Press };

const Tool = ({ danger, ...tool }: ToolProps) => (
  <Button size="s" look={danger ? 'line' : 'soft'} tone={danger ? 'red' : 'purple'} {...tool} />
);

/** What the change is worth: the sum of what is typed, or the server's. */
function Total({ doc, kind, prices }: { doc: CostDoc; kind: CostDocKind; prices: Prices | null }) {
  const { t } = useTranslation();
  const standard = kind === 'standard';
  const label = standard
    ? t('mobile.inv2.cost.sq.total_reval')
    : t('mobile.inv2.cost.md.footer', { count: doc.lines.length });
  return (
    <View style={kit.row}>
      <Text style={[kit.text, kit.fill]}>{label}</Text>
      {prices ? <Sum prices={prices} plus={standard} /> : <Amount value={costNumber(doc.total_diff)} plus={standard} />}
    </View>
  );
}

const Sum = ({ prices, plus }: { prices: Prices; plus: boolean }) => (
  <Amount value={useStore(prices.store, ({ total }) => total)} plus={plus} />
);

const Amount = ({ value, plus }: { value: number; plus: boolean }) => (
  <Text style={kit.amount}>{`${plus && value > 0 ? '+' : ''}${unbroken(`${cfmt(value)} ₼`)}`}</Text>
);

const s = StyleSheet.create({
  lines: { marginTop: 8 },
  foot: { gap: 6, paddingHorizontal: 16, paddingVertical: 8 },
});
