/*
 * Runs the report, reply and photo forms against a sandbox backend, to check that input whose
 * answer got lost is stored once even when the form is reopened from its draft and sent again. The
 * `forms` table gives the three forms one shape, so a single parameterised test drives them. A
 * second test checks which position goes out with a report. Models started through `open` are
 * collected and disposed after each test, where the stubs are undone too.
 */
import 'fake-indexeddb/auto';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { peltraClient, routeClient } from '#/data/clients';
import { requestContext } from '#/data/requestContext';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { emptyCurrentLocation } from '#/platform/location/currentLocation';
import type { Coordinates } from '#/platform/location/geoPoint';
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
import { fetchRouteOnMap } from '../fetchRouteOnMap';

const sandbox = provideSandbox();
const home = { ...emptyCurrentLocation, latitude: 30.31, longitude: 120.21 };
const routeId = 'jiuxi';
const reportId = `report-${routeId}-1`;
/**
 * Taken before any stubbing, so that the stub in `loseAnswersOf` reaches the real network instead
 * of calling itself.
 */
const send = fetch;
let models: BaseViewModel[] = [];

beforeEach(async () => {
  requestContext.initRequestContext(`${sandbox.url}/api/`);
  const { sessionId, profile } = await logIn(sandbox.url, '13800000002');
  requestContext.setApiToken(sessionId);
  registerService(UserProfileStore, { getCurrentUserProfile: () => profile } as UserProfileStore);
  // The random name gives each test its own storage, so no draft of an earlier test is restored.
  await userKeyValueCache.openKeyValueBox(`person ${Math.random()}`);
  vi.spyOn(locationProvider, 'getCachedCurrentLocation').mockResolvedValue(home);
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

/** The backend handles the request, but the answer is lost. */
function loseAnswersOf(method: string): void {
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    // The request must finish before the throw. Throwing first would simulate a request that never
    // arrived, and nothing would be counted.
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
      // Counts one page, so the comparison with `before + 1` needs fewer than 20 threads on the
      // report.
      const request = { targetType, targetId: reportId, pagination: { limit: 20 } };
      return (await peltraClient().callListThreads(request)).items.length;
    },
  },
  photo: {
    method: 'CreateMedia',
    open: () => open(new MaintainRouteModel(routeId)),
    write: async ({ photos }: MaintainRouteModel) => {
      // Uploads the file directly and hands its id to the list, so the test needs no photo picker.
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
    // The cast only satisfies the type checker. At run time each entry handles just the models
    // that its own `open` made.
    const { method, open, write, hasInput, submit, count } = form as typeof forms.report;
    const before = await count();
    const written = open();
    await write(written);
    // The draft is written in the background. Dropping the page earlier could leave nothing to
    // restore.
    await vi.waitFor(async () =>
      expect(await userKeyValueCache.readKeyValueString('route_forms')).toContain('begunAt'),
    );
    loseAnswersOf(method);
    await submit(written);
    expect(await count()).toBe(before + 1);
    vi.unstubAllGlobals();
    written.dispose();

    const reopened = open();
    // Restoring is asynchronous too, so submitting at once could send an empty form.
    await vi.waitFor(() => expect(hasInput(reopened)).toBe(true));
    await submit(reopened);
    // With 2 items before, the count is 3 after the lost answer and must still be 3 now.
    expect(await count()).toBe(before + 1);
    await vi.waitFor(async () =>
      expect(await userKeyValueCache.readKeyValueString('route_forms')).toBe('{}'),
    );
  },
);

it('tells with a report where the person is, but only at the route', async () => {
  const report = async (place: Coordinates) => {
    const location = { ...emptyCurrentLocation, ...place };
    vi.spyOn(locationProvider, 'getCachedCurrentLocation').mockResolvedValue(location);
    const form = forms.report.open();
    form.setContent('树倒了');
    // The form learns the start of the route after it opens. Without this wait the result would
    // depend on timing.
    await vi.waitFor(() => expect(form.routeStart).toBeDefined());
    await form.submit();
    const { items } = await routeClient().callListIntelligence({ routeId });
    return items[0]?.intelligence?.locationGcj02;
  };
  expect(await report(home)).toBeUndefined();
  const { track } = await fetchRouteOnMap(routeId);
  // With fewer than two track points, `home` would be used and the next expectation would fail,
  // because no position is sent from there.
  const bridge = track[1] ?? home;
  // Four digits allow a difference below 0.00005 degrees, which is about 5 metres of latitude.
  expect((await report(bridge))?.latitude).toBeCloseTo(bridge.latitude, 4);
});
