import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { joined } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { MineAgain } from '@/ui/mineAgain';
import { Notice } from '@/ui/notice';
import { PageState } from '@/ui/pageState';
import { useClose, useLeave } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useForm } from '@/ui/useRecord';
import { Sending } from '@/ui/working';
import { type Bom, deleteBom, fetchBom, fetchBomTree, saveBom, setBomStatus } from '../boms';
import { mfgErr } from '../errors';
import { ProductChoice } from '../productField';
import { fetchRoutings } from '../routings';
import { BomActions, type BomStep } from './actions';
import { faultOf, lineAsSent, START, toBody, toForm } from './form';
import { BomPage } from './page';
import { BomRoutings } from './routings';

const OPEN = ['draft', 'rejected'];

/** The recipe of a product: a form until it is approved, then a card. Without an id it makes a new one. */
export const BomEditor = ({ id }: { id?: string }) => (
  <ProductChoice>
    <Editor key={id} id={id} />
  </ProductChoice>
);

/** The recipe's own routings, or those of its product. */
const loadRoutings = async ({ id, product_id }: Bom) => {
  const own = await fetchRoutings({ bom_id: id });
  return own.length > 0 ? own : fetchRoutings({ product_id });
};

function Editor({ id }: { id?: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const close = useClose('/manufacturing/boms');
  const claims = useAuthStore((session) => session.claims);
  const record = useForm(id ? () => fetchBom(id) : null, toForm, START, {
    focus: true,
    errorText: mfgErr,
    terms: (bom) => [bom.status, toForm(bom)],
    rows: { lines: lineAsSent },
  });
  const { data: bom, touched, refuse } = record;
  const tree = useFresh(bom && (() => fetchBomTree(bom.id)), { watch: JSON.stringify(bom), errorText: mfgErr });
  const routings = useFresh(bom && (() => loadRoutings(bom)), { question: bom?.product_id, errorText: mfgErr });
  const [saved, setSaved] = useState(false);
  useHeader({ title: id ? joined(bom?.bom_no, bom && `v${bom.version}`) : t('mobile.mfg2.m1.bom.new') });
  if (record.missing) return <PageState error={record.error} onRetry={() => record.reload()} />;

  const editable = bom ? OPEN.includes(bom.status) && hasPerm(claims, 'bom.update') : hasPerm(claims, 'bom.create');
  const form = bom && !editable ? toForm(bom) : record.form; // what was typed before it was locked no longer counts

  const isFaulty = () => {
    const fault = faultOf(form);
    if (fault) refuse('line' in fault ? `${fault.line}. ${t(fault.key)}` : t(fault.key));
    return fault !== null;
  };
  const create = () =>
    isFaulty() ||
    record.act(
      'save',
      () => saveBom(null, toBody(form, null)),
      (made) => leave(() => router.replace({ pathname: '/manufacturing/boms/[id]', params: { id: made.id } })),
    );
  const save = ({ id }: Bom) =>
    isFaulty() ||
    record.act(
      'save',
      (now) => saveBom(id, toBody(form, now)),
      () => {
        record.reset();
        setSaved(true);
      },
    );
  /** Each answer shows at once, so that after a failure only the steps that are missing are left to press. */
  const move = (...steps: BomStep[]) => {
    const unsaved = editable && touched;
    if (unsaved && isFaulty()) return;
    return record.act('status', async (now) => {
      let last = now;
      const show = (next: Bom) => {
        last = next;
        record.setData(next);
        record.reset();
      };
      if (unsaved) show((await saveBom(now.id, toBody(form, now))) as Bom);
      for (const status of steps) show(await setBomStatus(last, status));
      return last;
    });
  };

  return (
    <Sending value={record.sending}>
      <BomPage
        bom={bom}
        form={form}
        set={record.set}
        editable={editable}
        tree={tree.data}
        routings={routings.data ?? []}
        error={record.refusal}
        end={
          bom && (
            <>
              <BomRoutings bom={bom} list={routings} />
              <BomActions
                bom={bom}
                editable={editable}
                busy={record.busy}
                onMove={move}
                onDelete={() => record.act('delete', () => deleteBom(bom), close)}
              />
            </>
          )
        }
        button={
          editable && (
            <>
              <MineAgain inset record={record} />
              {saved && !touched && (
                <View style={{ paddingHorizontal: 16, paddingVertical: 8 }}>
                  <Notice tone="green" text={t('mobile.mfg2.w3.saved')} onClose={() => setSaved(false)} />
                </View>
              )}
              <FooterButton
                label={t('common.save')}
                busy={record.busy === 'save'}
                disabled={record.busy !== null}
                onPress={async () => {
                  setSaved(false);
                  await (bom ? save(bom) : create());
                }}
              />
            </>
          )
        }
      />
    </Sending>
  );
}
