import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { ApiError, detailCode } from '@/core/api';
import { ToldError } from '@/core/sendOnce';
import { textOf } from '@/i18n/i18n';
import { Field } from '@/ui/form';
import { joined, money, qty } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { Panel } from '@/ui/panel';
import { SignatureField, type SignatureHandle } from '@/ui/signature';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { distErr } from '../errors';
import { useDepositFlowBase } from '../flow';
import { signedFor } from '../settlement/figures';
import {
  type AttachmentOwner,
  deliverPlacement,
  fetchInTransit,
  fetchSettlement,
  type Shortfall,
  uploadAttachment,
} from '../settlements';
import { takenOf } from './taken';

type Params = { settlement?: string; placement?: string; store?: string; deliver?: string; short?: string };

/** The part of a delivery that the route tells of; nothing else of it reaches the server. Null when it can't be read. */
export function readShort(text: string): Shortfall | null {
  try {
    const { lines, reason } = JSON.parse(text);
    const left = lines.map(({ line_id, qty }: Shortfall['lines'][number]) => ({
      line_id: String(line_id),
      qty: String(qty),
    }));
    return left.length > 0 && typeof reason === 'string' ? { lines: left, reason } : null;
  } catch {
    return null;
  }
}

/** What is signed for, from the document itself: anybody can write a link. */
async function load({ settlement, placement, store = '' }: Params, part: Shortfall | null) {
  if (settlement) return { count: signedFor(await fetchSettlement(settlement)) };
  const coming = (await fetchInTransit(store)).find(({ id }) => id === placement);
  if (!coming) throw new ToldError(textOf('dist.errors.invalid_state'));
  const taken = part && Object.fromEntries(part.lines.map(({ line_id, qty }) => [line_id, Number(qty)]));
  const { units, value } = takenOf(coming, taken);
  return { delivery: { doc: coming.doc_no ?? '', units, value } };
}
type Subject = Awaited<ReturnType<typeof load>>;

function SubjectCard({ of: { count, delivery } }: { of: Subject }) {
  const { t } = useTranslation();
  const text = count
    ? t('mobile.dist.sign_summary', {
        units: qty(count.units),
        amount: money(count.amount),
        paid: money(count.paid),
        rest: money(count.rest),
      })
    : joined(
        delivery.doc,
        t('mobile.dist.units', { count: delivery.units, qty: qty(delivery.units) }),
        money(delivery.value),
      );
  return (
    <Panel>
      <Text style={kit.strong}>{text}</Text>
    </Panel>
  );
}

/** The store signs for a count, or for goods that it takes; only then they count as delivered. */
export function SignScreen() {
  const { t } = useTranslation();
  const params = useParams<Params>();
  const { settlement, placement, store = '', deliver, short } = params;
  const base = useDepositFlowBase();
  const close = useClose(
    settlement ? { pathname: `${base}/settle`, params: { id: settlement } } : (`${base}/deliver` as const),
  );
  const owner: AttachmentOwner | null = settlement ? { settlement } : placement ? { placement } : null;
  const part = short ? readShort(short) : null;
  const unreadable = Boolean(short) && !part; // never a full delivery in place of a part
  const record = useRecord(owner && !unreadable ? () => load(params, part) : null, {
    focus: false,
    stays: true,
    terms: (subject) => subject,
    errorText: (e, name) =>
      deliver && e instanceof ApiError && detailCode(e.detail) === 'insufficient_stock'
        ? t('mobile.dist.deliver_short')
        : distErr(e, name),
  });
  const { refuse } = record;
  const pad = useRef<SignatureHandle>(null);
  const [signer, setSigner] = useState('');
  const [isEmpty, setEmpty] = useState(true);
  const [uploaded, setUploaded] = useState(false);

  const subject = JSON.stringify(record.data);
  const signed = useRef(subject);
  useEffect(() => {
    if (signed.current === subject) return;
    signed.current = subject;
    pad.current?.clear(); // the signature was given for something else
    setUploaded(false);
  }, [subject]);

  const save = () => {
    if (!owner || !pad.current) return;
    if (!uploaded && isEmpty) return refuse(t('mobile.dist.sign_empty'));
    if (!uploaded && signer.trim().length < 2) return refuse(t('mobile.dist.signer_required'));
    const send = async () => {
      if (!uploaded) {
        const drawn = await pad.current?.toFile();
        if (!drawn) return;
        await uploadAttachment(owner, 'signature', drawn, signer.trim());
        setUploaded(true);
      }
      if (deliver && placement) await deliverPlacement(placement, store, part);
    };
    return record.act('save', send, close);
  };
  return (
    <FormScreen
      saveLabel={t(deliver ? 'mobile.dist.delivered' : 'mobile.dist.sign_save')}
      onSave={save}
      record={record}
      disabled={!owner || unreadable}
      error={unreadable ? t('mobile.mgmt.load_failed') : undefined}
    >
      {record.data && <SubjectCard of={record.data} />}
      <Field
        label={t('mobile.dist.signer')}
        required
        value={signer}
        onChangeText={setSigner}
        autoCapitalize="words"
        editable={!uploaded}
      />
      <SignatureField
        label={t('mobile.dist.sign_title')}
        clear={t('mobile.dist.sign_clear')}
        height={280}
        pad={pad}
        onChange={setEmpty}
        locked={uploaded}
      />
    </FormScreen>
  );
}
