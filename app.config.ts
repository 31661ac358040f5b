import type { ExpoConfig } from 'expo/config';
import { withAndroidManifest } from 'expo/config-plugins';

const reasons = {
  NSBluetoothAlwaysUsageDescription: 'The app controls your lights, curtains and sensors over Bluetooth.',
  NSCameraUsageDescription: 'The camera reads the QR codes of shared homes and devices.',
  NSPhotoLibraryUsageDescription: 'A QR code can also be read from one of your pictures.',
  NSLocationWhenInUseUsageDescription: 'Your position gives the times of sunrise and sunset for daylight rhythms.',
  NSLocalNetworkUsageDescription: 'The app finds your home gateway on the local network.',
  NSHomeKitUsageDescription: 'The app adds your lights to your HomeKit home and controls them there.',
  NFCReaderUsageDescription: 'The phone reads and sets the output current of LED drivers by NFC.',
};

const config: ExpoConfig = {
  name: 'Lumeno',
  slug: 'lumeno',
  version: '1.0.0',
  scheme: 'lumeno',
  orientation: 'portrait',
  userInterfaceStyle: 'dark',
  backgroundColor: '#2D3746',
  icon: './app/images/brand/icon.png',
  ios: {
    bundleIdentifier: 'com.lumeno.home',
    supportsTablet: true,
    entitlements: { 'com.apple.developer.homekit': true },
    infoPlist: {
      ...reasons,
      CFBundleAllowMixedLocalizations: true,
      NSBonjourServices: ['_mqtt._tcp'],
      // The home gateway speaks plain HTTP on the LAN.
      NSAppTransportSecurity: { NSAllowsLocalNetworking: true },
    },
  },
  android: {
    package: 'com.lumeno.home',
    adaptiveIcon: { foregroundImage: './app/images/brand/icon-foreground.png', backgroundColor: '#101418' },
    permissions: [
      'BLUETOOTH', 'BLUETOOTH_ADMIN', 'BLUETOOTH_SCAN', 'BLUETOOTH_ADVERTISE', 'BLUETOOTH_CONNECT', 'ACCESS_FINE_LOCATION', 'ACCESS_COARSE_LOCATION',
      'CAMERA', 'READ_EXTERNAL_STORAGE', 'WRITE_EXTERNAL_STORAGE', 'NFC', 'ACCESS_WIFI_STATE', 'CHANGE_WIFI_MULTICAST_STATE',
    ],
  },
  locales: {
    en: { ios: reasons },
    'zh-Hans': './app/locales/zh-Hans.json',
    'zh-Hant': './app/locales/zh-Hant.json',
  },
  web: { bundler: 'metro', output: 'single', favicon: './app/images/brand/favicon.png', name: 'Lumeno', backgroundColor: '#2D3746' },
  plugins: [
    'expo-sqlite',
    ['expo-secure-store', { faceIDPermission: false }],
    'expo-localization',
    ['expo-splash-screen', { image: './app/images/brand/splash.png', imageWidth: 180, backgroundColor: '#2D3746' }],
    ['expo-camera', { cameraPermission: reasons.NSCameraUsageDescription, microphonePermission: false, recordAudioAndroid: false }],
    ['expo-image-picker', {
      photosPermission: reasons.NSPhotoLibraryUsageDescription, cameraPermission: reasons.NSCameraUsageDescription, microphonePermission: false,
    }],
    ['expo-location', {
      locationWhenInUsePermission: reasons.NSLocationWhenInUseUsageDescription,
      locationAlwaysPermission: false, locationAlwaysAndWhenInUsePermission: false, motionUsagePermission: false,
    }],
  ],
};

/** Android, too, refuses the gateway's plain HTTP otherwise. */
export default withAndroidManifest(config, manifest => {
  manifest.modResults.manifest.application![0].$['android:usesCleartextTraffic'] = 'true';
  return manifest;
});
