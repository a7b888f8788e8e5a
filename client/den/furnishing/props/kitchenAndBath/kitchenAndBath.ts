import type { PropFamily } from '../../toolkit/propToolkit.ts';
import { bathroom } from './bathroom.ts';
import { kitchen } from './kitchen.ts';

/** Kitchen and bathroom. */
export const kitchenAndBath: PropFamily = tools => ({ ...kitchen(tools), ...bathroom(tools) });
