#pragma once

// Starts the whole app on the platform that is bound: its services, the start sequence, a login, the lobby.
void startApp();
// Everything goes, as when the system ends the app.
void stopApp();
