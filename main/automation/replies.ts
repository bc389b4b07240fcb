import type { IncomingMessage, ServerResponse } from 'node:http';
import { pipeline } from 'node:stream/promises';
import { isRecord } from '#kit/values/is-record';

/** The answer of a route. */
export interface Reply {
  status: number;
  /** An object is sent as JSON. A long body is given as parts of JSON text, which are sent one by one. */
  body: object | AsyncIterable<string>;
}

export const ok = (body: object): Reply => ({ status: 200, body });
export const refused = (status: number, error: string): Reply => ({ status, body: { error } });
export const notFound = refused(404, 'Not found');
export const notAllowed = refused(405, 'Method not allowed');

export async function send(response: ServerResponse, { status, body }: Reply): Promise<void> {
  // `JSON.stringify` fails when the body is too large. No head has been written by then, so the caller gets an error.
  const text = Symbol.asyncIterator in body ? body : JSON.stringify(body);
  response.writeHead(status, { 'Content-Type': 'application/json' });
  if (typeof text === 'string') response.end(text);
  else await pipeline(text, response);
}

export async function readBody(request: IncomingMessage): Promise<string> {
  const parts: Buffer[] = [];
  for await (const part of request) parts.push(part as Buffer);
  return Buffer.concat(parts).toString('utf8');
}

type Fields = Readonly<Record<string, unknown>>;
export const fieldsOf = (value: unknown): Fields => (isRecord(value) ? value : {});

/** Reads the JSON of a request and passes it to `work`. When `work` fails, the reply has the message of the error. */
export async function withBody(request: IncomingMessage, work: (fields: Fields) => Promise<Reply>): Promise<Reply> {
  if (request.method !== 'POST') return notAllowed;
  const text = await readBody(request);
  let body: unknown;
  try {
    body = JSON.parse(text);
  } catch {
    return refused(400, 'Invalid JSON');
  }
  return withFailures(() => work(fieldsOf(body)));
}

export async function withFailures(work: () => Promise<Reply>): Promise<Reply> {
  try {
    return await work();
  } catch (error) {
    return refused(500, error instanceof Error ? error.message : String(error));
  }
}
