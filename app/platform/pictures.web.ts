import { launchImageLibraryAsync } from 'expo-image-picker';
import { openCodeReader } from './codeReader';

/** A file chooser stands in for the library. */
export async function pickCode(): Promise<string | undefined> {
  const { assets } = await launchImageLibraryAsync({ mediaTypes: ['images'] });
  const picture = assets?.[0];
  if (!picture?.file) return undefined;
  URL.revokeObjectURL(picture.uri);
  const reader = await openCodeReader('qr_code', 'ean_13');
  const [code] = await reader.detect(picture.file);
  return code?.rawValue ?? '';
}
