import { CameraView, useCameraPermissions } from 'expo-camera';
import { useEffect } from 'react';
import { StyleSheet } from 'react-native';

export interface CodeCameraProps {
  /** The text of a code that is held before the camera; told again as long as it stays there. */
  onCode: (text: string) => void;
  /** There is no camera, or the person allows none. */
  onFailure: () => void;
}

/** Shows what the camera sees, and reads the codes in it. */
export function CodeCamera({ onCode, onFailure }: CodeCameraProps) {
  const [permission, ask] = useCameraPermissions();
  const isRefused = permission?.granted === false && !permission.canAskAgain;
  useEffect(() => {
    if (isRefused) onFailure();
    // A first refusal may be asked about again, but not by itself: until then there is no picture.
    else if (permission?.granted === false) ask().then(({ granted }) => granted || onFailure(), onFailure);
  }, [permission?.granted, isRefused, ask, onFailure]);
  if (!permission?.granted) return null;
  return <CameraView style={StyleSheet.absoluteFill} barcodeScannerSettings={{ barcodeTypes: ['qr'] }} onBarcodeScanned={({ data }) => onCode(data)} onMountError={onFailure} />;
}
