import { comeHome, until } from './app';

const CEILING_LAMP = 'C8:2B:03:E9:00:02';
const MONDAY_MORNING = new Date(2026, 0, 5, 7, 5);

test('a timer is switched at home and from afar, runs its lamp, and is deleted once the gateway agrees', async () => {
  const person = await comeHome();
  const { installation, lan, world } = person.running;
  const gateway = lan.gateways.get('lakeside')!;
  const { scenes } = gateway.services;
  const action = { time: 0, type: 'single', target: `${CEILING_LAMP.replaceAll(':', '')}0001`, action: 'level', parameter: [65535], transitionTime: 0 };
  scenes.document = {
    advancedScene: [{ id: 0, name: 'Good morning', actionLoopCounter: 0, actionRoundEndTime: 5000, actions: [action] }],
    schedule: [{ onoff: true, id: 0, name: 'Good morning', dateType: 'week', date: [1, 2, 3, 4, 5], hour: 7, minute: 5, sceneID: 0 }],
    devices: [],
  };
  const isOn = (wanted: boolean) => until(() => scenes.document.schedule[0].onoff === wanted, `the gateway's timer is ${wanted ? 'on' : 'off'}`);

  await person.tap('Mine', 'tab');
  await person.tap('Automation scene');
  await person.sees('Level100%');
  await person.tap('Good morning', 'switch');
  await isOn(false);
  // The phone leaves the LAN.
  await person.context.route(`**://127.0.0.1:${lan.ports['9090']}/**`, request => request.abort());
  await person.tap('Good morning', 'switch');
  await isOn(true);
  gateway.runTimers(MONDAY_MORNING);
  expect(world.device(CEILING_LAMP).units[0].state.level).toBe(65535);

  const remove = async () => {
    await person.tap('Good morning:Working day 7:05');
    await person.tap('Confirm');
  };
  await person.tap('Delete');
  installation.faults.push({ route: 'POST /lan/lakeside/9090/scene/config', kind: 'error', times: 1 });
  await remove();
  await person.sees('Operation failed');
  expect(scenes.document.schedule).toHaveLength(1);
  await remove();
  await person.sees('Successful operation');
  await person.seesNoMore('Good morning:Working day 7:05');
  expect(scenes.document.schedule).toEqual([]);
});
