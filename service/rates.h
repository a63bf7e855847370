#pragma once

namespace service {

// What everything brings. Whatever play earns and the house gives is decided by this one table.
inline constexpr struct {
    // A new player
    double startChips = 100'000, startScratchCards = 2;
    double startMultiplier = 3, startMultiplierDays = 7;  // of purchases

    // Levels: chips to stake from level 1 to 2, and how much more each next level takes
    double levelStake = 20'000, levelGrowth = 1.08;
    double levelChips = 5'000, levelChipsEach = 500;  // paid at a level-up, and more for each level reached
    double levelSocialChips = 5'000;                  // on top for players with a social login
    double webLevel = 5;                              // from which one may also play on the web
    double bonusLevelEvery = 5, bonusLevelTimes = 3;  // at weekends such a level pays that many times its chips

    struct Bet {
        double chips, level;
    } bets[12] = {{100, 1}, {200, 1}, {500, 1}, {1'000, 1}, {2'000, 3}, {5'000, 6}, {10'000, 10}, {20'000, 15},
        {50'000, 22}, {100'000, 30}, {200'000, 45}, {500'000, 60}};

    // Magic bonus
    double magicChips = 8'000, magicChipsEach = 1'000;  // and more for each level
    double magicSeconds = 4 * 3600;
    double premiumShare = 0.25;  // on top for premium players

    // Login bonus: the wheel's amounts with their chances, and what comes on top
    struct LoginWheel {
        double chips, chance;
    } loginWheel[8] = {{1'000, 0.05}, {5'000, 0.2}, {10'000, 0.3}, {25'000, 0.25}, {50'000, 0.12}, {100'000, 0.06},
        {250'000, 0.0195}, {5'000'000, 0.0005}};
    double loginDayChips = 5'000, loginDaysMost = 30;
    double loginFriendChips = 5'000, loginFriendsMost = 30;

    // Each round of a game
    double wheelCharge = 1, megaCharge = 0.5;  // of 100 and 200
    double spinPointsPerChip = 0.01;           // while a spin-point event runs
    double cardPartEvery = 15;                 // rounds, on average
    double spinGoal = 1500, spinGoalSeconds = 24 * 3600;

    // Jackpots: what they take from each stake, what all other players add in a second (as a share of where they
    // start), and the share of the stakes that comes back by them
    double jackpotStake = 0.01, jackpotSecond = 0.000'02, jackpotReturn = 0.005;

    double otherJackpotSeconds = 90;  // between jackpots that others win, on average
    const char* prizePotPrize = "smartphone";
    double prizePotBet = 2'000, prizePotChance = 0.000'01;
    double multiWheelEvery = 100;  // rounds until a multiplier wheel is offered, on average

    // Big wins
    double personalBestShare = 0.1;
    double personalBestFrom = 20'000;  // smaller ones are not announced

    // Others
    double inviteChips = 10'000, invitesDaily = 50;
    double bailoutChips = 20'000;
    double videoSeconds = 1800;
    double insuranceHours = 24, boosterHours = 1;
    double friendRequestSeconds = 900, giftSeconds = 1'200;  // between those of the invented players, on average
} rates;

}  // namespace service
