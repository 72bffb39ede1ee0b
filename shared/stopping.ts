/**
 * A server that stops answers by itself, before anybody has read the request. Unlike a refusal that carries the answer's
 * status in its text, and means a broken line.
 */
export const isStopping = ({ status }: Response, answer: object): boolean => status === 503 && 'statusCode' in answer;
