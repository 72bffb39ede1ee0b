/** Whatever runs from one play second to another, and who works on it. */
import type { PhoneSnapshot } from '../../../frames.ts';
import { BUILDINGS, TECH } from '../../ground/vocabulary.ts';
import type { BuildJob } from '../../progression/construction-crews.ts';
import type { FactoryBatch } from '../../progression/factory/rules.ts';
import { products } from '../../progression/factory/tables.ts';
import { CORPS } from '../../progression/specialists/tables.ts';
import { once, own } from './lookups.ts';
import { meter, row } from './markup.ts';
import type { Job, Phone } from './phone.ts';
import { clock, label, t } from './text.ts';

/** A running job of the seat, with the button that leads to it. */
export interface RunningTask {
  /** Markup. */
  name: string;
  job: Job;
  action: string;
  id: string;
}

export const countdown = ({ v }: Pick<Phone, 'v'>, job: Pick<Job, 'end'>): string => clock(job.end - v.time);

const progress = ({ v }: Phone, { start, end }: Job): string =>
  `<div class="time">${meter(1 - (end - v.time) / Math.max(0.01, end - start))}</div>`;

const timeOf = (phone: Phone, job: Job): string => `<span class="vr-gold">${countdown(phone, job)}</span>`;

export const jobLine = (phone: Phone, job: Job, name: string): string =>
  row(`<b>${name}</b>`, timeOf(phone, job)) + progress(phone, job);

/** All of it in one line, with what can be done about it. */
export const slimJobLine = (phone: Phone, job: Job, name: string, action: string): string =>
  `<div class="vr-slimjob"><b>${name}</b>${progress(phone, job)}${timeOf(phone, job)}${action}</div>`;

// Construction.

/** Construction jobs, one a busy crew. Hosts of older saves send a single job instead of the list. */
export const jobs = ({ m }: Pick<Phone, 'm'>): BuildJob[] => m.jobs ?? (m.job ? [m.job] : []);

export const builders = ({ m }: Phone): number => m.builders ?? 1;

export const jobFor = (phone: Phone, building: string): BuildJob | undefined =>
  jobs(phone).find((job) => job.id === building);

/** No crew is free. */
export const fullCrew = (phone: Phone): boolean => jobs(phone).length >= builders(phone);

// All of them.

export function batchName({ i, count }: FactoryBatch): string {
  const [fr, en] = products[i]!;
  return `${t(fr, en)} × ${count}`;
}

const running = once(({ me: m }: PhoneSnapshot): RunningTask[] => {
  const tasks: RunningTask[] = [];
  const add = (job: Job | null | undefined, name: string, action: string, id = '') => {
    if (job) tasks.push({ name, job, action, id });
  };
  const [batch] = m.factory.queue;
  if (batch) add(batch, batchName(batch), 'fxHome');
  for (const job of jobs({ m })) add(job, label(own(BUILDINGS, job.id)), 'building', job.id);
  for (const drill of m.drills) add(drill, label(CORPS[drill.id]), 'pgArmy');
  add(m.astrolabe.job, 'Astrolabe', 'obHome');
  add(m.prestige.job, 'Prestige', 'prRanks');
  add(m.refining, label(BUILDINGS.refinery), 'pgWorks');
  add(m.forging, 'Forge', 'pgForge');
  add(m.healing, t('Soins', 'Treatment'), 'pgClinic');
  add(m.training, t('Formation', 'Training'), 'army');
  add(m.study, label(own(TECH, m.study?.id)), 'science');
  return tasks.sort((a, b) => a.job.end - b.job.end);
});

/** Every running job, soonest end first. */
export const runningTasks = ({ v }: Phone): RunningTask[] => running(v);
