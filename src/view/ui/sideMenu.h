#pragma once

// The small panel above the menu button of the bottom bar. It is no overlay: the bars stay, and any touch beside it
// closes it.
void showSideMenu();
