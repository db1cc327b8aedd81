import { InjectionToken } from '@angular/core';

export interface SoundPlayer {
  /** Plays the file at `url` once. Never fails: browsers may refuse to play without a touch. */
  play(url: string): Promise<void>;
}

export const SOUND_PLAYER = new InjectionToken<SoundPlayer>('SoundPlayer', {
  factory: () => ({ play: (url) => new Audio(url).play().catch(() => undefined) }),
});
