import { useEffect, useState } from 'react';
import { Image, type StyleProp, type ViewStyle } from 'react-native';

type Props = { uri: string; headers?: Record<string, string>; contain?: boolean; style?: StyleProp<ViewStyle> };

/** Browsers send no headers of ours with a picture, so a picture that needs some is fetched first. */
export function RemoteImage({ uri, headers, contain, style }: Props) {
  const [fetched, setFetched] = useState<string | null>(null);
  const sent = JSON.stringify(headers);
  useEffect(() => {
    if (!sent) return;
    const over = new AbortController();
    let address = '';
    fetch(uri, { headers: JSON.parse(sent), signal: over.signal })
      .then(async (response) => {
        if (!response.ok) return;
        address = URL.createObjectURL(await response.blob());
        setFetched(address);
      })
      .catch(() => {}); // the place stays empty
    return () => {
      over.abort();
      setFetched(null);
      URL.revokeObjectURL(address);
    };
  }, [uri, sent]);
  const shown = sent ? fetched : uri;
  return (
    shown && (
      <Image
        source={{ uri: shown }}
        resizeMode={contain ? 'contain' : 'cover'}
        style={[{ flex: 1 }, style as object]}
      />
    )
  );
}
