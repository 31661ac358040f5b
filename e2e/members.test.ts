import { addAccount } from '../sim/cloud/rest/accounts';
import { comeHome, newPersonBeside, until, type Person } from './app';

const kimsAccount = { account: 'kim@lumeno.example', password: 'demo1234' };

async function openLakeside(person: Person): Promise<void> {
  await person.tap('Mine', 'tab');
  await person.tap('Family management');
  await person.tap('Lakeside');
}

test('an owner invites somebody, who accepts, becomes administrator and is removed again', async () => {
  const owner = await comeHome();
  const { cloud } = owner.running;
  const kimsRights = () => cloud.home('lakeside')!.members.find(({ userName }) => userName === kimsAccount.account)?.authorities;
  addAccount(cloud.data, kimsAccount.account, kimsAccount.password, 'user');
  await openLakeside(owner);
  await owner.tap('Add member');
  await owner.find('User name', 'textbox').fill('Kim');
  await owner.find('Account', 'textbox').fill('kim@nowhere.example');
  await owner.tap('Ordinary member', 'radio');
  await owner.tap('Next Step');
  await owner.sees('user not found');
  await owner.find('Account', 'textbox').fill(kimsAccount.account);
  await owner.tap('Next Step');
  await owner.sees('Successful operation');
  expect(kimsRights()).toBeUndefined();

  const kim = await newPersonBeside(owner);
  await kim.open();
  await kim.tap('Agree and use');
  await kim.tap('Log in');
  await kim.logIn(kimsAccount);
  await kim.closePersonalVersion();
  await kim.tap('Close');
  await kim.tap('Mine', 'tab');
  await kim.tap('Accept');
  await kim.sees('Successful operation');
  await until(() => !!kimsRights(), 'Kim is a member');
  expect(kimsRights()).toEqual(['user']);
  await kim.tap('Home', 'tab');
  await kim.tap(/No network/);
  await kim.tap('Lakeside', 'radio');
  await kim.find('Ceiling lamp', 'switch').waitFor();

  await openLakeside(kim);
  await kim.tap('Add member');
  await kim.sees('Get permission');
  await kim.tap('Close');
  await kim.tap(/^Robin/);
  await kim.sees('member@lumeno.example');
  expect(await kim.find('Remove member').count()).toBe(0);

  await owner.tap(/^Kim/);
  await owner.tap(/^Family role/);
  await owner.tap('Admin', 'radio');
  await owner.sees('Successful operation');
  expect(kimsRights()).toEqual(['manage', 'user']);
  await kim.page.keyboard.press('Escape');
  await kim.find('Kim, Administrator').waitFor();
  await kim.tap('Add member');
  await kim.find('Next Step').waitFor();

  await owner.tap('Remove member');
  await owner.tap('Yes');
  await until(() => !kimsRights(), 'Kim is no member');
  await owner.find(/^Robin/).waitFor();
  await owner.find(/^Kim/).waitFor({ state: 'hidden' });
  await kim.sees('Your account no longer has access to this family');
  await kim.tap('Close');
  await kim.page.keyboard.press('Escape');
  await kim.page.keyboard.press('Escape');
  // Only visible text, as a tab that is rendered in advance contains it, too.
  await kim.page.getByText('No data').filter({ visible: true }).first().waitFor();
});
