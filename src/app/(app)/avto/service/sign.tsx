import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Field } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { SignatureField, type SignatureHandle } from '@/ui/signature';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { avtoErr } from '@/workspaces/avto/errors';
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
  const record = useRecord(null, { stays: true, errorText: avtoErr });
  const pad = useRef<SignatureHandle>(null);
  const [signer, setSigner] = useState(name);
  const [isEmpty, setEmpty] = useState(true);
  const send = async () => {
    const drawn = await pad.current?.toFile();
    if (drawn) await uploadSignature({ order, name: signer.trim() }, drawn);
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
      <SignatureField
        label={t('svcA.customer_signature')}
        clear={t('svcA.clear')}
        height={260}
        pad={pad}
        onChange={setEmpty}
      />
    </FormScreen>
  );
}
