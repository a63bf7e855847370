'use strict';
// A hundredth of the view's width, or less where it is low. vw would count the zoom of the app's screen twice.
const fit = () => document.documentElement.style.setProperty('--u', Math.min(innerWidth, 1.9 * innerHeight) / 100 + 'px');
addEventListener('resize', fit);
fit();

// A headline keeps to its line in every language.
function fitHeadline() {
  for (const head of document.querySelectorAll('h1')) {
    head.style.fontSize = '';
    const room = head.clientWidth / head.scrollWidth;
    if (room < 1) head.style.fontSize = parseFloat(getComputedStyle(head).fontSize) * room + 'px';
  }
}
said.then(fitHeadline);
addEventListener('resize', fitHeadline);

// Pages talk to the app by short texts.
const say = text => (window.appMessage || console.log)(text);
const show = (id, text) => { document.getElementById(id).textContent = text; fitHeadline(); };
document.addEventListener('click', event => {
  const button = event.target.closest('[data-say]');
  if (button) say(button.dataset.say);
});
