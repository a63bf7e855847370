#pragma once
#include "platform/callback.h"
#include "platform/value.h"

// The two doors through which news of the game service comes into the app, and what each piece of news changes.

// `applied` is called before the login bonus of the answer is held.
void applyHeartbeatAnswer(const Value& answer, bool firstOfLogin, Callback<> applied);

// A message {target, type, payload} that the service has sent by itself.
void applyLiveUpdate(const Value& message);

// Some of them also show as a banner.
void setupNotification(const Value& message);

// What a friend or another player has done for this one; false: it is something else.
bool applyFriendNews(const Value& message);

// An invitation of that player was taken back, or he is no friend any more: no banner tells of it.
void forgetFriendNews(const Value& name);

// A page that the service sends by itself covers neither turning reels nor what the player has open.
void openWhenFree(const Value& page);

void showScrapbookAnimation();  // what a round has brought flies over the game

void openNewsDoors();  // once connectionManager is bound

// The other way round: what keeps the app from talking with the service, as the player sees it.
void showTroubles();
void renewLostSession();  // at once, or when the player says so
