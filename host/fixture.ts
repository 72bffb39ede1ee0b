/** A phone without a screen, for the host's tests and its load test. */
import Database from 'better-sqlite3';
import { join } from 'node:path';
import WebSocket from 'ws';
import { varrowReceiver, type PhoneSnapshot } from '../classic/frames.ts';
import { DATABASE } from './store/backup.ts';

export interface TestPhone {
  socket: WebSocket;
  /** The latest snapshot that passes the test, now or later. */
  until(test: (snapshot: PhoneSnapshot) => unknown): Promise<PhoneSnapshot>;
  send(record: unknown): void;
  /** Why the host ended the link: a text of `varrowError`, else the close code. */
  ended: Promise<string | number>;
}

export const profile = (name: string, digit: string, create = true) => ({ name, key: digit.repeat(64), create });

export function testPhone(port: number, first: unknown): TestPhone {
  const socket = new WebSocket(`ws://localhost:${port}/classic/socket`, { origin: `http://localhost:${port}` });
  const send = (record: unknown) => socket.send(JSON.stringify(record));
  const receive = varrowReceiver(() => send({ type: 'resync' }));
  const waiting = new Set<(snapshot: PhoneSnapshot) => void>();
  let last: PhoneSnapshot | undefined;

  socket.on('open', () => send(first));
  const ended = new Promise<string | number>((resolve) => {
    socket.on('close', resolve);
    socket.on('message', (data) => {
      const packet = JSON.parse(String(data));
      if (packet.varrowError) return resolve(packet.varrowError);
      if (!packet.varrowFrame) return;
      last = receive(packet);
      if (last) for (const look of [...waiting]) look(last);
    });
  });
  socket.on('error', () => {});

  return {
    socket,
    send,
    ended,
    until: (test) =>
      new Promise((resolve) => {
        const look = (snapshot: PhoneSnapshot) => {
          if (!test(snapshot)) return;
          waiting.delete(look);
          resolve(snapshot);
        };
        waiting.add(look);
        if (last) look(last);
      }),
  };
}

/** When a campaign was last stored in this folder, ms; a host may be using it. */
export function lastSaved(data: string): number {
  const db = new Database(join(data, DATABASE), { readonly: true });
  try {
    return Number(db.prepare('SELECT max(saved) FROM campaigns').pluck().get());
  } finally {
    db.close();
  }
}
