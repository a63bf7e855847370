'use strict';
// What a page says, in the language of its address. The service speaks from the same table.
const address = new URLSearchParams(location.search);
const language = (address.get('locale') || navigator.language).slice(0, 2);
const chips = number => String(Math.floor(number)).replace(/\B(?=(\d{3})+$)/g, '\u00a0');  // as the app writes them

const texts = {};
const text = (key, values = {}) => (texts[key] || '').replace(/{{(\w+)}}/g, (place, name) => values[name]);

async function loadTexts() {
  const answer = await inTime(signal => fetch('/pages/texts.tsv', {signal}));  // once it comes, it may take its time
  const table = await answer.text();
  if (!answer.ok || !table.endsWith('\n')) throw answer;  // or it broke off
  const [head, ...rows] = table.trim().split('\n').map(line => line.split('\t'));
  const column = Math.max(1, head.indexOf(language));
  for (const row of rows) texts[row[0]] = row[column];
  for (const element of document.querySelectorAll('[data-text]')) element.textContent = text(element.dataset.text);
  for (const element of document.querySelectorAll('[data-label]')) element.setAttribute('aria-label', text(element.dataset.label));
  document.documentElement.classList.remove('silent');
}
const wait = ms => new Promise(done => setTimeout(done, ms));
const insist = act => inTime(act).catch(() => wait(2000).then(() => insist(act)));  // until it works

// On a phone a line can break without a word: what takes too long is taken for lost.
const patience = 10e3;
function inTime(act) {
  const call = new AbortController(), late = setTimeout(() => call.abort(), patience);
  return act(call.signal).finally(() => clearTimeout(late));
}

async function request(operation, key, sent, signal) {
  const call = {method: 'POST', headers: {'Idempotency-Key': key}, body: JSON.stringify(sent), signal};
  const answer = await fetch('/service/' + operation, call).then(answer => answer.json());
  if (!answer.status || answer.status === 406) throw answer;  // the service rests for maintenance
  return answer;
}

document.documentElement.lang = language;
document.documentElement.classList.add('silent');
const said = insist(loadTexts);  // kept once all texts are there
