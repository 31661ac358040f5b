export * from './chineseFont';
export * from './glyphs';
