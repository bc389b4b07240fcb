import { validate, type SchemaPath } from '@angular/forms/signals';

/** Validates a text with a function that returns what is wrong, or undefined when the text can be saved. */
export const textRule = (path: SchemaPath<string>, check: (text: string) => string | undefined) =>
  validate(path, ({ value }) => {
    const message = check(value());
    return message === undefined ? undefined : { kind: 'text', message };
  });
