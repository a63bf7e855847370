#pragma once
#include "platform/textField.h"

// A field for more than a line, on its ground: what the player thinks of the app, or answers a guest.
Ref<TextField> addMessageField(const Ref<Group>& group, double y);
