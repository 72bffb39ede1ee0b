/** A page without a screen, for tests of the start page's server. */
import type { FastifyInstance, InjectOptions } from 'fastify';

interface Answer {
  status: number;
  body: any;
  cookie: string | undefined;
}

export type Page = (what: string | Record<string, unknown>, more?: InjectOptions) => Promise<Answer>;

/** An address is asked, a record is ordered. The page keeps its cookie as a browser does. */
export function page(app: FastifyInstance): Page {
  let held = '';
  return async (what, more = {}) => {
    const order = typeof what === 'object';
    const { headers, ...others } = more;
    const response = await app.inject({
      method: order ? 'POST' : 'GET',
      url: order ? '/api/action' : what,
      headers: { host: 'game', cookie: held, ...(order && { origin: 'http://game' }), ...headers },
      ...(order && { payload: what }),
      ...others,
    });
    const cookie = response.headers['set-cookie'] as string | undefined;
    if (cookie) held = cookie.split(';')[0]!;
    return { status: response.statusCode, body: response.json(), cookie };
  };
}

export const PASSWORD = 'un mot de passe';
