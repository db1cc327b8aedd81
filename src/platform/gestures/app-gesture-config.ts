export class AppGestureConfig {
  static readonly PRESS_TIME = 500;
  /** How far a finger may wander, in pixels, and still be pressing. */
  static readonly PRESS_THRESHOLD = 12;
  /** How long after a press its click is still expected. */
  static readonly TAP_INTERVAL = 300;
  static readonly SWIPE_DISTANCE = 60;
  /** Pixels a millisecond. */
  static readonly SWIPE_SPEED = 0.3;
}
