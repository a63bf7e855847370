'use strict';
// Pages talk to the app by short texts.
const say = text => (window.appMessage || console.log)(text);
const show = (id, text) => { document.getElementById(id).textContent = text; };
document.addEventListener('click', event => {
  const button = event.target.closest('[data-say]');
  if (button) say(button.dataset.say);
});
