/*
 * Builds a table of ready-made map markers, keyed by the heading each is shown under. Markers that
 * react to taps sit inside a Selection, which owns their selected state and hands it down through
 * a render function. The route label, track ends and person markers get fixed props and hold no
 * state here.
 */
import { type ReactNode, useState } from 'react';
import {
  PhotoMarker,
  PointMarker,
  RouteLabel,
  TrackEnd,
} from '#/together/route/shared/map/routeMarkers';
import { PersonMarker } from '#/widgets/map/people/PersonMarker';
import { pictures } from './samples';

interface SelectionProps {
  /**
   * A function rather than an element, so that the marker can spread isSelected and onTap among
   * its own props.
   */
  children: (state: { isSelected: boolean; onTap: () => void }) => ReactNode;
}

/**
 * Each use has its own state, so a tap on one marker leaves the others as they are. The first tap
 * turns false into true, the next one turns it back.
 */
function Selection({ children }: SelectionProps) {
  const [isSelected, setIsSelected] = useState(false);
  return children({ isSelected, onTap: () => setIsSelected(!isSelected) });
}

export const examples: Record<string, ReactNode> = {
  PhotoMarker: (
    <Selection>
      {(state) => <PhotoMarker photoUrl={pictures.wide} label="这里可以接水" {...state} />}
    </Selection>
  ),
  PointMarker: <Selection>{(state) => <PointMarker name="林海亭" hasName {...state} />}</Selection>,
  'PointMarker without room for its name': (
    <Selection>{(state) => <PointMarker name="林海亭" hasName={false} {...state} />}</Selection>
  ),
  'PointMarker with a long name': (
    <Selection>
      {(state) => <PointMarker name="溪边第九个石墩子旁的小卖部" hasName {...state} />}
    </Selection>
  ),
  RouteLabel: <RouteLabel title="九溪十八涧 · 踩着溪水去龙井" lengthMetres={12345} />,
  TrackEnd: (
    <>
      <TrackEnd kind="start" />
      <TrackEnd kind="end" />
    </>
  ),
  PersonMarker: <PersonMarker name="山野小林" avatarUrl={pictures.face} nearness="1.2km" />,
  'PersonMarker, of the own team and on the way': (
    <PersonMarker
      name="山野小林"
      avatarUrl={pictures.face}
      nearness="320m"
      speed="5km/h"
      isMate
      othersCount={12}
    />
  ),
  'PersonMarker, nobody knows how far away': (
    <PersonMarker name="名字很长的一位山友" avatarUrl="" nearness={undefined} />
  ),
};
