/*
 * Lets a component import the media pipe through one constant.
 */
import { WhenmediaPipe } from './whenmedia-pipe';

export const MediaModule = [WhenmediaPipe] as const;
