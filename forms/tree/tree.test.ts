/*
 * Builds whole forms from small schemas through `rootProperty` and checks what the property tree
 * reports: output, messages, keys and order of fields. Edits go through the properties themselves,
 * found by path or among `childProps`, and the tests then read the root again to see the effect on
 * the whole form. Each test creates its own forms, so none depends on another.
 */
import '@angular/localize/init';
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { JsonSchema } from '../schema/json-schema.ts';
import type { DynamicPropertyInternal } from './property.ts';
import { rootProperty } from './root.ts';

const form = (schema: JsonSchema, value?: unknown) => rootProperty({ schema, value, localeId: 'en' })!;
/** Finds a property by its indexed key path. */
function at(root: DynamicPropertyInternal, path: string): DynamicPropertyInternal {
  // Walks `childProps`, not `members`, so it also finds choices, but no property that is hidden or
  // left out.
  const all = (property: DynamicPropertyInternal): DynamicPropertyInternal[] => [
    property,
    ...property.childProps().flatMap(all),
  ];
  const found = all(root).find((property) => property.indexedKeyPath() === path);
  assert.ok(found, `no property ${path}`);
  return found;
}
const text: JsonSchema = { type: 'string' };
const fields = (properties: JsonSchema['properties'], more: JsonSchema = {}): JsonSchema => ({
  type: 'object',
  properties,
  ...more,
});
/**
 * One message for each path: if a property has several errors, the last one wins.
 */
const messages = (root: DynamicPropertyInternal) =>
  Object.fromEntries(root.validationErrors().map(({ indexedKeyPath, message }) => [indexedKeyPath, message]));

test('a form returns the value that it was given, with the edits and without members that the schema forbids', () => {
  const schema = fields({
    a: text,
    short: { type: 'string', minLength: 1 },
    n: { type: ['number', 'null'] },
    free: fields({ x: text }, { additionalProperties: true }),
    closed: fields({ x: text }),
    empty: fields({}),
    list: { type: 'array', items: fields({ x: text }) },
    whatever: {},
  });
  // `short` is dropped because an empty string breaks `minLength: 1`, while `a` may be empty. `n`
  // keeps its `null`, which its type allows. `free.y` stays thanks to `additionalProperties`, but
  // `closed.y` and `unknown` are not declared.
  const value = {
    a: '',
    short: '',
    n: null,
    free: { x: '1', y: { z: 1 } },
    closed: { y: 2, x: '1' },
    empty: {},
    list: [{ x: 'a', y: 1 }],
    whatever: [3],
    unknown: 1,
  };
  const root = form(schema, value);
  assert.deepEqual(root.output(), {
    a: '',
    n: null,
    free: { x: '1', y: { z: 1 } },
    closed: { x: '1' },
    empty: {},
    list: [{ x: 'a' }],
    whatever: [3],
  });
  at(root, 'free.x').setValue('2');
  assert.deepEqual((root.output() as typeof value).free, { x: '2', y: { z: 1 } });
  // Without `x` only the undeclared `y` is left, so the output of `closed` is a new empty record
  // and its parent omits it. `empty` stays, because it was `{}` from the start.
  at(root, 'closed.x').clearValue();
  assert.equal('closed' in (root.output() as object), false);
  assert.deepEqual(value.closed, { y: 2, x: '1' }, 'what was given stays untouched');

  const kept = { a: 'b', free: { y: 1 } };
  // `equal` compares identity here: without changes the very same object comes back, not a copy.
  assert.equal(form(schema, kept).output(), kept);
});

test('errors name their field, wherever in the schema the rule is', () => {
  const schema: JsonSchema = {
    ...fields({
      kind: text,
      count: { type: 'integer', minimum: 1 },
      link: { $ref: '#/$defs/link' },
      list: { type: 'array', minItems: 2, items: { $ref: 'short' } },
    }),
    $defs: {
      link: fields({ to: text }, { required: ['to'] }),
      short: { $id: 'short', type: 'string', maxLength: 3 },
    },
    if: { properties: { kind: { const: 'many' } }, required: ['kind'] },
    then: { properties: { count: { maximum: 9 } }, required: ['count'] },
    allOf: [{ properties: { kind: { pattern: '^[a-z]+$' } } }],
  };
  // `Many` breaks the pattern in `allOf` and also differs from `many`, so `then` doesn't apply yet
  // and `count` has no maximum. `link` is missing altogether, but its required member is still
  // reported.
  const root = form(schema, { kind: 'Many', count: 0, list: ['long'] });
  assert.deepEqual(messages(root), {
    kind: 'Invalid value',
    count: 'Must be >= 1',
    'link.to': 'Value is required',
    list: 'At least 2 items',
    'list[0]': 'Length must be < 4',
  });
  // Now the condition holds: `count` becomes required, and its maximum of 9 joins the minimum of
  // 1. The text `'12'` is stored as a number and exceeds 9.
  at(root, 'kind').setValue('many');
  at(root, 'count').setValue('12');
  assert.equal(messages(root)['count'], 'Must be >= 1 and <= 9');
  at(root, 'count').clearValue();
  assert.equal(messages(root)['count'], 'Value is required');
  assert.deepEqual(root.validationErrors().find(({ indexedKeyPath }) => indexedKeyPath === 'list[0]')?.title, [
    'List',
    '1',
  ]);
});

test('a condition changes its fields and leaves the others as they are', () => {
  const schema: JsonSchema = {
    ...fields({ mode: { type: 'string', enum: ['a', 'b'] }, name: text }),
    allOf: [
      { if: { properties: { mode: { const: 'b' } }, required: ['mode'] }, then: { properties: { extra: text } } },
      { if: { required: ['extra'], _ext_: {} }, then: { properties: { more: text } } },
    ],
  };
  // The conditions form a chain: `mode` brings `extra`, and the presence of `extra` brings `more`.
  const root = form(schema, { mode: 'b', name: 'n', extra: 'e', more: 'm' });
  const before = root.childProps();
  assert.deepEqual(
    before.map((property) => property.key()),
    ['mode', 'name', 'extra', 'more'],
  );
  // Ends the whole chain: without the first condition `extra` no longer counts, so `more` goes as
  // well.
  at(root, 'mode').setValue('a');
  assert.deepEqual(root.output(), { mode: 'a', name: 'n' });
  assert.deepEqual(root.childProps(), before.slice(0, 2));
});

test('two conditions of one field keep their own limits', () => {
  const schema: JsonSchema = {
    ...fields({ n: { type: 'number', if: { minimum: 10 }, else: { maximum: 5 } } }),
    allOf: [fields({ n: { if: { minimum: 20 }, then: { maximum: 30 } } })],
  };
  const messagesOf = (n: number) => messages(form(schema, { n }));
  // 15 lies between both conditions, so no limit applies. 7 is below 10 and gets the maximum 5,
  // and 31 is at least 20 and gets the maximum 30.
  assert.deepEqual([15, 7, 31].map(messagesOf), [{}, { n: 'Must be <= 5' }, { n: 'Must be <= 30' }]);
});

test('alternatives are chosen by the value, then by the user', () => {
  const root = form(
    {
      ...fields({ name: text }),
      oneOf: [fields({ nm: { type: 'number' } }, { required: ['nm'] }), fields({ band: text }, { required: ['band'] })],
      anyOf: [fields({ note: text }, { required: ['note'] }), fields({ site: text }, { required: ['site'] })],
      _ext_: { localize: { de: { oneOfValues: ['Wellenlänge'] }, def: {} } },
    },
    { name: 'x', band: 'C', site: 'North' },
  );
  const keys = () => root.childProps().map((property) => property.key());
  assert.deepEqual(keys(), ['_oneOfSelection_', '_anyOfSelection_', 'name', 'site', 'band']);
  const [oneOf, anyOf] = root.childProps();
  // `band` fits the second alternative of `oneOf`, hence index 1. `anyOf` has a flag for each
  // alternative, and only `site` is present.
  assert.deepEqual([oneOf!.value(), anyOf!.value()], [1, [false, true]]);
  oneOf!.setValue(0);
  anyOf!.childProps()[0]!.setValue(true);
  assert.deepEqual(keys().slice(2), ['name', 'note', 'site', 'nm']);
  assert.deepEqual([anyOf!.canAddItem(), anyOf!.childProps()[0]!.canRemove()], [false, false]);
  // `band` is gone because its alternative is no longer chosen. `nm` and `note` are shown but have
  // no value yet.
  assert.deepEqual(root.output(), { name: 'x', site: 'North' });
});

test('members from pattern properties are edited as a list of names and values', () => {
  const schema = fields({ name: text }, { patternProperties: { '^x-': { type: 'number' }, '^y-': text } });
  const root = form(schema, { name: 'n', 'x-a': 1, other: 1 });
  const list = at(root, '_patternProperties_');
  assert.equal(list.title(), 'Custom fields');
  assert.deepEqual(list.value(), [{ key: 'x-a', value: 1 }]);
  list.addItem();
  const key = at(root, '_patternProperties_[1].key');
  // The new pair has no name, so the record can't hold it and the output stays the same. Only the
  // list knows it and reports the missing key.
  assert.deepEqual(
    [root.output(), messages(root)],
    [{ name: 'n', 'x-a': 1 }, { '_patternProperties_[1].key': 'Value is required' }],
  );
  key.setValue('y-b');
  at(root, '_patternProperties_[1].value').setValue('two');
  assert.deepEqual(root.output(), { name: 'n', 'x-a': 1, 'y-b': 'two' });
  list.childProps()[0]!.remove();
  assert.deepEqual(root.output(), { name: 'n', 'y-b': 'two' });
});

test('entries of a list keep their identity when others are removed or moved', () => {
  const root = form(fields({ list: { type: 'array', maxItems: 4, items: { type: 'number', default: 5 } } }), {
    list: [1, 2, 3],
  });
  const list = at(root, 'list');
  const [one, two, three] = list.childProps();
  list.addItem();
  assert.deepEqual([list.value(), list.canAddItem()], [[1, 2, 3, 5], false]);
  assert.throws(() => form({ type: 'array' }).addItem(), /Unable to find schema for array item at index 0/);
  // Targets outside the list end at its edges: 99 gives `[1, 2, 5, 3]`, then -5 moves the 2 to the
  // front.
  three!.move(99);
  two!.move(-5);
  assert.deepEqual(
    [list.value(), list.childProps().slice(0, 2)],
    [
      [2, 1, 5, 3],
      [two, one],
    ],
  );
  list.childProps()[0]!.remove();
  // Removing the 2 leaves `[1, 5, 3]`. The kept properties take new indexes, so a later `setValue`
  // on `three` must reach index 2 and not its old place.
  assert.deepEqual([one!.key(), one!.value(), three!.indexedKeyPath()], [0, 1, 'list[2]']);
  three!.setValue(7);
  list.childProps()[1]!.remove();
  assert.deepEqual([root.output(), three!.key()], [{ list: [1, 7] }, 1]);
  // An emptied list that isn't required is removed from the record, so the output has no `list:
  // []`.
  list.clearValue();
  assert.deepEqual(root.output(), {});
});

test('shows only what neither the schema nor the host hides', () => {
  const schema = fields(
    { a: fields({ b: text, c: text }), x: text, y: text, z: text },
    { _ext_: { uiShow: ['z', 'y', 'a'], uiHide: ['y'] } },
  );
  const isHidden = (_: JsonSchema, path: string, context: unknown) => path === context;
  const root = rootProperty({
    schema,
    localeId: 'en',
    includePaths: ['a.b', 'y', 'z'],
    context: 'z',
    propertyHooks: { isHidden },
  })!;
  // Each other field fails one rule: `x` is not in `includePaths`, `y` is in `uiHide`, and the
  // hook hides `z`. `a` stays because the included path `a.b` lies inside it.
  assert.deepEqual(
    root.childProps().map((property) => property.key()),
    ['a'],
  );
  assert.deepEqual(
    at(root, 'a')
      .childProps()
      .map((property) => property.key()),
    ['b'],
  );
});

test('damaged schemas and values leave the rest of a form usable', (t) => {
  const warned = t.mock.method(console, 'warn', () => {});
  const schema: JsonSchema = {
    ...fields({
      name: text,
      gone: { $ref: '#/$defs/none' },
      tree: { $ref: '#/$defs/tree' },
      bad: { type: 'string', pattern: '(' },
      list: { type: 'array' },
    }),
    $defs: { tree: fields({ name: text, inner: { $ref: '#/$defs/tree' } }) },
  };
  // `JSON.parse` makes `__proto__` an ordinary own member, whereas an object literal would set the
  // prototype.
  const value = JSON.parse('{ "name": "n", "list": "none", "tree": { "inner": { "a": 1 } }, "__proto__": { "a": 1 } }');
  const root = form({ ...schema, additionalProperties: true }, value);
  assert.equal(at(root, 'tree.inner').type(), undefined);
  assert.equal(warned.mock.callCount(), 2);
  at(root, 'name').setValue('m');
  // The brackets create an own member named `__proto__`. `list` keeps its text although the schema
  // wants an array.
  assert.deepEqual(root.output(), { ...value, name: 'm', ['__proto__']: { a: 1 } });
  // A write that reached `Object.prototype` would make `a` appear on this unrelated object.
  assert.equal(({} as { a?: number }).a, undefined);
});
