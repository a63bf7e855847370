#pragma once
#include "platform/value.h"

// The daily login bonus as the service has booked it. Amounts are chips.
struct dailyBonusDataVO {
    Value p_time;  // when, if the service tells it
    double p_booked = 0, p_amount = 0;
    bool p_bookable = false;
    double p_amount_friend_facebook_count = 0, p_amount_consecutive_login_current = 0;
    double p_amount_bonusLoginwheel_amount = 0, p_amount_bonusLoginwheel_amount_premium = 0;
    double p_login_count = 0, p_facebook_friend_count = 0;
    Value p_friendList;  // each with an `avatar`
    double p_config_facebook_friend_count_amount = 0, p_config_facebook_friend_count_max = 0;
    double p_config_login__amount = 0, p_config_login_count_max = 0;
    std::optional<double> p_config_bonusLoginwheel_amount_premium_multiplier;

    dailyBonusDataVO() = default;
    explicit dailyBonusDataVO(const Value& dailyBonus);
};
