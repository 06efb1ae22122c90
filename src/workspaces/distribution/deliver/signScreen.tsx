import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { ApiError, detailCode } from '@/core/api';
import { Field, FieldLabel } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { Panel } from '@/ui/panel';
import { type SignatureHandle, SignaturePad } from '@/ui/signature';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useAction } from '@/ui/useAction';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useStay } from '@/ui/useStay';
import { distError } from '../errors';
import { useDepositFlowBase } from '../flow';
import { type AttachmentOwner, deliverPlacement, type Shortfall, uploadAttachment } from '../settlements';

type Params = {
  settlement?: string;
  placement?: string;
  store?: string;
  summary?: string;
  deliver?: string;
  short?: string;
};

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

/** The store signs for a count, or for goods that it takes; only then they count as delivered. */
export function SignScreen() {
  const { t } = useTranslation();
  const { settlement, placement, store, summary, deliver, short } = useParams<Params>();
  const base = useDepositFlowBase();
  const close = useClose(
    settlement ? { pathname: `${base}/settle`, params: { id: settlement } } : (`${base}/deliver` as const),
  );
  const pad = useRef<SignatureHandle>(null);
  const [signer, setSigner] = useState('');
  const [isEmpty, setEmpty] = useState(true);
  const [uploaded, setUploaded] = useState(false);
  const { busy, error, setError, run } = useAction((e, name) =>
    deliver && e instanceof ApiError && detailCode(e.detail) === 'insufficient_stock'
      ? t('mobile.dist.deliver_short')
      : distError(e, name),
  );
  useStay(busy !== null);
  const owner: AttachmentOwner | null = settlement ? { settlement } : placement ? { placement } : null;
  const part = short ? readShort(short) : null;
  const unreadable = Boolean(short) && !part; // never a full delivery in place of a part

  const save = () => {
    if (!owner || !pad.current) return;
    if (!uploaded && isEmpty) return setError(t('mobile.dist.sign_empty'));
    if (!uploaded && signer.trim().length < 2) return setError(t('mobile.dist.signer_required'));
    return run('save', async () => {
      if (!uploaded) {
        const file = await pad.current?.toFile();
        if (!file) return;
        await uploadAttachment(owner, 'signature', file, signer.trim());
        setUploaded(true);
      }
      if (deliver && placement) await deliverPlacement(placement, store ?? '', part);
      close();
    });
  };
  return (
    <FormScreen
      saveLabel={t(deliver ? 'mobile.dist.delivered' : 'mobile.dist.sign_save')}
      onSave={save}
      saving={busy !== null}
      disabled={!owner || unreadable}
      error={unreadable ? t('mobile.mgmt.load_failed') : error}
    >
      {summary && (
        <Panel>
          <Text style={kit.strong}>{summary}</Text>
        </Panel>
      )}
      <Field
        label={t('mobile.dist.signer')}
        required
        value={signer}
        onChangeText={setSigner}
        autoCapitalize="words"
        editable={busy === null && !uploaded}
      />
      <View style={s.head}>
        <FieldLabel required>{t('mobile.dist.sign_title')}</FieldLabel>
        <Tap onPress={() => pad.current?.clear()} disabled={busy !== null || isEmpty || uploaded} style={s.link}>
          <Text style={kit.link}>{t('mobile.dist.sign_clear')}</Text>
        </Tap>
      </View>
      <View pointerEvents={busy !== null || uploaded ? 'none' : 'auto'}>
        <SignaturePad ref={pad} height={280} onChange={setEmpty} />
      </View>
    </FormScreen>
  );
}

const s = StyleSheet.create({
  head: { flexDirection: 'row', justifyContent: 'space-between', alignItems: 'center' },
  link: { minHeight: 44, justifyContent: 'center' },
});
