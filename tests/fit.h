#pragma once
#include <string>
#include <vector>

// Texts that run over the edge of what bears them, or into a picture beside them, on the screen as it stands.
std::vector<std::string> textsThatDoNotFit();
