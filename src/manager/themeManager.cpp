#include "src/manager/themeManager.h"

#include <algorithm>
#include <iterator>

#include "platform/device.h"
#include "src/manager/dataManager.h"

namespace {
enum Edition { standard, palvane, quintrel };

Edition edition() {
    std::string name = dataManager->getBundleName();
    return name == "palvane" ? palvane : name == "quintrel" ? quintrel : standard;
}

Color rgb(int code) { return {(code >> 16) / 255.0, (code >> 8 & 255) / 255.0, (code & 255) / 255.0}; }

constexpr int same = -1;  // as in the standard edition

template <class T>
struct Row {
    const char* id;
    T standard, palvane = same, quintrel = same;
    T now() const {
        auto here = edition();
        T own = here == Edition::palvane ? palvane : here == Edition::quintrel ? quintrel : same;
        return own == same ? standard : own;
    }
};

const Row<int> colors[] = {
    {"magic_bonus_text_color", 0xfbbaf2, 0xffe5e2},
    {"default_text_color", 0xe458b8, 0xe1d04c, 0xfcd88d},
    {"default_button_color", 0xd43afd, 0x006cf3},
    {"default_buy_button_color", 0x77e600, 0x006cf3, 0x37ff90},
    {"default_cancel_button_color", 0xe60000, 0xfb1d1d},
    {"default_gradient_text_color_top", 0xffffff, 0xfedc00},
    {"default_gradient_text_color_below", 0xff3dee, 0xbc6100},
    {"default_gradient_title_color_top", 0xfefe9c, 0xfedc00, 0x3399ff},
    {"default_gradient_title_color_below", 0xd7a82a, 0xbc6100, 0x3399ff},
    {"splash_screen_top_color", 0x5b2a63, 0x8f1008},
    {"splash_screen_buttom_color", 0x2e1532, 0x630805},
    {"splash_screen_title_color", 0xb39db6, 0xffffff},
    {"journey_field_text_shadow_enabled_1_5", 0x8a4a10},
    {"journey_field_text_shadow_enabled_5_10", 0x2a6a0a},
    {"journey_field_text_shadow_enabled_10_15", 0x0c5a86},
    {"journey_field_text_shadow_enabled_15_20", 0x5b2a9a},
    {"journey_field_text_shadow_enabled_20_25", 0x9a1f6a},
    {"journey_field_text_shadow_enabled_25_30", 0x8f1008},
    {"journey_field_text_shadow_disabled_1_5", 0x3a2a1e},
    {"journey_field_text_shadow_disabled_5_10", 0x26331e},
    {"journey_field_text_shadow_disabled_10_15", 0x1e2e3a},
    {"journey_field_text_shadow_disabled_15_20", 0x2c2240},
    {"journey_field_text_shadow_disabled_20_25", 0x3a1e30},
    {"journey_field_text_shadow_disabled_25_30", 0x3a1e1e},
    {"searchfriends_bg_stroke", 0xf3c152},
    {"dialog_bg_gradient_color_top", 0x22093a, 0x3a0606},
    {"dialog_bg_gradient_color_bottom", 0x14051f, 0x1a0406},
    {"achievement_bg_gradient_color_top", 0x43146e, 0x6e0c14},
    {"achievement_bg_gradient_color_bottom", 0x1c0733, 0x33040a},
    {"login_back_button_color", 0xaf2ddd, 0xa01a14},
    {"dialog_row_color", 0x8b35e6, 0xd8281e},
    {"ingamenoti_broadcast_fortune_text", 0xf3c152, 0xfedc00},
    {"spinWheel_text_color", 0xffffff},
    {"login_button_text_color", 0xffffff},
    {"login_email_button_text_color", 0xffffff},
    {"login_email_title_text", 0xfefe9c, 0xfedc00, 0xfcd88d},
    {"shop_chip_amount_unselect_text", 0xfff3d6},
    {"shop_chip_amount_unselect_shadow_text", 0x22093a, 0x3a1206},
    {"shop_chip_amount_select_text", 0x5a1a00},
    {"shop_chip_amount_select_shadow_text", 0xfff0b0},
    {"shop_chip_current_chips_text", 0xfff3d6, 0xffe5e2, 0xfcd88d},
    {"shop_free_chip_title_text_gradien_color_top", 0xfefe9c, 0xfedc00},
    {"shop_free_chip_title_text_gradien_color_buttom", 0xd7a82a, 0xbc6100},
    {"shop_free_chip_chip_text_gradien_color_top", 0xfefe9c},
    {"shop_free_chip_chip_text_gradien_color_buttom", 0xf3c152},
    {"shop_free_chip_title_text_shadow_color", 0x22093a},
    {"shop_free_bot_text_color_disabled", 0xc9c6da},
    {"shop_free_sub_text_color_disabled", 0x8d8799},
    {"shop_free_bot_text_color", 0xffffff},
    {"shop_free_sub_text_color", 0xfff3d6},
    {"login_bg_register_email_gradien_color_top", 0x5b2a9a, 0x8f1008},
    {"login_bg_register_email_gradien_color_bottom", 0x22093a, 0x630805},
    {"login_bg_shadow_register_email_gradien_color_top", 0xf3c152},
    {"profile_bg_gradient_color_top", 0x8b35e6, 0x8f1008, 0x2e1532},
    {"profile_bg_gradient_color_bottom", 0x22093a, 0x630805, 0x14051f},
    {"profile_bg_gradient_archivment_color_top", 0x5b2a9a, 0x8f1008, 0x2e1532},
    {"profile_bg_gradient_archivment_color_bottom", 0x22093a, 0x630805, 0x14051f},
    {"profile_bg_gradient_stroke_color", 0xd43afd, 0xfedc00, 0xf3c152},
    {"friendlist_titlebg_gradient_color_top", 0x8b35e6, 0x8f1008, 0x5b2a63},
    {"friendlist_titlebg_gradient_color_bottom", 0x5b2a9a, 0x630805, 0x2e1532},
    {"friendlist_titlebg_gradient_stroke_color", 0xd43afd, 0xfedc00, 0xf3c152},
    {"friendlist_bg_gradient_color_top", 0x5b2a9a, 0x8f1008, 0x2e1532},
    {"friendlist_bg_gradient_color_bottom", 0x22093a, 0x630805, 0x14051f},
    {"friendlist_bg_gradient_stroke_color", 0xd43afd, 0xfedc00, 0xf3c152},
    {"friendlist_searchBar_titlebg_gradient_color_top", 0x8b35e6, 0x8f1008, 0x5b2a63},
    {"friendlist_searchBar_titlebg_gradient_color_bottom", 0x5b2a9a, 0x630805, 0x2e1532},
    {"friendlist_searchBar_titlebg_gradient_stroke_color", 0xd43afd, 0xfedc00, 0xf3c152},
    {"friendlist_searchBar_bg_gradient_color_top", 0x5b2a9a, 0x8f1008, 0x2e1532},
    {"friendlist_searchBar_bg_gradient_color_bottom", 0x22093a, 0x630805, 0x14051f},
    {"friendlist_searchBar_bg_gradient_stroke_color", 0xd43afd, 0xfedc00, 0xf3c152},
    {"settings_option_text_color", 0xfff3d6, 0xffe5e2, 0xfcd88d},
    {"settings_option_text_border_color", 0x22093a, 0x3a1206},
    {"popup_chips_text_gradien_color_top", 0xfefe9c},
    {"popup_chips_text_gradien_color_bottom", 0xf3c152},
    {"gifting_title_text_color", 0xffffff, 0xfedc00},
    {"gifting_title_text_gradien_color_top", 0xfefe9c, 0xfedc00},
    {"gifting_title_text_gradien_color_buttom", 0xd7a82a, 0xbc6100},
    {"gifting_title_text_gradien_color_border", 0x22093a, 0x3a1206},
    {"gifting_stepdesc_text_color_border", 0x22093a, 0x3a1206},
    {"gifting_stepdesc_text_color", 0xffffff},
    {"gifting_step_text_gradien_color_top", 0xfefe9c},
    {"gifting_step_text_gradien_color_buttom", 0xf3c152},
    {"gifting_step_text_gradien_color_border", 0x22093a, 0x3a1206},
    {"gifting_summery_bg_gradien_color_top", 0x5b2a9a, 0x5c0804, 0x2e1532},
    {"gifting_summery_bg_gradien_color_bottom", 0x22093a, 0x2e0302, 0x14051f},
    {"gifting_summery_bg_gradien_color_border", 0xd43afd, 0xfedc00, 0xf3c152},
    {"gifting_summery_text_color", 0xffffff},
    {"gifting_send_option_text_color", 0xffffff},
    {"gifting_info_text_color", 0xfbbaf2, 0xffe5e2, 0xfcd88d},
    {"gifting_friend_bg_gradien_color_top", 0x5b2a9a, 0x5c0804, 0x2e1532},
    {"gifting_friend_bg_gradien_color_bottom", 0x22093a, 0x2e0302, 0x14051f},
    {"gifting_friend_bg_gradien_color_border", 0xd43afd, 0xfedc00, 0xf3c152},
    {"gifting_final_bg_gradien_color_top", 0x8b35e6, 0x8f1008, 0x5b2a63},
    {"gifting_final_bg_gradien_color_bottom", 0x22093a, 0x630805, 0x14051f},
    {"gifting_final_bg2_gradien_color_top", 0x5b2a9a, 0x8f1008, 0x2e1532},
    {"gifting_final_bg2_gradien_color_bottom", 0x14051f, 0x3a1206},
    {"generic_message_desc_text_color", 0xffffff},
    {"leaderboard_header_fill_gradient_color_top_active", 0xd43afd, 0xfedc00, 0x5b2a63},
    {"leaderboard_header_fill_gradient_color_bottom_active", 0x5b2a9a, 0xbc6100, 0x2e1532},
    {"leaderboard_header_fill_gradient_color_top_inactive", 0x5b2a9a, 0x8f1008, 0x2e1532},
    {"leaderboard_header_fill_gradient_color_bottom_inactive", 0x22093a, 0x630805, 0x14051f},
    {"leaderboard_header_stroke_color_active", 0xfbbaf2, 0xfefe9c, 0xf3c152},
    {"leaderboard_header_stroke_color_inactive", 0x8b35e6, 0xbc6100, 0x8d8799},
    {"leaderboard_bg_gradient_color_top", 0x5b2a9a, 0x8f1008, 0x2e1532},
    {"leaderboard_bg_gradient_color_bottom", 0x22093a, 0x630805, 0x14051f},
    {"leaderboard_timer_text", 0xfff3d6},
    {"leaderboard_bonus_text", 0xf3c152, 0xfedc00},
    {"leaderboard_not_player_text_color", 0xfff3d6},
};

const Row<double> numbers[] = {
    {"leaderboard_head_alpha", 0.5, 1},
    {"journey_field_text_shadow_enabled_alpha", 0.8},
    {"journey_field_text_shadow_disabled_alpha", 0.5},
    {"shop_free_bot_text_shadowAlpha_disabled", 0.2},
    {"shop_free_sub_text_shadowAlpha_disabled", 0.2},
    {"shop_free_bot_text_shadowAlpha", 0.6},
    {"shop_free_sub_text_shadowAlpha", 0.6},
    {"profile_bg_gradient_alpha", 0.4, same, 1},
    {"profile_bg_gradient_archivment_alpha", 0.4, same, 1},
    {"profile_bg_gradient_stroke_width", 0, same, 1.5},
    {"friendlist_titlebg_gradient_alpha", 0.5, same, 1},
    {"friendlist_titlebg_gradient_stroke_width", 0, same, 1.5},
    {"friendlist_bg_gradient_alpha", 0.4, same, 1},
    {"friendlist_bg_gradient_stroke_width", 0, same, 1.5},
    {"friendlist_searchBar_titlebg_gradient_alpha", 0.5, same, 1},
    {"friendlist_searchBar_titlebg_gradient_stroke_width", 0, same, 1.5},
    {"friendlist_searchBar_bg_gradient_alpha", 0.4, same, 1},
    {"friendlist_searchBar_bg_gradient_stroke_width", 0, same, 1.5},
    {"gifting_title_text_gradien_alpha_border", 0.8},
    {"gifting_stepdesc_text_alpha_border", 0.8},
    {"gifting_step_text_gradien_alpha_border", 0.8},
    {"gifting_summery_bg_gradien_size_border", 0, same, 1.5},
    {"gifting_summery_bg_gradien_alpha", 0.7, same, 1},
    {"gifting_friend_bg_gradien_size_border", 0, same, 1.5},
    {"gifting_friend_bg_gradien_alpha", 0.7, same, 1},
    {"leaderboard_header_fill_alpha", 0.9},
    {"leaderboard_header_stroke_border_active", 1},
    {"leaderboard_header_stroke_border_inactive", 0.5},
    {"leaderboard_bg_gradient_alpha", 0.5, same, 1},
};

template <class Rows>
auto find(const Rows& rows, const std::string& id) {
    auto row = std::ranges::find(rows, id, [](auto& row) { return std::string_view(row.id); });
    if (row == std::end(rows)) reports->add("missing", {{"design", id}});
    return row == std::end(rows) ? nullptr : row;
}

struct EventRow {
    const char* id;
    int collection2, collection4, collections7and8, from9;
};
const EventRow eventColors[] = {
    {"intro_lineMiddleBG", 0x99ff00, 0x00b4ff, 0xeb8211, 0xeb8211},
    {"intro_buttonStart", 0xa4d300, 0x3aabd4, 0x3aabd4, 0x3aabd4},
    {"overview_titleColorGrTop", 0x731b77, 0x331829, 0x331829, 0x331829},
    {"overview_titleColorGrBelow", 0xffffff, 0x331829, 0x331829, 0x331829},
    {"infoLayer_textTop", 0xb6f144, 0xfff89b, 0xfff89b, 0xff43cc},
    {"congrats_buttonColor", 0x56a600, 0x3aabd4, 0x3aabd4, 0x3aabd4},
    {"congrats_titleTextColor", 0xedffef, 0xe9ffff, 0xffffff, 0xffffff},
    {"congrats_titleTextGlowColorTop", 0x5ea72b, 0x4eefed, 0xe47dff, 0xe47dff},
    {"congrats_titleTextGlowColorBelow", 0x65a639, 0x3fbfbe, 0xe47dff, 0xe47dff},
    {"congrats_sunColorDark", 0xeffe6e, 0xfeef6e, 0xe47dff, 0xe47dff},
    {"congrats_sunColorLight", 0xffffff, 0xffffff, 0xffffff, 0xffffff},
};

std::string withSuffix(const std::string& logo, const std::string& suffix) {
    return suffix.empty() ? logo : logo + "_" + suffix;
}
}  // namespace

Color ThemeManager::getDesignById(const std::string& id) const {
    auto* row = find(colors, id);
    return row ? rgb(row->now()) : white;
}

double ThemeManager::getDesignValueById(const std::string& id) const {
    auto* row = find(numbers, id);
    return row ? row->now() : 1;
}

const ButtonTheme& ThemeManager::getButtonTheme() const {
    static const ButtonTheme themes[] = {{}, {.height = -30},
        {.recRounded = 25,
            .recX = 3,
            .width = -9,
            .height = -10,
            .recAlpha = 0.35,
            .recTextY = -2,
            .leftCorrection = -9,
            .sizeCorrection = -37,
            .middleCorrection = 3,
            .strokeSize = 3,
            .strokeColor = white}};
    return themes[edition()];
}

Filter ThemeManager::getDisabledIconFilter() const {
    return {.kind = edition() == quintrel ? Filter::none : Filter::grayscale};
}

Color ThemeManager::getEventDesignById(const std::string& id) const {
    auto* row = find(eventColors, id);
    if (!row) return white;
    return rgb(eventCollection <= 2   ? row->collection2
               : eventCollection <= 4 ? row->collection4
               : eventCollection <= 8 ? row->collections7and8
                                      : row->from9);
}

std::string ThemeManager::getLogoTheme(const std::string& locale) const {
    std::string name = dataManager->getBundleName(), suffix;
    if (name == "kelvarouniversal")
        suffix = locale == "it" ? "it" : "universal";
    else if (name == "quintrel")
        suffix = "quintrel";
    else if (name != "orlisk")
        suffix = locale == "es" ? "universal_es" : locale == "de" || locale == "at" || locale == "pl" ? locale : "";
    return withSuffix("splashscreen/logo", suffix);
}

std::string ThemeManager::getSmallLogoTheme(const std::string& locale) const {
    std::string name = dataManager->getBundleName(), suffix;
    if (name == "kelvarouniversal")
        suffix = locale == "it" ? "" : "universal";
    else if (name == "quintrel")
        suffix = "quintrel";
    else if (name != "orlisk")
        suffix = locale == "es" ? "universal" : "";
    return withSuffix("splashscreen/logo_small", suffix);
}

std::string ThemeManager::getHdAssetBundle() const { return edition() == quintrel ? "quintrel" : ""; }
