/*
 * Declares the back end area for events and exports its address.
 */
import { backEndArea } from '#core';

export const EventsModule = backEndArea('Events');
export const EventsServiceAddress = EventsModule.address;
