'use strict';
// A headline keeps to its line in every language.
function fitHeadline() {
  for (const head of document.querySelectorAll('h1')) {
    head.style.fontSize = '';
    const room = head.clientWidth / head.scrollWidth;
    if (room < 1) head.style.fontSize = parseFloat(getComputedStyle(head).fontSize) * room + 'px';
  }
}

// All is measured in hundredths of the view's width, smaller ones where it is low or the words need more lines. vw would
// count the zoom of the app's screen twice.
function fit() {
  const most = Math.min(innerWidth, 1.9 * innerHeight) / 100;
  for (let unit = most; unit > .7 * most; unit *= .97) {
    document.documentElement.style.setProperty('--u', unit + 'px');
    fitHeadline();
    if (document.body.scrollHeight <= innerHeight + 1) break;  // a screen can be half a pixel high
  }
}
addEventListener('resize', fit);
fit();
said.then(fit);

// A field tells by itself what it is for.
said.then(() => { for (const field of document.querySelectorAll('input')) field.placeholder = field.getAttribute('aria-label'); });

// Who is asked can type at once. The browser would do so only in a field that can be seen from the start.
const beginTyping = () => document.querySelector('[autofocus]')?.focus();
said.then(beginTyping);

// What a ticket is good for comes once; asked again with the same key, it gives the answer that was lost.
const ticket = address.get('ticket');
const ask = (operation, sent, signal) => request(operation, ticket || '', {ticket, ...sent}, signal);
const tellNoLine = trouble => { show('told', text('game.no_line')); throw trouble; };

// Sends what was typed until there is an answer. The form rests meanwhile.
async function send(form, operation, sent) {
  const rest = isResting => { for (const field of form.elements) field.disabled = isResting; };
  rest(true);
  show('told', '');  // what was wrong the last time
  const answer = await insist(signal => ask(operation, sent, signal).catch(tellNoLine));
  rest(false);
  beginTyping();
  return answer;
}

// Pages talk to the app by short texts.
const say = text => (window.appMessage || console.log)(text);
const show = (id, text) => { document.getElementById(id).textContent = text; fit(); };
document.addEventListener('click', event => {
  const button = event.target.closest('[data-say]');
  if (button) say(button.dataset.say);
});
