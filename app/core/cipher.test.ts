import { gcm } from '@noble/ciphers/aes';
import { bytesToHex, utf8ToBytes } from '@noble/ciphers/utils';
import { seal, unseal } from './cipher';

const key = new Uint8Array(32).fill(7);
const nonce = new Uint8Array(12).fill(9);

test('a text can only be decrypted with its key, including one encrypted with the former cipher', () => {
  const text = 'password of the mesh 网络';
  const former = bytesToHex(nonce) + bytesToHex(gcm(key, nonce).encrypt(utf8ToBytes(text)));
  for (const sealed of [seal(text, key), former]) {
    expect(unseal(sealed, key)).toBe(text);
    expect(unseal(sealed, new Uint8Array(32))).toBeUndefined();
    expect(unseal(sealed.slice(0, -2), key)).toBeUndefined();
  }
  expect(unseal('0', key)).toBeUndefined();
});
