import type { Message } from './tables';

const escape = (text: string): string =>
  text.replace(/[&<>"]/g, sign => ({ '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' })[sign] as string);

const withLinks = (text: string): string =>
  escape(text).replace(/https?:\/\/\S+/g, link => `<a href="${link}">${link}</a>`);

/** The page with everything that a real service would have sent, newest first. */
export const outboxPage = (outbox: Message[]): string => `<!doctype html>
<meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>Outbox</title>
<style>body{font:15px system-ui;margin:24px auto;max-width:800px;padding:0 16px;color:#13202e}
li{list-style:none;border-bottom:1px solid #e1e6ec;padding:12px 0;white-space:pre-wrap;overflow-wrap:anywhere}ul{padding:0}</style>
<h1>Outbox</h1><ul>${outbox
  .map(({ at, channel, to, text }) => `<li><b>${channel}</b> to ${escape(to)}, ${at}\n${withLinks(text)}</li>`)
  .join('')}</ul>${outbox.length ? '' : '<p>Nothing was sent yet.</p>'}`;
