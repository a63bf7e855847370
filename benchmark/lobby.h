#pragma once

void measureLobby();
