/*
 * Runs the tools model in a started app with three tools: `lift` is planned, `saw` only has a time
 * booked on it, and `lamp` belongs to neither. The steps build on each other in one store: first
 * the order's own tools, then their pictures, then all tools, and at last the selectors over the
 * result.
 */
import { afterEach, expect, it } from 'vitest';
import { startApp } from '~tests/app';
import { selectTool, selectToolsList, selectTotalTools, selectWosaTools } from './tools';

let app: Awaited<ReturnType<typeof startApp>>;
afterEach(() => app.stop());

it('holds the tools of an order at once, their pictures as they come, and all tools besides', async () => {
  const picture = {
    containername: 'Default',
    filename: 'image.png',
    mimeType: 'image/png',
    base64Data: 'AAAA',
  };
  app = await startApp({
    records: {
      Tool: [
        { ToolId: 'lift', AddressId: 'depot', Tags: ['heavy'] },
        { ToolId: 'saw', Tags: ['sharp', 'heavy'] },
        { ToolId: 'lamp' },
      ],
      Address: [{ AddressId: 'depot', Street: 'Dock Road' }],
      TimeConfirmation: [{ TimeConfirmationId: '1', ToolId: 'saw', WorkOrderSchedulingAssignmentId: 'part' }],
    },
    cloud: { blobs: [{ ...picture, path: 'TOOL/lift/tool_picture' }] },
  });
  const { dispatch, getState } = app.store;
  const show = () =>
    Object.entries(getState().tools).map(([id, { Address, Avatar }]) => [id, Address.Street, Avatar]);
  // `gone` has no record, so the plan names two tools but only one can be loaded.
  dispatch.workOrderSchedulingAssignment.addAssignments({ part: { ToolIds: ['lift', 'gone'] } });
  dispatch.workOrderSchedulingAssignment.setSelectedId('part');

  // A download stays pending until `deliver` is called. `getTools` must resolve before that, or
  // the test would hang at the await below.
  let deliver = () => {};
  app.device.cloud.delay = () => new Promise<void>(resolve => (deliver = resolve));
  await dispatch.tools.getTools();
  // A time was booked on the saw, which the order doesn't plan.
  expect(show()).toEqual([
    ['lift', 'Dock Road', undefined],
    ['saw', undefined, undefined],
  ]);
  app.device.cloud.delay = undefined;
  deliver();
  // The saw has no stored picture, so its data URL ends after the comma. This differs from
  // `undefined`, which means that no picture was read yet.
  const own = [
    ['lift', 'Dock Road', 'data:image/png;base64,AAAA'],
    ['saw', undefined, 'data:image/png;base64,'],
  ];
  await expect.poll(show).toEqual(own);

  // This read brings no pictures. `setTools` carries over the two that are there, and `lamp` stays
  // without one.
  await dispatch.tools.getAllTools();
  const all = [...own, ['lamp', undefined, undefined]];
  expect(show()).toEqual(all);
  // A reload must not empty the list in which a tool is being chosen.
  await dispatch.tools.getTools();
  // The order may differ now: `getTools` puts the other tools first, which gives lamp, lift, saw.
  expect(show()).toEqual(expect.arrayContaining(all));

  expect([selectTotalTools(getState()), selectWosaTools(getState())]).toMatchObject([
    1,
    [{ Tool: { ToolId: 'lift' } }],
  ]);
  // An unknown id gives an empty record, so callers can read fields of the result without a check.
  expect([selectTool(getState(), 'lamp').Tool?.ToolId, selectTool(getState(), 'gone')]).toEqual(['lamp', {}]);
  const list = () =>
    selectToolsList(getState())
      .map(({ Tool }) => Tool.ToolId)
      .sort();
  expect(list()).toEqual(['lamp', 'lift', 'saw']);
  // One matching tag is enough: no tool has `new`, yet two pass by `heavy`. The lamp has no tags
  // and drops out.
  dispatch.filters.setActiveFilters({ key: 'tools', name: 'filters', value: { Tags: ['heavy', 'new'] } });
  expect(list()).toEqual(['lift', 'saw']);
});
