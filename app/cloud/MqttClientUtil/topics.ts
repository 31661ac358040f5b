import { mqttSubscribe, mqttUnsubscribe, reloadMissedChanges } from './operations';
import { serverTopic, topicNames } from './topicNames';

/** The names of the brokers' topics, and the start and end of a home's own. */
export const MqttUtil = {
  ...topicNames,

  startRemoteTopic(uid: string): void {
    mqttSubscribe(topicNames.REMOTE_TOPIC + uid);
  },

  closeRemoteTopic(uid: string): void {
    mqttUnsubscribe(topicNames.REMOTE_TOPIC + uid);
  },

  startHomeTopic(uid: string): void {
    mqttSubscribe(topicNames.HOME_TOPIC + uid);
    MqttUtil.startServerTopic(uid);
  },

  closeHomeTopic(uid: string): void {
    mqttUnsubscribe(topicNames.HOME_TOPIC + uid);
    MqttUtil.closeServerTopic(uid);
  },

  /** Subscribes again after the phone was away from the home, and loads what it has missed. */
  resumeHomeTopic(uid: string): void {
    MqttUtil.startHomeTopic(uid);
    reloadMissedChanges();
  },

  /** Answers of the home gateway to requests through the cloud. */
  startServerTopic(uid: string): void {
    mqttSubscribe(serverTopic(uid, 'TX'));
  },

  closeServerTopic(uid: string): void {
    mqttUnsubscribe(serverTopic(uid, 'TX'));
  },
};
