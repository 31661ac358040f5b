import { mqttSubscribe, mqttUnsubscribe } from './operations';

/** The names of the brokers' topics, and the start and end of a home's own. */
export const MqttUtil = {
  /** Followed by the home's uid. Frames and device counts of its mesh. */
  REMOTE_TOPIC: 'server2app/event/',
  /** Followed by the home's uid. Changes that others make to its records. */
  HOME_TOPIC: 'server2app/homeEvent/',

  MULTI_SEND_TOPIC: '/home/rx',
  MULTI_TOPIC1: '/mesh/#',
  MULTI_TOPIC2: '/home/tx',

  startRemoteTopic(uid: string): void {
    mqttSubscribe(MqttUtil.REMOTE_TOPIC + uid);
  },

  closeRemoteTopic(uid: string): void {
    mqttUnsubscribe(MqttUtil.REMOTE_TOPIC + uid);
  },

  startHomeTopic(uid: string): void {
    mqttSubscribe(MqttUtil.HOME_TOPIC + uid);
    MqttUtil.startServerTopic(uid);
  },

  closeHomeTopic(uid: string): void {
    mqttUnsubscribe(MqttUtil.HOME_TOPIC + uid);
    MqttUtil.closeServerTopic(uid);
  },

  /** Answers of the home gateway to requests through the cloud. */
  startServerTopic(uid: string): void {
    mqttSubscribe(serverTopic(uid, 'TX'));
  },

  closeServerTopic(uid: string): void {
    mqttUnsubscribe(serverTopic(uid, 'TX'));
  },
};

export const serverTopic = (uid: string, direction: 'RX' | 'TX'): string => `server/${uid}/${direction}`;
