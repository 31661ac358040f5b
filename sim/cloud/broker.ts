import { Aedes, type AuthenticateError } from 'aedes';
import { ServerOpCode, fromCloud, AppOpCode, toCloud, type CloudCmdMessage } from '../../app/cloud/MqttClientUtil/cloudFrames';
import type { Installation } from '../installation';
import { MqttListener } from '../mqttListener';
import type { MeshRelay } from '../relay';
import type { Change, Cloud } from './rest/cloud';

const NOT_AUTHORIZED = 5;

interface CommandMessage extends CloudCmdMessage {
  token: string;
  homeUid: string;
}

/** Returns the server's opcode for a frame with the same kind of address. */
const replyOpCode = (opCode: number): number => (opCode === AppOpCode.BLUETOOTH ? ServerOpCode.BLUETOOTH : ServerOpCode.VIRTUAL);

export interface CloudBroker {
  /** Home gateways attach to it. */
  broker: Aedes;
  /** Tests shut it to simulate a broker that is down. */
  door: MqttListener;
  /** False simulates homes without internet: the cloud then reaches no gateway. */
  reachesGateways: boolean;
}

/** The cloud's MQTT broker: by WebSocket at the installation's `/mqtt`, by TCP on a port of its own. */
export async function startCloudBroker(installation: Installation, cloud: Cloud, mesh: MeshRelay): Promise<CloudBroker> {
  const { data } = cloud;

  const homeOf = (token: string | undefined, uid: string) => {
    const name = token && data.sessions[token];
    const home = cloud.home(uid);
    return home?.members.some(({ userName }) => userName === name) ? home : undefined;
  };
  const sessions = new WeakMap<object, string>();

  const broker = await Aedes.createBroker({
    authenticate(client, username, _password, done) {
      if (username && data.sessions[username]) {
        sessions.set(client, username);
        return done(null, true);
      }
      installation.record('mqtt', 'refused');
      done(Object.assign(new Error('Not authorized'), { returnCode: NOT_AUTHORIZED }) as AuthenticateError, null);
    },
    /** Only members may publish to a home's gateway. Commands carry their own token, which is checked when they arrive. */
    authorizePublish(client, { topic }, done) {
      const uid = /^server\/([^/]+)/.exec(topic)?.[1];
      const isAllowed = !client || (uid === undefined ? !topic.startsWith('server2app/') : homeOf(sessions.get(client), uid) !== undefined);
      if (!isAllowed) installation.record('mqtt', `publish refused ${topic}`);
      done(isAllowed ? null : new Error('Not authorized'));
    },
    /** Only members may subscribe to a home's topics. */
    authorizeSubscribe(client, subscription, done) {
      const uid = /^(?:server2app\/(?:event|homeEvent)|server)\/([^/]+)/.exec(subscription.topic)?.[1] ?? '';
      const isMember = homeOf(sessions.get(client), uid) !== undefined;
      installation.record('mqtt', `${isMember ? 'subscribe' : 'subscription refused'} ${subscription.topic}`);
      done(null, isMember ? subscription : null);
    },
    /** A notice isn't sent back to the client whose request caused it. */
    authorizeForward(client, packet) {
      return writers.get(packet.payload.toString()) === sessions.get(client) ? null : packet;
    },
  });

  const publish = (topic: string, message: object) =>
    broker.publish({ cmd: 'publish', topic, payload: JSON.stringify(message), qos: 0, retain: false, dup: false }, () => {});

  const tellCount = (uid: string) => {
    const meshNum = (link.reachesGateways ? cloud.home(uid)!.meshes : []).reduce((sum, { meshId }) => sum + mesh.deviceCount(meshId), 0);
    publish(`server2app/event/${uid}`, { opCode: ServerOpCode.COUNT, meshNum });
  };

  function receiveCommand({ token, homeUid, cmd, opCode }: CommandMessage): void {
    const home = homeOf(token, homeUid);
    installation.record('mqtt', 'app2server/cmd', { homeUid, cmd, opCode });
    if (!home) return;
    if (opCode === AppOpCode.ASK_COUNT) return tellCount(homeUid);
    if (!link.reachesGateways) return;
    const frame = fromCloud({ opCode: replyOpCode(opCode), cmd });
    for (const { meshId } of home.meshes) if (frame) mesh.receiveFrame(frame, meshId);
  }

  broker.on('publish', ({ topic, payload }, client) => {
    if (!client) return;
    if (topic === 'app2server/cmd') void installation.handle('mqtt', () => receiveCommand(JSON.parse(payload.toString()) as CommandMessage));
    else installation.record('mqtt', topic, payload.toString());
  });

  mesh.onFrame((frame, meshId) => {
    if (!link.reachesGateways) return;
    const { opCode, cmd } = toCloud(frame);
    const message = { opCode: replyOpCode(opCode), cmd };
    for (const { uid, meshes } of data.homes) {
      if (meshes.some(own => own.meshId === meshId)) publish(`server2app/event/${uid}`, message);
    }
  });

  /** Session token of the client that caused a notice, by the notice's text. Deleted once the notice is sent. */
  const writers = new Map<string, string>();
  let noticeNumber = 0;
  cloud.onChange(({ writer, ...change }: Change) => {
    const payload = JSON.stringify({ ...change, notice: ++noticeNumber });
    writers.set(payload, writer);
    broker.publish({ cmd: 'publish', topic: `server2app/homeEvent/${change.homeUid}`, payload, qos: 0, retain: false, dup: false }, () => {
      writers.delete(payload);
    });
  });

  const door = new MqttListener(broker);
  const link: CloudBroker = { broker, door, reachesGateways: true };
  installation.webSocket('/mqtt', door.upgrade);
  await door.listen();
  installation.onStop(() => door.stop());
  return link;
}
