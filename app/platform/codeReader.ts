import program from 'zxing-wasm/reader/zxing_reader.wasm';

/** Reads codes in a browser. */
export interface CodeReader {
  detect(picture: Blob | HTMLVideoElement): Promise<{ rawValue: string }[]>;
}

type Format = 'qr_code' | 'ean_13';

interface BrowserReader {
  new (options: { formats: Format[] }): CodeReader;
  getSupportedFormats(): Promise<string[]>;
}

/** Returns the browser's own reader if it knows all these formats, which is rare, and a library's otherwise. */
export async function openCodeReader(...formats: Format[]): Promise<CodeReader> {
  const { BarcodeDetector: Own } = globalThis as { BarcodeDetector?: BrowserReader };
  const known = (await Own?.getSupportedFormats().catch(() => undefined)) ?? [];
  if (Own && formats.every(format => known.includes(format))) return new Own({ formats });
  const { BarcodeDetector, prepareZXingModule } = await import('barcode-detector/ponyfill');
  prepareZXingModule({ overrides: { locateFile: () => program } });
  return new BarcodeDetector({ formats });
}
