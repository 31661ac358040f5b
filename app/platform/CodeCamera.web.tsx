import { createElement, useEffect, useRef } from 'react';
import type { CodeCameraProps } from './CodeCamera';
import { openCodeReader, type CodeReader } from './codeReader';

const LOOK_MS = 250;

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

    async function watch(reader: CodeReader): Promise<void> {
      if (isOver) return;
      const codes = await reader.detect(video.current!).catch(() => []);
      if (isOver) return;
      for (const { rawValue } of codes) told.current.onCode(rawValue);
      next = setTimeout(() => void watch(reader), LOOK_MS);
    }
    async function open(): Promise<void> {
      stream = await navigator.mediaDevices.getUserMedia({ video: { facingMode: 'environment' } });
      if (isOver) return close();
      video.current!.srcObject = stream;
      await video.current!.play();
      await watch(await openCodeReader('qr_code'));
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
