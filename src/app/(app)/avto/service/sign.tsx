import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import type { FilePart } from '@/platform/files';
import { Field, FieldLabel } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { type SignatureHandle, SignaturePad } from '@/ui/signature';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { avtoErrorText } from '@/workspaces/avto/errors';
import { uploadSignature } from '@/workspaces/avto/serviceOrders';

type Params = { wo?: string; name?: string };

export default function ServiceSign() {
  const { wo = '', name } = useParams<Params>();
  return <SignForm key={wo} order={wo} name={name} />;
}

/** The customer signs that his car was taken in as the act says. */
function SignForm({ order, name = '' }: { order: string; name?: string }) {
  const { t } = useTranslation();
  const close = useClose(`/avto/service/order/${encodeURIComponent(order)}`);
  const record = useRecord(null, { stays: true, errorText: avtoErrorText });
  const pad = useRef<SignatureHandle>(null);
  const drawn = useRef<FilePart>(null); // the same signature sent again is the same file
  const [signer, setSigner] = useState(name);
  const [isEmpty, setEmpty] = useState(true);
  const send = async () => {
    drawn.current ??= (await pad.current?.toFile()) ?? null;
    if (drawn.current) await uploadSignature({ order, name: signer.trim() }, drawn.current);
  };
  return (
    <FormScreen
      record={record}
      saveLabel={t('svcA.save_signature')}
      onSave={() => record.act('save', send, close)}
      disabled={isEmpty || signer.trim().length < 2}
    >
      <Field
        required
        label={t('svcA.customer_name')}
        value={signer}
        onChangeText={setSigner}
        autoCapitalize="words"
        autoCorrect={false}
      />
      <View style={s.head}>
        <FieldLabel required>{t('svcA.customer_signature')}</FieldLabel>
        <Tap onPress={() => pad.current?.clear()} disabled={isEmpty} style={s.link}>
          <Text style={kit.link}>{t('svcA.clear')}</Text>
        </Tap>
      </View>
      <View pointerEvents={record.sending ? 'none' : 'auto'}>
        <SignaturePad
          ref={pad}
          height={260}
          onChange={(empty) => {
            drawn.current = null;
            setEmpty(empty);
          }}
        />
      </View>
    </FormScreen>
  );
}

const s = StyleSheet.create({
  head: { flexDirection: 'row', justifyContent: 'space-between', alignItems: 'center' },
  link: { minHeight: 44, justifyContent: 'center' },
});
