import { comeHome, newPerson } from './app';

test('another language shows on every page at once, in the virtual home\'s names too, and stays', async () => {
  const person = await newPerson();
  await person.tryVirtually();
  await person.tap('Light', 'tab');
  await person.sees('Living room');
  await person.tap('Mine', 'tab');
  await person.tap('Setting');
  await person.tap('Language, English');
  await person.tap('Chinese traditional', 'radio');
  await person.tap('Confirm');
  await person.find('語言, 繁體中文').waitFor();
  await person.page.goBack();
  await person.find('關於我們').waitFor();
  await person.tap('燈光', 'tab');
  await person.sees('客廳');
  await person.reload();
  await person.find('虛擬體驗').waitFor();
});

test('a new app version is offered and downloaded with its progress, and stays marked after a reload', async () => {
  const person = await comeHome({ paceMs: 300 });
  await person.tap('Mine', 'tab');
  await person.tap('About us');
  await person.tap('New Version');
  await person.sees('No need to update');
  person.running.catalogue.appUpgrade = { exists: true, downloadUrl: 'https://lumeno.example/app', force: false, major: 1, minor: 3, revision: 0 };
  await person.tap('New Version');
  await person.tap('New Version Update');
  await person.find(/^New Version Update\(\d+%\)$/).waitFor();
  await person.find('New Version Update').waitFor();
  await person.reload();
  await person.tap('Mine', 'tab');
  await person.tap('About us');
  await person.find('New Version Update').waitFor();

  await person.page.goBack();
  await person.tap('Help center');
  const pages = person.page.frameLocator('iframe');
  await pages.getByRole('link', { name: 'Privacy Policy' }).click();
  await pages.getByRole('heading', { name: 'Privacy Policy' }).waitFor();
  await person.tap('Back');
  await pages.getByRole('heading', { name: 'Help center' }).waitFor();
  await pages.getByRole('link', { name: 'Privacy Policy' }).click();
  await pages.getByRole('heading', { name: 'Privacy Policy' }).waitFor();
  await person.page.evaluate(() => history.back());
  await pages.getByRole('heading', { name: 'Help center' }).waitFor();
  await person.tap('Back');
  await person.find('About us').waitFor();
});
