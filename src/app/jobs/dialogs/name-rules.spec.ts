import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { form } from '@angular/forms/signals';
import type { JobType } from '#bridge/jobs';
import { nameRules } from './name-rules.ts';

const named = (name: string, type: JobType) =>
  TestBed.runInInjectionContext(() => form(signal(name), (path) => nameRules(path, type)))();
const isRight = (name: string, type: JobType) => named(name, type).valid();

it.each([
  ['Ring-7', true, true],
  ['Ærø 7.', true, true],
  ['a_b-c', true, true],
  ['R', false, true],
  ['.R7', false, true],
  [' R7', false, false],
  ['R7 ', false, false],
  ['Łódź', false, false],
  ['A/B', false, false],
  ['', false, false],
  ['x'.repeat(50), true, true],
  ['x'.repeat(51), false, false],
])('"%s" names a job: %s, a template: %s', (name, isJob, isTemplate) => {
  expect([isRight(name, 'JOB'), isRight(name, 'TEMPLATE')]).toEqual([isJob, isTemplate]);
});

it.each([
  ['.R7', 'Begin with a letter or digit.'],
  ['R7 ', 'Remove the space at the end.'],
  ['A/B', 'Work Order ID can include only letters, digits, spaces and . _ -'],
  ['R', 'Enter at least 2 characters.'],
])('says what is wrong with "%s"', (name, message) => {
  expect(named(name, 'JOB').errors()).toEqual([expect.objectContaining({ message })]);
});
