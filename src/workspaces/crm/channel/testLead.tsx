/*
 * Lets the user try a channel with a made-up lead and shows what became of it. The typed values
 * are local state; send builds the body from them and passes the request to the record, which also
 * tells when the button is busy. The result comes back through setOutcome and is drawn by Outcome.
 */
import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Button } from '@/ui/button';
import { Field } from '@/ui/form';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import type { useRecord } from '@/ui/useRecord';
import { type ChannelTestResult, type IntakeChannel, testChannel } from '../channels';

/**
 * Serves as the first value, the placeholder and the fallback for a name left blank.
 */
const NAME = 'Test lid';

type Props = { of: IntakeChannel; record: Pick<ReturnType<typeof useRecord>, 'busy' | 'act'> };

/** Sends a lead through the channel as its source would. */
export function TestLead({ of: { id, kind, ad_rules }, record }: Props) {
  const { t } = useTranslation();
  const [name, setName] = useState(NAME);
  const [phone, setPhone] = useState('');
  // Starts with the match of the first rule, so that a test of a WhatsApp channel with rules fits
  // one without typing. This is read once, on mounting; rules changed later don't alter the field.
  const [ad, setAd] = useState(ad_rules?.[0]?.match ?? '');
  const [message, setMessage] = useState('');
  const [outcome, setOutcome] = useState<ChannelTestResult | null>(null);
  const isChat = kind === 'whatsapp';
  const send = () => {
    // The former result goes first, or it would seem to belong to the new attempt while that is
    // running or after it has failed.
    setOutcome(null);
    // A name of blanks becomes the fallback. The phone has no fallback, and the button stays
    // disabled without it: testChannel finds its entry in the log by the phone, and an empty text
    // would be found in any payload.
    const who = { name: name.trim() || NAME, phone: phone.trim() };
    // Only chats carry the advertisement and the message; other kinds send just name and phone.
    const body = isChat ? { ...who, ad, message: message.trim() } : who;
    return record.act('test', () => testChannel(id, body), setOutcome);
  };
  return (
    <Panel gap={10}>
      <Text style={kit.muted}>{t('crm.intake.test_hint')}</Text>
      <Field
        accessibilityLabel={t('crm.f.name')}
        placeholder={NAME}
        maxLength={200}
        value={name}
        onChangeText={setName}
      />
      <Field
        accessibilityLabel={t('crm.f.phone')}
        placeholder="+994 50 123 45 67"
        keyboardType="phone-pad"
        maxLength={30}
        value={phone}
        onChangeText={setPhone}
      />
      {isChat && (
        <>
          <Field placeholder={t('mobile.crm2.intake3.test_ad')} maxLength={200} value={ad} onChangeText={setAd} />
          <Field
            placeholder={t('mobile.crm2.intake3.test_message')}
            maxLength={1000}
            value={message}
            onChangeText={setMessage}
          />
        </>
      )}
      <Button label={t('crm.intake.test_send')} busy={record.busy === 'test'} disabled={!phone.trim()} onPress={send} />
      {outcome && <Outcome of={outcome} />}
    </Panel>
  );
}

/**
 * The warning and the link are independent of each other: a "chat" that comes with a lead_id shows
 * both, and "ignored" without one only the warning. "repeat" changes the words of the link, not
 * where it leads.
 */
function Outcome({ of: { status, lead_id, doc_no } }: { of: ChannelTestResult }) {
  const { t } = useTranslation();
  const router = useRouter();
  return (
    <>
      {(status === 'ignored' || status === 'chat') && (
        <Text style={[kit.strong, { color: colors.warning }]}>{t(`mobile.crm2.intake3.test_${status}`)}</Text>
      )}
      {lead_id && (
        <Tap role="link" onPress={() => router.navigate({ pathname: '/crm/lead/[id]', params: { id: lead_id } })}>
          <Text style={kit.link}>
            {`${t(status === 'repeat' ? 'crm.intake.test_repeat' : 'crm.intake.test_done', { doc: doc_no ?? '' })} ›`}
          </Text>
        </Tap>
      )}
    </>
  );
}
