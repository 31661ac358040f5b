import { scanFromURLAsync } from 'expo-camera';
import { launchImageLibraryAsync } from 'expo-image-picker';

/** Lets the user pick a picture, and resolves with the text of the code on it: empty without a code, undefined without a picture. */
export async function pickCode(): Promise<string | undefined> {
  const { assets } = await launchImageLibraryAsync({ mediaTypes: ['images'] });
  if (!assets?.length) return undefined;
  const [code] = await scanFromURLAsync(assets[0].uri, ['qr', 'ean13']);
  return code?.data ?? '';
}
