import { InjectionToken } from '@angular/core';

export interface ReportedError {
  name: string;
  message?: string;
  stack?: string;
  data?: unknown;
}

export interface CrashReport {
  error: ReportedError;
  extra?: Record<string, unknown>;
  user?: { id: string; email?: string; username?: string; segment?: string };
  contexts: Record<string, object>;
  tags: Record<string, string>;
}

/** Sends a report to the service at "https://key@host/project". */
export type CrashReporter = (address: string, report: CrashReport) => Promise<void>;

const SECRET = /token|password|authorization/i;

/** Serializes a thrown value, which may be circular or carry an account with its token. */
function toJson(report: object): string {
  const seen = new WeakSet<object>();
  return JSON.stringify(report, (key, value: unknown) => {
    if (SECRET.test(key)) return '[hidden]';
    if (typeof value === 'bigint') return String(value);
    if (typeof value !== 'object' || !value) return value;
    if (seen.has(value)) return '[repeated]';
    seen.add(value);
    if (!(value instanceof Error)) return value;
    return { ...value, name: value.name, message: value.message, stack: value.stack };
  });
}

/** Posts without `HttpClient`: a report must get out even when that is what broke. */
async function postReport(address: string, report: CrashReport): Promise<void> {
  const { origin, pathname, username: key } = new URL(address);
  const { name, message, stack } = report.error;
  const body = toJson({ ...report, error: { name, message, stack }, time: new Date() });
  await fetch(`${origin}${pathname}?key=${key}`, { method: 'POST', body, credentials: 'omit' });
}

export const CRASH_REPORTER = new InjectionToken<CrashReporter>('CRASH_REPORTER', {
  factory: () => postReport,
});
