import { type ReactNode, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Field } from '@/ui/form';
import { fmtDateTime, money } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { Panel } from '@/ui/panel';
import { type SignatureHandle, SignaturePad } from '@/ui/signature';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts } from '@/ui/theme';
import { amountWords } from './amountWords';

/** The customer's signature, or the reason why there is none. */
export type Signed = { signature_png: string | null; signer_name: string | null; unsigned_reason: string | null };
/** Nothing was paid, or what was signed before still counts. */
export const NOT_SIGNED: Signed = { signature_png: null, signer_name: null, unsigned_reason: null };

type Props = {
  /** Who pays, and what for. */
  customer: string;
  about?: ReactNode;
  /** In whole qəpik: the words, the figure and what is sent are the same number. */
  amount: number;
  /** What it is paid by, as people call it. */
  method: string;
  /** The company takes no payment without a signature. */
  required: boolean;
  confirmLabel: string;
  busy: boolean;
  error: string | null;
  onSign: (signed: Signed) => void;
};

/** The customer signs for the money that changes hands. */
export function SignStep({ customer, about, amount, method, required, confirmLabel, busy, error, onSign }: Props) {
  const { t } = useTranslation();
  const pad = useRef<SignatureHandle>(null);
  const [now] = useState(() => new Date().toISOString());
  const [isEmpty, setEmpty] = useState(true);
  const [refused, setRefused] = useState(false);
  const [signer, setSigner] = useState('');
  const [reason, setReason] = useState('');
  const [fault, setFault] = useState<string | null>(null);
  const refuses = refused && !required; // the rule may come late

  const confirm = async () => {
    setFault(null);
    const signer_name = signer.trim() || null;
    if (refuses) {
      const unsigned_reason = reason.trim();
      if (!unsigned_reason) return setFault(t('mobile.pay.refuse_reason_required'));
      return onSign({ signature_png: null, signer_name, unsigned_reason });
    }
    if (!pad.current || pad.current.isEmpty()) return;
    try {
      onSign({ signature_png: await pad.current.toBase64(), signer_name, unsigned_reason: null });
    } catch (e) {
      setFault((e as Error).message);
    }
  };
  const toggle = (refuses: boolean) => {
    setFault(null);
    setEmpty(true); // the pad comes back as a new one
    setRefused(refuses);
  };

  return (
    <FormScreen
      saveLabel={refuses ? t('mobile.pay.save_unsigned') : confirmLabel}
      onSave={confirm}
      saving={busy}
      disabled={!refuses && isEmpty}
      error={fault ?? error}
    >
      <Panel>
        <Text style={kit.heading}>{customer}</Text>
        {about}
        <Text style={s.paid}>{t('mobile.pay.paid', { amount: money(amount) })}</Text>
        <Text style={kit.muted}>{[amountWords(amount), method, fmtDateTime(now)].join(' · ')}</Text>
      </Panel>
      {refuses ? (
        <>
          <Field label={t('mobile.pay.refuse_reason')} value={reason} onChangeText={setReason} multiline autoFocus />
          <Tap onPress={() => toggle(false)} disabled={busy} style={s.link}>
            <Text style={kit.link}>{t('mobile.pay.back_to_sign')}</Text>
          </Tap>
        </>
      ) : (
        <>
          <View>
            <SignaturePad ref={pad} height={220} onChange={setEmpty} />
            {isEmpty && <Text style={s.hint}>{t('mobile.pay.sign_here')}</Text>}
          </View>
          <View style={s.links}>
            <Tap onPress={() => pad.current?.clear()} disabled={busy || isEmpty} style={s.link}>
              <Text style={[kit.link, isEmpty && s.off]}>{t('mobile.pay.clear')}</Text>
            </Tap>
            {!required && (
              <Tap onPress={() => toggle(true)} disabled={busy} style={s.link}>
                <Text style={kit.muted}>{t('mobile.pay.refused')}</Text>
              </Tap>
            )}
          </View>
        </>
      )}
      <Field label={t('mobile.pay.signer')} value={signer} onChangeText={setSigner} autoCapitalize="words" />
    </FormScreen>
  );
}

const s = StyleSheet.create({
  paid: { ...fonts.bodyBold, fontSize: 22, color: colors.text, fontVariant: ['tabular-nums'] },
  hint: { ...kit.muted, position: 'absolute', top: 16, left: 0, right: 0, textAlign: 'center', pointerEvents: 'none' },
  links: { flexDirection: 'row', justifyContent: 'space-between', gap: 16 },
  link: { minHeight: 44, justifyContent: 'center' },
  off: { color: colors.textMuted },
});
