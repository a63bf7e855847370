#pragma once
#include "platform/plugins.h"
#include "platform/serviceStack.h"

// The bridges and plug-ins of a phone, played by this machine. What they answer stands in the file "phone.json" of the
// documents folder and may be changed while the app runs; what is only told to them goes to the reports. The store,
// adverts and the social network ask the player by a sheet of the device.
void addPlugins(ServiceStack& phone);

// As if the player had opened a message of the app.
void openPush(const std::string& message, const Value& additional, bool wasActive);
