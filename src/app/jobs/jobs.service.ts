import { InjectionToken } from '@angular/core';
import { workOrders } from './work-orders.ts';

const jobs = () => ({ jobs: workOrders('JOB'), templates: workOrders('TEMPLATE') });
export type JobsService = ReturnType<typeof jobs>;
/** Jobs, and the templates that they are made from. */
export const JobsService = new InjectionToken('JobsService', { factory: jobs });
