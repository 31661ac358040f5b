import { scanFromURLAsync } from 'expo-camera';
import { launchImageLibraryAsync } from 'expo-image-picker';

/** What the code on a picture says that the person takes from the phone's library: empty without one on it, undefined without a picture. */
export async function pickCode(): Promise<string | undefined> {
  const { assets } = await launchImageLibraryAsync({ mediaTypes: ['images'] });
  if (!assets?.length) return undefined;
  const [code] = await scanFromURLAsync(assets[0].uri, ['qr', 'ean13']);
  return code?.data ?? '';
}
