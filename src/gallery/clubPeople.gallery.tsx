/*
 * Shows the parts of a screen for managing club members: the add panel, the list heading, person
 * rows and their skeleton. The heading works on a list view model whose page is fixed, while the
 * rows are drawn directly from three sample people.
 */
import { create } from '@bufbuild/protobuf';
import { AddPanel } from '#/club/shared/managed/AddPanel';
import { ManagedListHeading } from '#/club/shared/managed/ManagedListHeading';
import { ManagedListViewModel } from '#/club/shared/managed/ManagedListViewModel';
import { ClubPeopleSkeleton, ClubPersonRow } from '#/club/shared/people/ClubPersonRow';
import { GenderOfPeltra, UserBaseProfileSchema } from '#/proto/gen/peltra/person_pb';
import { PillButton } from '#/widgets/controls/PillButton';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { pictures } from './samples';

const { GENDER_FEMALE, GENDER_MALE, GENDER_UNSPECIFIED } = GenderOfPeltra;

/**
 * The three cover a short name with a picture, a long name without one, and a person with no name,
 * picture or stated gender.
 */
const people = [
  { id: 'u1', nickname: '山里的小满', gender: GENDER_FEMALE, avatarUrl: pictures.face },
  { id: 'u2', nickname: '名字特别特别长的一位徒步爱好者', gender: GENDER_MALE, avatarUrl: '' },
  { id: 'u3', nickname: '', gender: GENDER_UNSPECIFIED, avatarUrl: '' },
].map((person) => create(UserBaseProfileSchema, person));

/**
 * The page claims a total of 3000 while holding a single item, which gives the heading's model a
 * large count without building that many people.
 */
class SampleList extends ManagedListViewModel<string> {
  protected async fetchPage() {
    return { items: ['小满'], nextCursor: '', total: 3000 };
  }
}

function Heading() {
  const model = usePageViewModel(() => new SampleList('c1'));
  return <ManagedListHeading title="已添加的成员" model={model} />;
}

/**
 * Both row examples map the same people, keyed by id. The first passes text as children, the
 * second passes a button as actions and no children.
 */
export const examples = {
  AddPanel: <AddPanel tip="Tips：管理俱乐部成员~" action="邀请成员加入" onAdd={() => {}} />,
  'ManagedListHeading, which switches to editing and back': <Heading />,
  ClubPersonRow: people.map((person) => (
    <ClubPersonRow key={person.id} person={person}>
      会弹吉他
    </ClubPersonRow>
  )),
  'ClubPersonRow while the list is edited': people.map((person) => (
    <ClubPersonRow
      key={person.id}
      person={person}
      actions={
        <PillButton size="small" tone="plain">
          移出
        </PillButton>
      }
    />
  )),
  ClubPeopleSkeleton: <ClubPeopleSkeleton />,
};
