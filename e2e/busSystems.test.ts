import { newPerson, until } from './app';

const HOLD_MS = 900;

test('a bus system set up by hand switches its relays, and a channel stays in its new room', async () => {
  const person = await newPerson();
  await person.tryVirtually();
  const type = (name: string, text: string) => person.page.getByLabel(name, { exact: true }).last().fill(text);
  /** A reload ends the virtual experience. */
  const comeAgain = async () => {
    await person.reload();
    await person.tap('Virtual experience');
    await person.tap('Bus system');
  };
  const relays = person.running.world.busGateways[0].state.modules[0].values;

  await person.openRoute('BusSystem', {});
  await person.tap('Add bus system');
  await type('Please enter a name', 'Garage');
  await person.tap('Confirm');
  await person.tap('Garage');
  await person.tap('Gateway');
  await type('Gateway name', 'Cabinet');
  await type('Gateway ID', '1');
  await type('Gateway IP address', '192.168.1.70');
  await person.tap('Done');
  await person.tap('Add module');
  await person.tap('Relay module', 'menuitem');
  await person.tap('Relay module');
  await type('Relay ID', '1');
  await person.tap('Done');
  await person.seesNoMore('Relay settings');

  await comeAgain();
  await person.tap('Light2', 'switch');
  await until(() => relays[1] === 1, 'the relay closes');
  await person.find('Light2', 'switch').click({ delay: HOLD_MS });
  await person.tap('Edit', 'menuitem');
  await type('Name', 'Bench');
  await type('New Room', 'Workshop');
  await person.tap('Confirm');
  await person.tap('Workshop', 'tab');
  await person.find('Bench', 'switch').waitFor();

  await comeAgain();
  await person.page.getByRole('switch', { name: 'Bench', exact: true, checked: true }).waitFor();
});
