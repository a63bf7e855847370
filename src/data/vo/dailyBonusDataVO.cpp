#include "src/data/vo/dailyBonusDataVO.h"

dailyBonusDataVO::dailyBonusDataVO(const Value& bonus)
    : p_time(bonus["time"]),
      p_booked(bonus["booked"].number(0)),
      p_amount(bonus["amount"].number(0)),
      p_bookable(bonus["bookable"].isTrue()),
      p_amount_friend_facebook_count(bonus.at("detail::friend_facebook_count").number(0)),
      p_amount_consecutive_login_current(bonus.at("detail::consecutive_login_current").number(0)),
      p_amount_bonusLoginwheel_amount(bonus.at("detail::bonusLoginwheel_amount").number(0)),
      p_amount_bonusLoginwheel_amount_premium(bonus.at("detail::bonusLoginwheel_amount_premium").number(0)),
      p_login_count(bonus["consecutive_logins"].number(0)),
      p_facebook_friend_count(bonus.at("friends_facebook::count").number(0)),
      p_friendList(bonus.at("friends_facebook::list")),
      p_config_facebook_friend_count_amount(bonus.at("config::friend_facebook_count::amount").number(0)),
      p_config_facebook_friend_count_max(bonus.at("config::friend_facebook_count::max").number(0)),
      p_config_login__amount(bonus.at("config::consecutive_login_current::amount").number(0)),
      p_config_login_count_max(bonus.at("config::consecutive_login_current::max").number(0)),
      p_config_bonusLoginwheel_amount_premium_multiplier(
          bonus.at("config::bonusLoginwheel_amount_premium::multiplier").number()) {}
