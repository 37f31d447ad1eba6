import 'fake-indexeddb/auto';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { peltraClient, routeClient } from '#/data/clients';
import { requestContext } from '#/data/requestContext';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { emptyCurrentLocation } from '#/platform/location/currentLocation';
import { locationProvider } from '#/platform/location/locationProvider';
import { newMediaItem } from '#/platform/media/mediaItem';
import { CommentTargetType } from '#/proto/gen/peltra/comment_pb';
import { clearServices, registerService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import type { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { logIn, sendFile } from '../../../../../sandbox/testClient';
import { provideSandbox } from '../../../../../sandbox/testSandbox';
import { MaintainRouteModel } from '../../maintain/MaintainRouteModel';
import { RepliesViewModel } from '../../reports/RepliesViewModel';
import { ReportFormModel } from '../../reports/ReportFormModel';

const sandbox = provideSandbox();
const bridge = { ...emptyCurrentLocation, latitude: 30.21, longitude: 120.11 };
const routeId = 'jiuxi';
const reportId = `report-${routeId}-1`;
const send = fetch;
let models: BaseViewModel[] = [];

beforeEach(async () => {
  requestContext.initRequestContext(`${sandbox.url}/api/`);
  const { sessionId, profile } = await logIn(sandbox.url, '13800000002');
  requestContext.setApiToken(sessionId);
  registerService(UserProfileStore, { getCurrentUserProfile: () => profile } as UserProfileStore);
  await userKeyValueCache.openKeyValueBox(`person ${Math.random()}`);
  vi.spyOn(locationProvider, 'getCachedCurrentLocation').mockResolvedValue(bridge);
});

afterEach(() => {
  for (const model of models) model.dispose();
  models = [];
  clearServices();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

function open<Model extends BaseViewModel>(model: Model): Model {
  models.push(model);
  model.onStart();
  return model;
}

/** The backend does what it is asked, and nobody hears of it. */
function loseAnswersOf(method: string): void {
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    const answer = await send(url, init);
    if (url.endsWith(method)) throw new TypeError('Failed to fetch');
    return answer;
  });
}

const forms = {
  report: {
    method: 'CreateIntelligence',
    open: () => open(new ReportFormModel(routeId)),
    write: async (form: ReportFormModel) => form.setContent('桥断了'),
    hasInput: (form: ReportFormModel) => form.hasInput,
    submit: (form: ReportFormModel) => form.submit(),
    count: async () => (await routeClient().callListIntelligence({ routeId })).items.length,
  },
  reply: {
    method: 'CreateComment',
    open: () => open(new RepliesViewModel(routeId, reportId)),
    write: async (form: RepliesViewModel) => form.setText('绕得过去吗？'),
    hasInput: (form: RepliesViewModel) => form.canSend,
    submit: (form: RepliesViewModel) => form.send(),
    count: async () => {
      const targetType = CommentTargetType.ROUTE_INTELLIGENCE;
      const request = { targetType, targetId: reportId, pagination: { limit: 20 } };
      return (await peltraClient().callListThreads(request)).items.length;
    },
  },
  photo: {
    method: 'CreateMedia',
    open: () => open(new MaintainRouteModel(routeId)),
    write: async ({ photos }: MaintainRouteModel) => {
      const objectId = await sendFile(peltraClient(), '山', 'image/png');
      photos.restoreMedia([{ item: newMediaItem('image', {}), objectId }]);
    },
    hasInput: (form: MaintainRouteModel) => form.canSubmit,
    submit: (form: MaintainRouteModel) => form.submit(),
    count: async () => Number((await routeClient().callListMedia({ routeId })).totalCount),
  },
};

it.each(Object.entries(forms))(
  'sends a %s once, though its answer is lost and the phone drops the page',
  async (_, form) => {
    const { method, open, write, hasInput, submit, count } = form as typeof forms.report;
    const before = await count();
    const written = open();
    await write(written);
    await vi.waitFor(async () =>
      expect(await userKeyValueCache.readKeyValueString('route_forms')).toContain('begunAt'),
    );
    loseAnswersOf(method);
    await submit(written);
    expect(await count()).toBe(before + 1);
    vi.unstubAllGlobals();
    written.dispose();

    const reopened = open();
    await vi.waitFor(() => expect(hasInput(reopened)).toBe(true));
    await submit(reopened);
    expect(await count()).toBe(before + 1);
    await vi.waitFor(async () =>
      expect(await userKeyValueCache.readKeyValueString('route_forms')).toBe('{}'),
    );
  },
);

it('tells with a report where the person is, unless the phone does not know', async () => {
  const readPlaces = async () => {
    const { items } = await routeClient().callListIntelligence({ routeId });
    const own = items.filter(({ intelligence }) => intelligence?.content === '树倒了');
    return own.map(({ intelligence }) => intelligence?.locationGcj02?.latitude.toFixed(4));
  };
  const report = async () => {
    const form = forms.report.open();
    form.setContent('树倒了');
    await vi.waitFor(() => expect(form.ownPosition ?? form.routeStart).toBeDefined());
    await form.submit();
    return form;
  };
  await report();
  expect(await readPlaces()).toEqual(['30.2100']);

  vi.spyOn(locationProvider, 'getCachedCurrentLocation').mockResolvedValue(emptyCurrentLocation);
  expect((await report()).ownPosition).toBeUndefined();
  expect((await readPlaces()).toSorted()).toEqual(['30.2100', undefined]);
});
