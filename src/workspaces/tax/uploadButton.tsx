import { Button } from '@/ui/button';
import { ErrorLine } from '@/ui/errorLine';
import { useImport } from '@/ui/useImport';
import { useStay } from '@/ui/useStay';
import { taxErr } from './errors';

type Props<R> = {
  label: string;
  path: string;
  /** The report shows what the file has changed, also when no answer came. */
  reload: () => unknown;
  onDone: (answer: R) => void;
};

/** Picks a file for a report and sends it at once. One without an answer goes out again only when the user says so. */
export const UploadButton = <R,>(props: Props<R>) => <Upload key={props.path} {...props} />; // a failure is that of its month

function Upload<R>({ label, path, reload, onDone }: Props<R>) {
  const { busy, error, choose, upload } = useImport<R>(taxErr);
  useStay(busy);
  const send = async () => {
    const file = await choose();
    if (!file) return;
    const done = await upload(path, file);
    await reload();
    if (done) onDone(done.answer);
  };
  return (
    <>
      <Button label={label} icon="upload" busy={busy} onPress={send} />
      {error && <ErrorLine text={error} />}
    </>
  );
}
