// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { useNavigation } from '#core/navigation/navigation.ts';
import { raise } from '#core/windowEvents.ts';
import { addLayer } from '#ui/layers/layerStack.ts';
import { followBack } from './followBack.ts';

test("a phone's back button closes what lies on top, then leads to the list, and only then out of the app", () => {
  const end = followBack();
  const pressBack = () => !raise('quorvel:back');
  const { showChannel, openDrawer, closeDrawers } = useNavigation.getState();
  showChannel('sofa');
  openDrawer('members');
  const remove = addLayer({
    panel: document.body,
    openers: [],
    onKey: vi.fn(),
    onClose() {
      closeDrawers();
      remove();
    },
  });

  expect(pressBack()).toBe(true);
  expect(useNavigation.getState()).toMatchObject({ drawer: null, homeView: false });
  expect(pressBack()).toBe(true);
  expect(useNavigation.getState()).toMatchObject({ homeView: true, mobileDetail: false });
  expect(pressBack()).toBe(false);
  end();
  useNavigation.setState({ mobileDetail: true });
  expect(pressBack()).toBe(false);
});
