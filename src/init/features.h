#pragma once

// What the shell and the inventory leave to single features: how their screens open, and what an item does in them.
void plugInFeatures();
