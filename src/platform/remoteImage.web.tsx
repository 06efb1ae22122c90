import { useEffect, useState } from 'react';
import { Image, type StyleProp, type ViewStyle } from 'react-native';

type Props = { uri: string; headers?: Record<string, string>; contain?: boolean; style?: StyleProp<ViewStyle> };

/** Browsers send no headers of ours with a picture, so such a picture is fetched first. */
export function RemoteImage({ uri, headers, contain, style }: Props) {
  const [loaded, setLoaded] = useState<string | null>(null);
  const sent = JSON.stringify(headers ?? null);
  useEffect(() => {
    let over = false;
    let address: string | null = null;
    fetch(uri, { headers: JSON.parse(sent) ?? undefined })
      .then((response) => (response.ok ? response.blob() : null))
      .then((data) => {
        if (!data || over) return;
        address = URL.createObjectURL(data);
        setLoaded(address);
      })
      .catch(() => {}); // the place stays empty
    return () => {
      over = true;
      setLoaded(null);
      if (address) URL.revokeObjectURL(address);
    };
  }, [uri, sent]);
  return (
    loaded && (
      <Image
        source={{ uri: loaded }}
        resizeMode={contain ? 'contain' : 'cover'}
        style={[{ flex: 1 }, style as object]}
      />
    )
  );
}
