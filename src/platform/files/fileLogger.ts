import type { LogOrder } from './logOrder';

/**
 * What happens during a workout, as texts on the phone, so that it can be followed afterwards. Each file
 * has one logger for as long as the app runs.
 */
export class FileLogger {
  constructor(private readonly path: string) {}

  write(message: string, now = new Date()): void {
    this.writeLine(`${formatLogTime(now)}: ${message}`);
  }

  /** Without the time, for files that something else reads. */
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
 * Logs tell where somebody was: they don't stay for the next person. What is still running for the last
 * one writes no more; whoever starts anew opens a logger anew.
 */
export async function forgetLogs(): Promise<void> {
  loggers.clear();
  send({ kind: 'forget' });
}

/** For what a file tells of something that is deleted. */
export function forgetLog(path: string): void {
  loggers.delete(path);
  send({ kind: 'forget', path });
}

/** "2026-03-05", also the name of the day's file. */
export function formatLogDate(time: Date): string {
  return [pad(time.getFullYear(), 4), pad(time.getMonth() + 1), pad(time.getDate())].join('-');
}

export function formatLogTime(time: Date): string {
  const clock = [time.getHours(), time.getMinutes(), time.getSeconds()].map((part) => pad(part));
  return `${formatLogDate(time)} ${clock.join(':')}`;
}

const pad = (number: number, width = 2) => String(number).padStart(width, '0');

let writer: Worker | undefined;

function send(order: LogOrder): void {
  writer ??= new Worker(new URL('./logWriter.ts', import.meta.url), { type: 'module' });
  writer.postMessage(order);
}
