#pragma once
#include <string>
#include <vector>

// Hebrew, Arabic and their like are written from right to left, and Arabic letters join their neighbours.

// How deep each letter lies in changes of the direction: odd ones run to the left. Empty where all run to the right.
using Turns = std::vector<signed char>;

Turns joinLetters(std::vector<std::string>& letters);                       // gives them the shapes that they need
std::vector<size_t> orderSeen(const Turns& turns, size_t from, size_t to);  // of a line's letters, from its left edge
