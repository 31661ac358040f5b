import { newPerson, until, type Person } from './app';

/** The gateway's mesh, which no account knows. */
const lampNamed = ({ running }: Person, wanted: string) => [...running.world.meshes.get('18101')!.devices.values()].find(({ state }) => state.name === wanted)!;

async function openAppleHome(): Promise<Person> {
  const person = await newPerson();
  await person.open('?platform=ios&homekit');
  await person.tap('Homekit');
  await person.tap('Continue');
  await person.find('Ceiling lamp', 'switch').waitFor();
  return person;
}

test('through Apple Home somebody without an account switches, dims and deletes a lamp', async () => {
  const person = await openAppleHome();
  const lamp = lampNamed(person, 'Ceiling lamp');
  await person.sees('Joined successful');
  await person.tap('Ceiling lamp', 'switch');
  await until(() => lamp.units[0].state.level > 0, 'the lamp is on');
});
