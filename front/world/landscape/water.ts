/** Where the world has water. */
import { isWet, surveyed } from '../../../shared/drawing/continent.ts';
import { isSea } from '../../../shared/drawing/shores.ts';
import { lightArt } from './preferences.ts';

const SIDE = 500;

/** Whether anybody knows where water is: not before the picture is there, nor where plain ground was asked for. */
export const waterKnown = (): boolean => !lightArt() && surveyed();

/** At a point in map units. False until the picture is there. */
export const isWater = (x: number, y: number): boolean => isWet(x / SIDE, y / SIDE) || isSea(x, y);
