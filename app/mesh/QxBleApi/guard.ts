import { isDemo } from '../../core/conditions';
import { phoneCalls } from './phoneCalls';
import type { CallName } from './types';

const isEmptyAddress = (value: unknown) => value === '' || (Array.isArray(value) && value.length === 0);

/** Blocks mesh calls in demo mode, and calls to an empty address, which means that the device was not found. */
export function mayPass(name: CallName, values: readonly unknown[]): boolean {
  return name in phoneCalls || (!isDemo() && !isEmptyAddress(values[0]));
}
