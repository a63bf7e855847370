#pragma once
#include <array>
#include <vector>

#include "platform/display.h"
#include "platform/value.h"

// The ladder of the big-winner event: at the left the wins, at the right what each of them pays.
class WinnerTable : public Widget {
public:
    struct Options {
        Value steps = {};  // [{win, reward, status}]
    };
    WinnerTable() = default;
    explicit WinnerTable(const Options& o);
    void startIdle(Millis delay = 1s);  // the numbers stir one after the other, again and again

    Ref<Group> tableLeft, tableRight;

private:
    Ref<Group> addColumn(const Value& steps, int side);
    Ref<Text> addRow(const Ref<Group>& column, const Value& step, int side, size_t index);
    void stir(size_t row);

    std::vector<std::array<Ref<Text>, 2>> rows_;
};
