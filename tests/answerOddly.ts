import type { IntegrationName } from '~/schema';
import type { Cloud } from '~host/cloud';
import type { CloudPaths } from '~host/protocol';

/**
 * The cloud does what it is asked for, unless it refuses that, but reports a success and answers something odd. Answers a
 * function that ends this.
 */
export function answerOddly(cloud: Cloud, name: IntegrationName, data: unknown): () => void {
  const { line } = cloud;
  cloud.line = async request => {
    const answer = await line(request);
    const { calls } = (request.body ?? {}) as Partial<CloudPaths['integrations']['asks']>;
    return calls?.[0]?.name === name ? { status: 200, body: { results: [{ status: 200, data }] } } : answer;
  };
  return () => {
    cloud.line = line;
  };
}
