/*
 * Checks that a list gets past its first batch of rows even if the browser finds no idle time.
 */
import { Text, View } from 'react-native';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { show } from '~tests/show';
import { List } from './List';

it('draws the rows after the first ten while the processor is busy', async () => {
  let isBusy = true;
  const { port1, port2 } = new MessageChannel();
  // Blocks the thread for 5 ms and then posts the next message, so one block follows another.
  port1.onmessage = () => {
    const end = performance.now() + 5;
    while (performance.now() < end);
    if (isBusy) port2.postMessage(null);
  };
  port2.postMessage(null);
  try {
    const rows = Array.from({ length: 40 }, (_, index) => `Row ${index + 1}`);
    show(
      <View style={{ height: 600 }}>
        <List data={rows} renderItem={({ item }) => <Text style={{ height: 40 }}>{item}</Text>} />
      </View>,
    );
    // At 40 points a row, row 25 starts at 960, below the visible 600.
    await expect.element(page.getByText('Row 25'), { timeout: 3000 }).toBeInTheDocument();
  } finally {
    // Ends the chain of messages, which would otherwise go on after the test.
    isBusy = false;
  }
});
