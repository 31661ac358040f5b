/**
 * Every phone in the home hears the devices' answers, but only the user who sent the request should see the
 * result.
 */

type Answer = 'button' | 'closing' | 'reset';

/** Timeout for an answer; a busy mesh is slow. */
const ANSWER_MS = 60_000;

/** When each answer was requested. Several buttons may be written in one go. */
const asked = new Map<string, number[]>();

/** Call this when sending the request. */
export function expectAnswer(answer: Answer, btAddr: string): void {
  const key = `${answer} ${btAddr}`;
  asked.set(key, [...(asked.get(key) ?? []), Date.now()]);
}

/** Whether the answer belongs to a request from this phone. Each request counts once. */
export function takeAnswer(answer: Answer, btAddr: string): boolean {
  const key = `${answer} ${btAddr}`;
  const [own, ...others] = (asked.get(key) ?? []).filter(sentAt => Date.now() - sentAt < ANSWER_MS);
  if (others.length) asked.set(key, others);
  else asked.delete(key);
  return own !== undefined;
}
