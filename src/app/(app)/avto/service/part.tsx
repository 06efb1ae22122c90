import type { TFunction } from 'i18next';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { ErrorLine } from '@/ui/errorLine';
import { Field, FormSection, GoodsSearchBox } from '@/ui/form';
import { joined, money, serverQty } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { Icon } from '@/ui/icon';
import { InnerRow } from '@/ui/innerRow';
import { QtyField } from '@/ui/numberField';
import { dotted, isBadQty, num } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useAnswer } from '@/ui/useAnswer';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { avtoErr } from '@/workspaces/avto/errors';
import { requestPart } from '@/workspaces/avto/mechanic';
import { type AvtoServicePartHit, addPart, searchParts } from '@/workspaces/avto/serviceOrders';

/** The work order; with a job, the mechanic asks the store for the part that he needs for it. */
type Params = { wo?: string; job?: string; title?: string };

const START = { part: null as AvtoServicePartHit | null, qty: '1', note: '' };

export default function OrderPart() {
  const params = useParams<Params>();
  return <PartForm key={`${params.wo} ${params.job}`} {...params} />;
}

function PartForm({ wo = '', job, title }: Params) {
  const { t } = useTranslation();
  const close = useClose(`/avto/${job ? 'mechanic' : 'service'}/order/${encodeURIComponent(wo)}`);
  const [query, setQuery] = useState('');
  const record = useForm(null, (typed: typeof START) => typed, START, { errorText: avtoErr });
  const { form, set } = record;
  const { part } = form;
  const save = async () => {
    if (!part) return;
    const body = { product_id: part.id, qty: dotted(form.qty) };
    const write = { order: wo, called: part.name };
    await record.act(
      'save',
      async () => {
        if (job) await requestPart({ ...write, job, body: { ...body, note: form.note.trim() || null } });
        else await addPart({ ...write, body });
      },
      close,
    );
  };
  return (
    <FormScreen
      record={record}
      saveLabel={t(job ? 'svcA.request_part' : 'svcA.add')}
      onSave={save}
      disabled={!part || isBadQty(form.qty) || !(num(form.qty) > 0)}
    >
      {title && <Text style={kit.muted}>{t('svcA.part_for', { job: title })}</Text>}
      {part ? (
        <FormSection>
          <View style={kit.row}>
            <View style={kit.fill}>
              <Text style={kit.title}>{part.name}</Text>
              <Text style={kit.muted}>{stockLine(t, part)}</Text>
            </View>
            <Tap name={t('mobile.ui.close')} onPress={() => set({ part: null })}>
              <Icon name="close" size={24} color={colors.textMuted} />
            </Tap>
          </View>
          <QtyField required label={t('mobile.avto.qty')} value={form.qty} onChange={(qty) => set({ qty })} />
          {job && <Field label={t('avto.note')} value={form.note} onChangeText={(note) => set({ note })} />}
        </FormSection>
      ) : (
        <Finder query={query} onQuery={setQuery} onPick={(hit) => set({ part: hit })} />
      )}
    </FormScreen>
  );
}

const stockLine = (t: TFunction, { barcode, on_hand, sale_price }: AvtoServicePartHit) =>
  joined(barcode, t('svcA.stock_n', { n: serverQty(on_hand) }), sale_price !== null && money(sale_price));

type FinderProps = { query: string; onQuery: (query: string) => void; onPick: (part: AvtoServicePartHit) => void };

/** The search keeps its words while a part is looked at. */
function Finder({ query, onQuery, onPick }: FinderProps) {
  const { t } = useTranslation();
  const typed = query.trim();
  const found = useAnswer(() => searchParts(typed), typed || null, { keep: true, errorText: avtoErr });
  return (
    <>
      <GoodsSearchBox autoFocus placeholder={t('mobile.avto.part_search')} value={query} onChangeText={onQuery} />
      {found.error && <ErrorLine text={found.error} />}
      {found.busy && !found.data && <PageState inline />}
      {found.data?.length === 0 && !found.busy && <Text style={kit.muted}>{t('mobile.avto.no_parts')}</Text>}
      {!!found.data?.length && (
        <Panel gap={0}>
          {found.data.map((hit, i) => (
            <InnerRow
              key={hit.id}
              first={i === 0}
              title={hit.name}
              right={<Icon name="plus-circle" size={24} color={colors.primary} />}
              onPress={() => onPick(hit)}
            >
              <Text style={[kit.muted, Number(hit.on_hand) <= 0 && { color: colors.danger }]}>{stockLine(t, hit)}</Text>
            </InnerRow>
          ))}
        </Panel>
      )}
    </>
  );
}
