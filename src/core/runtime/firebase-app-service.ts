import { Service } from '@angular/core';
import type { FirebaseApp } from 'firebase/app';
import { Environment } from '../config';

/** Starts the web app of the cloud identity and push service, once and only when asked. */
@Service()
export class FirebaseAppService {
  private app?: Promise<FirebaseApp>;

  /** False when this build has no cloud project: nothing of the service is loaded then. */
  isConfigured(): boolean {
    return !!Environment.firebase.apiKey;
  }

  async ready(): Promise<void> {
    if (this.isConfigured()) await this.getApp();
  }

  async getApp(): Promise<FirebaseApp> {
    if (!this.isConfigured()) throw new Error('This build has no cloud project.');
    this.app ??= import('firebase/app').then(
      ({ initializeApp }) => initializeApp(Environment.firebase),
      (error: unknown) => {
        this.app = undefined;
        throw error;
      },
    );
    return this.app;
  }
}
