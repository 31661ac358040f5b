import { CameraView, useCameraPermissions } from 'expo-camera';
import { useEffect } from 'react';
import { StyleSheet } from 'react-native';

export interface CodeCameraProps {
  /** Called with the text of a code in front of the camera, repeatedly while it stays there. */
  onCode: (text: string) => void;
  /** There is no camera, or the user denies access to it. */
  onFailure: () => void;
}

/** Shows what the camera sees, and reads the codes in it. */
export function CodeCamera({ onCode, onFailure }: CodeCameraProps) {
  const [permission, ask] = useCameraPermissions();
  const isRefused = permission?.granted === false && !permission.canAskAgain;
  useEffect(() => {
    if (isRefused) onFailure();
    // The app may ask again after a first refusal, but only when the camera is opened again. Until then this is a failure too.
    else if (permission?.granted === false) ask().then(({ granted }) => granted || onFailure(), onFailure);
  }, [permission?.granted, isRefused, ask, onFailure]);
  if (!permission?.granted) return null;
  return <CameraView style={StyleSheet.absoluteFill} barcodeScannerSettings={{ barcodeTypes: ['qr'] }} onBarcodeScanned={({ data }) => onCode(data)} onMountError={onFailure} />;
}
