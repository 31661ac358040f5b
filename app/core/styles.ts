import { StyleSheet } from 'react-native';
import { isIos } from '../platform/os';

const line = '#787878';
const faintLine = '#78787880';

/** Styles that many screens share. The theme's colours override those here. */
export const Top = StyleSheet.create({
  container: { flex: 1 },
  imgBg: { width: '100%', height: '100%' },
  containerNoData: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  noDataTxt: { fontSize: 20, textAlign: 'center', color: '#ffffff', margin: 10 },
  txtTitle: { color: '#ffffff', fontSize: 17, textAlign: 'center' },

  itemLine: { height: 1, marginLeft: 10, backgroundColor: faintLine },
  itemLine1: { height: 1, marginHorizontal: 10, backgroundColor: faintLine },
  widthLine: { height: 1, backgroundColor: line },
  heightLine: { width: 1, backgroundColor: line },

  modalBg: { backgroundColor: '#000000', marginHorizontal: 25, borderRadius: 10 },
  modalTxt: { color: '#ffffff', fontSize: 15, padding: 15, textAlign: 'center' },
  modalTxt1: { color: '#ffffff', fontSize: 14, padding: isIos ? 12 : 10, textAlign: 'center' },
  modalImg: { alignSelf: 'center', marginLeft: 10 },

  input: { flex: 1, color: '#ffffff', textAlign: 'center', marginLeft: 15, paddingVertical: 10 },
  img: { alignSelf: 'center' },
  imgLeftBack: { width: 17, height: 17, alignSelf: 'center' },
  imgRightArrow: { width: 9, height: 17, marginRight: 15, alignSelf: 'center' },
  imgRightArrow1: { width: 9, height: 17, alignSelf: 'center' },
  nextImg: { marginRight: 15, alignSelf: 'center' },
  lightImg: { marginRight: 10, alignSelf: 'center' },
  curtainLightImg: { marginRight: 10, alignSelf: 'center' },
  curtainImg: { margin: 10, alignSelf: 'center' },

  tipsBg: { flex: 1, backgroundColor: '#000000', opacity: 0.8 },
  tipsView: { flexDirection: 'row', padding: 10, position: 'absolute', right: 0, bottom: 0 },
  tipsTxt: { fontSize: 15, paddingVertical: 10, paddingLeft: 20 },
  iosTop: { height: 15 },
  iosPlusTop: { height: 40 },
});
