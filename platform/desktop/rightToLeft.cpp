#include "platform/desktop/rightToLeft.h"

#include <fribidi.h>

#include <algorithm>
#include <numeric>

#include "platform/unicode.h"

Turns joinLetters(std::vector<std::string>& letters) {
    std::vector<FriBidiChar> codes;
    for (auto& letter : letters) {
        codes.push_back(utf8Code(letter));
        bool isHebrew = codes.back() >= 0x5d0 && codes.back() < 0x5f0;
        if (isHebrew) letter = utf8Char(codes.back());  // the fonts would set its vowels, which few write, beside it
    }
    auto count = FriBidiStrIndex(codes.size());
    std::vector<FriBidiCharType> types(codes.size());
    fribidi_get_bidi_types(codes.data(), count, types.data());
    auto leftward =
        std::ranges::count_if(types, [](auto type) { return FRIBIDI_IS_RTL(type) && FRIBIDI_IS_LETTER(type); });
    if (!leftward) return {};

    // The first letter tells where to begin, but a name in a phrase of another language leaves the phrase as it is.
    auto all = std::ranges::count_if(types, [](auto type) { return FRIBIDI_IS_LETTER(type); });
    FriBidiParType direction = 2 * leftward > all ? FRIBIDI_PAR_ON : FRIBIDI_PAR_LTR;
    Turns turns(codes.size());
    std::vector<FriBidiJoiningType> joints(codes.size());
    auto depth = fribidi_get_par_embedding_levels_ex(types.data(), nullptr, count, &direction, turns.data());
    if (!depth) return {};
    fribidi_get_joining_types(codes.data(), count, joints.data());
    fribidi_join_arabic(types.data(), count, turns.data(), joints.data());
    auto shaped = codes;
    fribidi_shape(FRIBIDI_FLAGS_DEFAULT | FRIBIDI_FLAGS_ARABIC, turns.data(), count, joints.data(), shaped.data());
    for (size_t i = 0; i < codes.size(); ++i)
        if (shaped[i] != codes[i]) letters[i].replace(0, utf8Char(codes[i]).size(), utf8Char(shaped[i]));
    return turns;
}

std::vector<size_t> orderSeen(const Turns& turns, size_t from, size_t to) {
    std::vector<size_t> order(to - from);
    std::iota(order.begin(), order.end(), from);
    auto deepest = from < to ? *std::max_element(turns.begin() + long(from), turns.begin() + long(to)) : 0;
    for (int depth = deepest; depth > 0; --depth) {  // the innermost parts turn first, and again with those round them
        auto isInside = [&](size_t letter) { return turns[letter] >= depth; };
        for (auto part = order.begin(); (part = std::find_if(part, order.end(), isInside)) != order.end();) {
            auto end = std::find_if_not(part, order.end(), isInside);
            std::reverse(part, end);
            part = end;
        }
    }
    return order;
}
