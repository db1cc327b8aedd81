import { existsSync } from 'node:fs';
import { chromium } from '@playwright/test';
import { findChromium } from './chromium.mjs';
import { installPackages } from './install-packages.mjs';
import { runTool } from './run.mjs';

/** Installs a Chromium for the browser tests, unless there is one. */
export async function installChromium() {
  if (findChromium() || existsSync(chromium.executablePath())) return { ok: true, output: '' };
  console.log('Installing Chromium …');
  try {
    // The system's package also brings the libraries that a browser needs.
    installPackages('chromium-headless-shell');
    return { ok: true, output: '' };
  } catch (error) {
    console.log(`The system's package is not to be had (${error.message}).`);
  }
  return runTool('playwright', ['install', 'chromium']);
}
