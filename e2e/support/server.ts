import { TestBackend } from '#backend/testing';

export type Server = TestBackend;

/** Starts the local back end on a free port, with a data folder of its own, serving one build. */
export function startServer(
  appDir: string,
  settings: Record<string, string> = {},
): Promise<Server> {
  return TestBackend.start({ settings: { APP_DIR: appDir, ...settings } });
}
