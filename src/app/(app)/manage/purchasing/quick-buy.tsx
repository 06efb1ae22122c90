import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { fetchProductRecord, nextBarcode, type ProductHit } from '@/core/catalog';
import { PAY_ACCOUNTS } from '@/core/company/payAccounts';
import { fetchActivePlaces } from '@/core/company/places';
import { UnsureError } from '@/core/sendOnce';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { errorIn, errorText } from '@/ui/errors';
import { joined, money } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { type Banner, LineForm } from '@/ui/lineForm';
import { isBadQty } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { useAfterScans } from '@/ui/scanQueue';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { useFresh } from '@/ui/useFresh';
import { useLines } from '@/ui/useLines';
import { useRecord } from '@/ui/useRecord';
import { Sending } from '@/ui/working';
import { productByCode } from '@/workspaces/catalog/scanned';
import { AddGoods } from '@/workspaces/purchasing/addGoods';
import { useFormDraft } from '@/workspaces/purchasing/drafts';
import type { PurchaseOrderRow } from '@/workspaces/purchasing/orders';
import {
  createQuickBuy,
  type FoundQuickBuy,
  type QuickBuyResult,
  type SentQuickBuy,
} from '@/workspaces/purchasing/quickBuy';
import { QuickBuyLine } from '@/workspaces/purchasing/quickBuy/line';
import {
  addProduct,
  addUnknown,
  type BodyLine,
  bodyLine,
  hasInput,
  isValid,
  lacksVendor,
  makeLine,
  newProduct,
  type Preferred,
  type QbLine,
  type QuickBuyDraft,
  stillToBuy,
  totalOf,
  unreadable,
  vendorsOf,
  withRecord,
} from '@/workspaces/purchasing/quickBuy/lines';
import { DraftState, OtherDrafts } from '@/workspaces/purchasing/quickBuy/otherDrafts';
import { QuickBuyDone } from '@/workspaces/purchasing/quickBuy/result';
import { type Terms, TermsSection, UNPAID } from '@/workspaces/purchasing/quickBuy/terms';
import { useScaleGoods } from '@/workspaces/purchasing/scaleGoods';
import { fetchSuppliers } from '@/workspaces/purchasing/suppliers';

const load = async () => {
  const [suppliers, places] = await Promise.all([fetchSuppliers(), fetchActivePlaces()]);
  return {
    places,
    vendors: suppliers
      .filter((one) => one.status === 'active')
      .map(({ id, name, phone }) => ({ id, label: joined(name, phone) })),
  };
};
type Known = Awaited<ReturnType<typeof load>>;

export default function QuickBuyScreen() {
  const { t } = useTranslation();
  const may = useAuthStore(({ claims }) => hasPerm(claims, 'po.approve'));
  const known = useFresh(may ? load : null, { focus: false });
  if (!may) return <PageState error={t('mobile.misc4.qb.no_access')} />;
  if (!known.data) return <PageState error={known.error} onRetry={known.reload} />;
  return <QuickBuyForm known={known.data} />;
}

const postError = errorIn('mobile.misc4.err_qb');

function QuickBuyForm({ known: { places, vendors } }: { known: Known }) {
  const { t } = useTranslation();
  const form = useLines<QbLine>(() => []);
  const { lines, change } = form;
  const [preferred, setPreferred] = useState<Preferred>({});
  const [terms, setTerms] = useState<Terms>({ ...UNPAID, place: places[0]?.id ?? null });
  const { place, ...payment } = terms;
  const [banner, setBanner] = useState<Banner>(null);
  const [waiting, setWaiting] = useState(0);
  const [result, setResult] = useState<QuickBuyResult | FoundQuickBuy | null>(null);
  const after = useAfterScans(waiting);
  const scales = useScaleGoods();
  const purchase = useRecord(null, { errorText: postError });
  const { busy: helping, error, run } = useAction(postError); // holds nobody on the screen
  const busy = purchase.busy ?? helping;
  const locked = busy !== null || after.waits;

  const value: QuickBuyDraft = {
    v: 1,
    locationId: place,
    lines: lines.map(({ key: _, ...line }) => line),
    ...payment,
  };
  const draft = useFormDraft({
    formKey: 'quick_buy',
    value,
    hasContent: lines.some(hasInput) || terms.invoiceNo.trim() !== '',
    without: (kept, bought: readonly BodyLine[]) => {
      const left = stillToBuy(kept.lines, bought);
      return left.length > 0 ? { ...kept, lines: left } : null;
    },
  });

  const readRecord = async (id: string) => {
    const product = await fetchProductRecord(id).catch(() => null);
    if (!product) return;
    setPreferred((all) => ({ ...all, [id]: String(product.preferred_supplier_id ?? '') }));
    return product;
  };
  const add = (product: Pick<ProductHit, 'id' | 'name_az' | 'barcode'>, more = 1): boolean => {
    const there = form.newest().find((line) => line.product_id === product.id);
    if (there && isBadQty(there.qty)) {
      setBanner({ text: `${product.name_az}: ${t('mobile.crm2.bad_number')}`, bad: true });
      return false;
    }
    change((all) => addProduct(all, product, more));
    setBanner({ text: product.name_az });
    if (!there) readRecord(product.id).then((record) => record && change((all) => withRecord(all, record)));
    return true;
  };
  const scan = async (code: string): Promise<boolean> => {
    setBanner(null);
    try {
      const scaled = await scales.read(code);
      if (scaled?.product) {
        const { product, value, valueType } = scaled;
        const barcode = typeof product.barcode === 'string' ? product.barcode : null;
        return add({ ...product, barcode }, valueType === 'weight' ? value : 1);
      }
      const product = await productByCode(code);
      if (product) return add(product);
      change((all) => addUnknown(all, code));
      setBanner({ text: t('mobile.misc4.qb.new_product_added') });
      return true;
    } catch (e) {
      setBanner({ text: errorText(e), bad: true });
      after.stop();
      return false;
    }
  };
  const makeBarcode = (key: string) => run('barcode', async () => form.patch(key, { barcode: await nextBarcode() }));

  const restore = (other: Parameters<typeof draft.restore>[0]) =>
    run('restore', async () => {
      const kept = await draft.restore(other);
      const restored = (kept.lines ?? []).filter(hasInput).map(makeLine);
      change(() => restored);
      setBanner(null);
      setTerms({
        place: places.find(({ id }) => id === kept.locationId)?.id ?? place,
        payNow: kept.payNow === true,
        account: PAY_ACCOUNTS.find((one) => one === kept.account) ?? 'cash',
        invoiceNo: kept.invoiceNo ?? '',
      });
      for (const { product_id } of restored) {
        if (!product_id) continue;
        readRecord(product_id).then((product) => {
          if (!product) return;
          const barcode = typeof product.barcode === 'string' ? product.barcode : '';
          change((all) =>
            all.map((line) =>
              line.product_id === product_id
                ? { ...line, label: line.label ?? product.name_az, barcode: line.barcode || barcode }
                : line,
            ),
          );
        });
      }
    });

  const valid = lines.filter((line) => isValid(line, preferred));
  /** The form and its draft go on with what is still to be bought. */
  const goOn = (bought: readonly BodyLine[]) => {
    draft.clear();
    change((all) => stillToBuy(all, bought));
  };
  const done = (booked: QuickBuyResult | FoundQuickBuy) => {
    setResult(booked);
    setTerms({ ...UNPAID, place });
    setBanner(null);
  };
  const post = async () => {
    const all = form.newest();
    const bad = unreadable(all);
    if (bad) return purchase.refuse(`${bad.label || bad.name || '—'}: ${t('mobile.crm2.bad_number')}`);
    const posted = all.filter((line) => isValid(line, preferred));
    if (!place || posted.length === 0) return;
    const body = {
      location_id: place,
      pay_now: terms.payNow,
      payment_account: terms.payNow ? terms.account : null,
      invoice_no: terms.invoiceNo.trim() || null,
      lines: posted.map(bodyLine),
      draft: draft.id(),
    };
    const buy = async () => {
      try {
        const answer = await createQuickBuy(body);
        goOn(body.lines);
        return answer ?? body;
      } catch (e) {
        if (!(e instanceof UnsureError && e.reason === 'earlier')) throw e;
        const sent = e.sent as SentQuickBuy;
        if (sent.draft === body.draft) goOn(sent.lines);
        else await draft.amend(sent.draft, sent.lines); // it was left open
        if (form.newest().length > 0) throw e;
        const { doc_no, supplier_name } = e.found as PurchaseOrderRow;
        const isChanged = JSON.stringify(sent) !== JSON.stringify({ ...body, draft: sent.draft });
        return isChanged ? { ...sent, unlike: joined(doc_no, supplier_name) } : sent;
      }
    };
    await purchase.act('post', buy, done);
  };
  if (result) return <QuickBuyDone result={result} onAgain={() => setResult(null)} />;

  const count = vendorsOf(lines, preferred);
  const total = money(totalOf(lines));
  return (
    <Sending value={locked}>
      <LineForm
        lines={lines}
        row={(line) => (
          <QuickBuyLine
            line={line}
            position={lines.indexOf(line) + 1}
            vendors={vendors}
            noVendor={lacksVendor(line, preferred)}
            onChange={form.patch}
            onRemove={form.remove}
            onBarcode={makeBarcode}
          />
        )}
        head={
          <>
            <Text style={kit.muted}>{t('mobile.misc4.qb.subtitle')}</Text>
            <DraftState status={draft.status} savedAt={draft.savedAt} />
            <OtherDrafts drafts={draft.others} onRestore={restore} onDiscard={draft.discard} />
          </>
        }
        add={
          <AddGoods
            title={t('mobile.misc4.qb.add_title')}
            subtitle={t('mobile.misc4.qb.scan_hint')}
            scanLabel={t('mobile.misc4.qb.scan_label')}
            onPick={(product) => add(product)}
            onScan={scan}
            onWaiting={setWaiting}
            loadingScales={scales.loading}
            locked={locked}
            held={busy !== null}
          >
            <Button
              look="soft"
              icon="plus"
              label={t('mobile.misc4.qb.add_new_product')}
              onPress={() => change((all) => [newProduct(), ...all])}
            />
          </AddGoods>
        }
        banner={banner}
        empty={t('mobile.misc4.qb.empty')}
        end={
          <View style={{ gap: 12 }}>
            <TermsSection
              terms={terms}
              onChange={(change) => setTerms((now) => ({ ...now, ...change }))}
              places={places}
            />
            <Panel>
              <Pair label={t('mobile.misc4.qb.lines_count')} value={String(valid.length)} />
              <Pair label={t('mobile.misc4.qb.vendors_count')} value={String(count)} />
              <Pair label={t('mobile.misc4.qb.grand_total')} value={total} bold="both" none="hide" />
              {count > 1 && <Text style={kit.muted}>{t('mobile.misc4.qb.multi_vendor_hint', { n: count })}</Text>}
            </Panel>
          </View>
        }
        error={purchase.refusal ?? error}
        button={
          <FooterButton
            label={busy === 'post' ? t('mobile.misc4.qb.posting') : `${t('mobile.misc4.qb.post')} · ${total}`}
            onPress={() => after.run(post)}
            busy={busy === 'post' || after.waits}
            disabled={!place || valid.length === 0}
          />
        }
      />
    </Sending>
  );
}
