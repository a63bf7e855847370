#pragma once
#include <array>

#include "platform/textField.h"
#include "platform/value.h"

// Where to send a prize. The address goes to the service and is not kept. Its origin is the middle of the first row of
// names.
class AddressForm : public Widget {
public:
    struct Options {
        Value prize = {};        // {id}: what the service is to send there
        Callback<> onSent = {};  // also when the form is gone by then
    };
    explicit AddressForm(const Options& o);

private:
    void addField(size_t row);
    void addLabel(const char* key, const Place& where, double size);
    void addSendButton();
    void send();

    Value prize_;
    Callback<> onSent_;
    bool isUnderWay_ = false;
    std::array<Ref<TextField>, 12> fields_;
};
