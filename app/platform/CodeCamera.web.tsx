import { createElement, useEffect, useRef } from 'react';
import type { CodeCameraProps } from './CodeCamera';

interface CodeReader {
  detect(picture: HTMLVideoElement): Promise<{ rawValue: string }[]>;
}

const LOOK_MS = 250;

/** Not every browser reads codes; whoever has one that doesn't types them in. */
const readerOf = (): CodeReader | undefined => {
  const { BarcodeDetector } = globalThis as { BarcodeDetector?: new (options: { formats: string[] }) => CodeReader };
  return BarcodeDetector && new BarcodeDetector({ formats: ['qr_code'] });
};

export function CodeCamera({ onCode, onFailure }: CodeCameraProps) {
  const video = useRef<HTMLVideoElement>(null);
  const told = useRef({ onCode, onFailure });
  useEffect(() => {
    told.current = { onCode, onFailure };
  });

  useEffect(() => {
    let stream: MediaStream | undefined;
    let next: ReturnType<typeof setTimeout>;
    let isOver = false;
    const reader = readerOf();

    async function watch(): Promise<void> {
      const codes = await reader!.detect(video.current!).catch(() => []);
      if (isOver) return;
      for (const { rawValue } of codes) told.current.onCode(rawValue);
      next = setTimeout(() => void watch(), LOOK_MS);
    }
    async function open(): Promise<void> {
      if (!reader) throw new Error('no reader');
      stream = await navigator.mediaDevices.getUserMedia({ video: { facingMode: 'environment' } });
      if (isOver) return close();
      video.current!.srcObject = stream;
      await video.current!.play();
      await watch();
    }
    const close = () => stream?.getTracks().forEach(track => track.stop());
    open().catch(() => isOver || told.current.onFailure());
    return () => {
      isOver = true;
      clearTimeout(next);
      close();
    };
  }, []);

  return createElement('video', { ref: video, muted: true, playsInline: true, style: { position: 'absolute', width: '100%', height: '100%', objectFit: 'cover' } });
}
