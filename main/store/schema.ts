import type { DatabaseSync } from 'node:sqlite';
import { column } from './selector.ts';

/** Each step brings the file from the version of its position to the next. Steps are only ever added. */
const migrations: readonly string[] = [
  `CREATE TABLE doc (key INTEGER PRIMARY KEY, id TEXT NOT NULL UNIQUE, rev TEXT NOT NULL,
     body TEXT); -- NULL: the document was removed
   CREATE TABLE attachment (doc INTEGER NOT NULL, name TEXT NOT NULL, type TEXT NOT NULL, size INTEGER NOT NULL,
     data BLOB NOT NULL, UNIQUE (doc, name));
   CREATE TABLE derived (doc INTEGER PRIMARY KEY, value TEXT NOT NULL);`,
];

export function prepareSchema(db: DatabaseSync): void {
  // Before the first table, or it has no effect.
  db.exec('PRAGMA auto_vacuum = INCREMENTAL; PRAGMA journal_mode = WAL;');
  const version = Number(db.prepare('PRAGMA user_version').get()?.['user_version']);
  if (version > migrations.length) throw new Error('The database was written by a newer version of the program.');
  for (const [at, step] of migrations.entries()) {
    if (at >= version) db.exec(`BEGIN IMMEDIATE; ${step} PRAGMA user_version = ${at + 1}; COMMIT;`);
  }
}

export function createIndexes(db: DatabaseSync, indexes: readonly (readonly string[])[]): void {
  for (const fields of indexes) {
    db.exec(`CREATE INDEX IF NOT EXISTS "by_${fields.join('_')}" ON doc (${fields.map(column).join(', ')})`);
  }
}
