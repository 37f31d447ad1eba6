import type { LogCommand } from './logCommand';

/** A log file on the phone about the course of a workout, for developers. There is one logger for each file. */
export class FileLogger {
  constructor(private readonly path: string) {}

  write(message: string, now = new Date()): void {
    this.writeLine(`${formatLogTime(now)}: ${message}`);
  }

  /** Writes without the time, for files that code reads. */
  writeLine(line: string): void {
    if (loggers.get(this.path) !== this) return;
    send({ kind: 'append', path: this.path, line });
  }
}

const loggers = new Map<string, FileLogger>();

export function openFileLogger(path: string): FileLogger {
  const logger = loggers.get(path) ?? new FileLogger(path);
  loggers.set(path, logger);
  return logger;
}

/**
 * Deletes all logs at a log-out, since they tell where the user was. Existing loggers write nothing from then on: open
 * a new one.
 */
export async function forgetLogs(): Promise<void> {
  loggers.clear();
  send({ kind: 'forget' });
}

/** Deletes one log, together with what it is about. */
export function forgetLog(path: string): void {
  loggers.delete(path);
  send({ kind: 'forget', path });
}

/** "2026-03-05", also the name of the log file of that day. */
export function formatLogDate(time: Date): string {
  return [pad(time.getFullYear(), 4), pad(time.getMonth() + 1), pad(time.getDate())].join('-');
}

export function formatLogTime(time: Date): string {
  const clock = [time.getHours(), time.getMinutes(), time.getSeconds()].map((part) => pad(part));
  return `${formatLogDate(time)} ${clock.join(':')}`;
}

const pad = (number: number, width = 2) => String(number).padStart(width, '0');

let writer: Worker | undefined;

function send(command: LogCommand): void {
  writer ??= new Worker(new URL('./logWriter.ts', import.meta.url), { type: 'module' });
  writer.postMessage(command);
}
