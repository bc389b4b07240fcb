import { validate, type SchemaPath } from '@angular/forms/signals';

/** Takes a function that says what is wrong with a text, and nothing when it can be saved. */
export const textRule = (path: SchemaPath<string>, check: (text: string) => string | undefined) =>
  validate(path, ({ value }) => {
    const message = check(value());
    return message === undefined ? undefined : { kind: 'text', message };
  });
