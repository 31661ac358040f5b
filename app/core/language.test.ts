import { AppGlobals } from './AppGlobals';
import { applyLanguage } from './language';
import { MessageCatalog } from './MessageCatalog';

test('a language number changes the texts, the kept ones included', () => {
  applyLanguage('3');
  expect(MessageCatalog.t('bottom1')).toBe('首頁');
  expect(AppGlobals.LOADING_TIPS[0]).toBe('請稍候');
  expect(AppGlobals.DEMO_NET_NAME).toBe('虛擬體驗');

  applyLanguage(2);
  expect(AppGlobals.LOADING_TIPS[0]).toBe('Please wait');
  expect(AppGlobals.LOADING_TIPS).toHaveLength(11);
});

test.each([0, '0', '', '4', 'en'])('%p is no language and changes none', stored => {
  applyLanguage(1);
  applyLanguage(stored);
  expect(MessageCatalog.locale).toBe('zh-Hans-US');
});
