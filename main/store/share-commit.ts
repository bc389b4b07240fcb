import type { DatabaseSync } from 'node:sqlite';

export type Outcome<T> = { value: T } | { error: unknown };

/** Does several pieces of work in the transaction under way. One that throws takes back what it has written itself. */
export function shareCommit<Transaction extends { written: unknown[] }, T>(
  db: DatabaseSync,
  transaction: Transaction,
  works: readonly ((transaction: Transaction) => T)[],
): Outcome<T>[] {
  return works.map((work) => {
    const before = transaction.written.length;
    db.exec('SAVEPOINT work');
    try {
      const value = work(transaction);
      db.exec('RELEASE work');
      return { value };
    } catch (error) {
      if (!db.isTransaction) throw error; // a full disk makes SQLite take back the whole transaction
      db.exec('ROLLBACK TO work; RELEASE work');
      transaction.written.length = before;
      return { error };
    }
  });
}
