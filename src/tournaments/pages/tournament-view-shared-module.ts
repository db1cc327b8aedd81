import { NotificationBlockComponent, SegmentBarComponent } from '#ui';

/** What the pages of a tournament and of one of its players both draw with. */
export const TournamentViewSharedModule = [
  NotificationBlockComponent,
  SegmentBarComponent,
] as const;
