/*
 * Supplies the style elements that pose or animate a pet. The selectors are the class names that
 * joint gives to the parts in figure.ts, and each part turns around the origin set there, so
 * renaming a class has to happen in both files. An animated transform replaces that of the posture
 * instead of adding to it, which is why the sad head's keyframes contain a shift and a tilt of
 * their own.
 */
import type { Mood } from './figure.ts';

/** The posture of each mood, without animations. */
const poses: Record<Mood, string> = {
  normal: '',
  sad: '.head{transform:translateY(5px)rotate(3deg)}.ear{transform:rotate(-20deg)}.tail{transform:rotate(5deg)}',
  happy:
    '.head{transform:rotate(-3deg)}.ear{transform:rotate(5deg)}.arm{transform:rotate(58deg)}.wing{transform:rotate(28deg)}.eyes{opacity:0}',
};

/**
 * The body's origin is on the ground at 250, so it stretches upwards and the feet stay put.
 */
const breathing =
  '.breath{animation:breath 1.6s ease-in-out infinite alternate}@keyframes breath{to{transform:scaleY(1.025)}}';
/**
 * The eyes close and open within the last 7% of 4.2 seconds, about 0.3 seconds.
 */
const blinking =
  '.eyes{animation:blink 4.2s infinite}@keyframes blink{0%,93%,100%{transform:none}96%{transform:scaleY(.15)}}';

/**
 * In the happy mood, look and joy must keep the same duration and steps: open eyes show for two
 * seconds, then laughing eyes for two. This needs a figure drawn with isMoving, which contains
 * both pairs.
 */
const motions: Record<Mood, string> = {
  normal: `${breathing}${blinking}
.head{animation:nod 1.6s ease-in-out infinite alternate}@keyframes nod{from{transform:translateY(1px)}to{transform:translateY(-2px)rotate(1.5deg)}}
.ear{animation:twitch 5.3s infinite}@keyframes twitch{0%,78%,90%,100%{transform:none}81%,87%{transform:rotate(-11deg)}84%{transform:rotate(3deg)}}
.lamp{animation:swing 1.3s ease-in-out infinite alternate}@keyframes swing{from{transform:rotate(-9deg)}to{transform:rotate(9deg)}}
.tail{animation:wag 1.9s ease-in-out infinite alternate}@keyframes wag{from{transform:rotate(-4deg)}to{transform:rotate(5deg)}}`,
  sad: `${breathing}${blinking}
.head{animation:sink 2.6s ease-in-out infinite alternate}@keyframes sink{from{transform:translateY(4px)rotate(3deg)}to{transform:translateY(7px)rotate(1deg)}}
.tear{animation:fall 2.6s ease-in infinite}@keyframes fall{0%{transform:scale(0)}35%{transform:none;opacity:1}80%,100%{transform:translateY(26px);opacity:0}}`,
  happy: `.hop{animation:hop .5s cubic-bezier(.3,.6,.5,1) infinite alternate}@keyframes hop{0%{transform:scale(1.04,.95)}25%{transform:none}100%{transform:translateY(-13px)scale(.985,1.015)}}
.arm{animation:cheer .5s ease-in-out infinite alternate}@keyframes cheer{from{transform:rotate(46deg)}to{transform:rotate(74deg)}}
.wing{animation:beat .25s ease-in-out infinite alternate}@keyframes beat{from{transform:rotate(10deg)}to{transform:rotate(36deg)}}
.ear{animation:flap .5s ease-in-out infinite alternate}@keyframes flap{from{transform:rotate(8deg)}to{transform:rotate(-7deg)}}
.tail{animation:wag .25s ease-in-out infinite alternate}@keyframes wag{from{transform:rotate(-8deg)}to{transform:rotate(8deg)}}
.eyes{animation:look 4s steps(1) infinite}@keyframes look{0%{opacity:1}50%,100%{opacity:0}}
.laugh{animation:joy 4s steps(1) infinite}@keyframes joy{0%{opacity:0}50%,100%{opacity:1}}`,
};

/**
 * The normal mood has no posture, so its style element is empty.
 */
export const holdPose = (mood: Mood) => `<style>${poses[mood]}</style>`;

/** Animates only transforms and opacity. With reduced motion, the picture shows the posture. */
export const letMove = (mood: Mood) =>
  `<style>${poses[mood]}@media (prefers-reduced-motion:no-preference){${motions[mood]}}</style>`;
