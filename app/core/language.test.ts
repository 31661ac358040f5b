import { AppGlobals } from './AppGlobals';
import { ConfigStore } from './ConfigStore';
import { applyLanguage, chooseLanguage } from './language';
import { MessageCatalog } from './MessageCatalog';

test('choosing a language changes all texts, including those in global lists, and is stored', async () => {
  await chooseLanguage(3);
  expect(MessageCatalog.t('bottom1')).toBe('首頁');
  expect(AppGlobals.LOADING_TIPS[0]).toBe('請稍候');
  expect(AppGlobals.DEMO_NET_NAME).toBe('虛擬體驗');
  expect(AppGlobals.SAVE_SCENE.map(({ name }) => name)).toEqual(['全開', '全關']);
  expect(ConfigStore.getValue('language')).toBe('3');

  applyLanguage(2);
  expect(AppGlobals.LOADING_TIPS[0]).toBe('Please wait');
  expect(AppGlobals.LOADING_TIPS).toHaveLength(11);
});

test('the old language stays while the texts of the new one cannot be fetched', async () => {
  applyLanguage(2);
  ConfigStore.putValue('language', '2');
  const load = jest.spyOn(MessageCatalog, 'load').mockRejectedValue(new Error('offline'));
  await expect(chooseLanguage(1)).rejects.toThrow('offline');
  expect([MessageCatalog.locale, ConfigStore.getValue('language')]).toEqual(['en-US', '2']);
  load.mockRestore();
});

test('the language chosen last wins, even if the texts of an earlier one arrive later', async () => {
  let arrive = () => {};
  const load = jest.spyOn(MessageCatalog, 'load').mockReturnValueOnce(new Promise(resolve => (arrive = resolve)));
  const first = chooseLanguage(1);
  await chooseLanguage(2);
  arrive();
  await first;
  expect([MessageCatalog.locale, ConfigStore.getValue('language')]).toEqual(['en-US', '2']);
  load.mockRestore();
});

test.each([0, '0', '', '4', 'en'])('the invalid language %p is ignored', stored => {
  applyLanguage(1);
  applyLanguage(stored);
  expect(MessageCatalog.locale).toBe('zh-Hans-US');
});
