/*
 * Builds one pet and its species, then shows them in cards, meters, labels and a generated poster.
 * Variants spread the base pet and override a few fields, so a change to it shows up in several
 * examples. The poster is the one asynchronous case: it's made after mounting and then displayed
 * as an image.
 */
import { create } from '@bufbuild/protobuf';
import { useEffect, useState } from 'react';
import { PetAssetsSchema } from '#/proto/gen/pet_pb';
import { MyPetCard } from '#/together/pet/home/MyPetCard';
import { makePetPoster } from '#/together/pet/profile/poster/sharePetPoster';
import { StrokedTitleText } from '#/together/pet/profile/StrokedTitleText';
import { PetExperienceBar } from '#/together/pet/shared/PetExperienceBar';
import { PetLevelLabel } from '#/together/pet/shared/PetLevelLabel';
import { PetVitalityIndicator } from '#/together/pet/shared/PetVitalityIndicator';
import type { MyPetView, PetSpeciesView } from '#/together/pet/shared/petViews';
import { AppImage } from '#/widgets/image/AppImage';
import { showTextToast } from '#/widgets/toast/toasts';

/**
 * The names are paths below the pictures folder without their extension, so element/grass becomes
 * /pictures/element/grass.svg on the page's own origin.
 */
const drawing = (name: string) => `${location.origin}/pictures/${name}.svg`;

const species: PetSpeciesView = {
  speciesId: 3,
  name: '茶团团',
  elementName: '草',
  elementIconUrl: drawing('element/grass'),
  elementColor: 'springgreen',
  rarity: 1,
  favoriteFoods: [
    { foodTypeId: 'apple', name: '苹果', iconUrl: drawing('food/apple') },
    { foodTypeId: 'strawberry', name: '草莓', iconUrl: drawing('food/strawberry') },
  ],
  story: '',
  biography: '',
  assets: create(PetAssetsSchema, {
    portraitNormal: drawing('pet/teapuff-portraitNormal'),
    portraitSad: drawing('pet/teapuff-portraitSad'),
    portraitHappy: drawing('pet/teapuff-portraitHappy'),
    pictureOnMap: drawing('pet/teapuff-pictureOnMap'),
    backgroundOfAnimatedPortrait: drawing('pet/teapuff-backgroundOfAnimatedPortrait'),
  }),
  isCollected: true,
  origin: '龙井村',
};

/**
 * The numbers are stored twice, once inside acquaintanceText and once as durationNumber and
 * kilometres. Keep 96 days and 19 kilometres the same in both places.
 */
const pet: MyPetView = {
  petId: '1',
  species,
  nickname: '一小团',
  acquaintanceText: '相识96天 陪你运动19公里',
  level: 2,
  experience: 90,
  experienceToNextLevel: 150,
  vitality: 5,
  isNew: false,
  isOwned: true,
  isEquipped: true,
  durationNumber: '96',
  durationUnit: '天',
  kilometres: '19',
  portraitUrl: '',
};

const greet = () => showTextToast('你好呀');

/**
 * The image has no source until the poster is ready.
 */
function Poster({ pet, owner }: { pet: MyPetView; owner: string }) {
  const [url, setUrl] = useState<string>();
  // React compares pet by identity, so a caller that built a new object on each render would have
  // the poster made again each time. The constants in this module avoid that.
  useEffect(() => {
    makePetPoster(pet, owner).then((poster) => setUrl(URL.createObjectURL(poster)));
  }, [pet, owner]);
  return <AppImage src={url} width={300} height={400} />;
}

/**
 * Only the nickname and the separate numbers change here. The acquaintanceText is still that of
 * the base pet and says 96 days.
 */
const oldFriend = {
  ...pet,
  nickname: '茶山上的团子',
  durationNumber: '1288',
  kilometres: '12045',
};

/**
 * An experienceToNextLevel of 0 stands for the unknown level in the second card, a case where a
 * plain division would fail to give a proportion. The bars get 90 of 150, three fifths, in both
 * looks.
 */
export const examples = {
  'MyPetCard: carried and happy': <MyPetCard pet={pet} onOpen={greet} />,
  'MyPetCard: new, hungry, with a long name, of an unknown level': (
    <MyPetCard
      pet={{
        ...pet,
        nickname: '一只名字特别特别长的茶团团',
        acquaintanceText: '相识1288天 陪你运动12045公里',
        isNew: true,
        vitality: 0,
        experienceToNextLevel: 0,
      }}
      onOpen={greet}
    />
  ),
  'PetVitalityIndicator: 0, 1, 3 and 5': [0, 1, 3, 5].map((value) => (
    <PetVitalityIndicator key={value} value={value} starSize={24} />
  )),
  'PetVitalityIndicator before a meal': (
    <PetVitalityIndicator value={2} preview={4} starSize={28} />
  ),
  'PetExperienceBar in both looks': (['petProfile', 'myPetList'] as const).map((look) => (
    <PetExperienceBar key={look} look={look} experience={90} experienceToNextLevel={150} />
  )),
  PetLevelLabel: <PetLevelLabel level={12} size={20} />,
  StrokedTitleText: <StrokedTitleText text="龙井村" />,
  makePetPoster: <Poster pet={pet} owner="林小满" />,
  'makePetPoster, with long names and ways': (
    <Poster pet={oldFriend} owner="每天都要爬一次宝石山看日出的人" />
  ),
};
