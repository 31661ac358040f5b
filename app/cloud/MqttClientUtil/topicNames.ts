export const topicNames = {
  /** Followed by the home's uid. Frames and device counts of its mesh. */
  REMOTE_TOPIC: 'server2app/event/',
  /** Followed by the home's uid. Changes that others make to its records. */
  HOME_TOPIC: 'server2app/homeEvent/',

  MULTI_SEND_TOPIC: '/home/rx',
  MULTI_TOPIC1: '/mesh/#',
  MULTI_TOPIC2: '/home/tx',
};

export const serverTopic = (uid: string, direction: 'RX' | 'TX'): string => `server/${uid}/${direction}`;
