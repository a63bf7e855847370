#pragma once

namespace service {

// What everything brings. Whatever play earns and the house gives is decided by this one table.
inline constexpr struct {
    // A new player
    double startChips = 100'000, startScratchCards = 2;
    double startMultiplier = 3, startMultiplierDays = 7;  // of purchases

    // Levels: how often the highest bet of a level has to be staked until the next one
    double levelRounds = 8, levelRoundsEach = 2.5, levelRoundsMost = 250;
    double levelChips = 5'000, levelChipsEach = 500;  // paid at a level-up, and more for each level reached
    double levelSocialChips = 5'000;                  // on top for players with a social login
    double webLevel = 5;                              // from which one may also play on the web
    double bonusLevelEvery = 5, bonusLevelTimes = 3;  // at weekends such a level pays that many times its chips

    struct Bet {
        double chips, level;
    } bets[12] = {{100, 1}, {200, 1}, {500, 1}, {1'000, 1}, {2'000, 3}, {5'000, 6}, {10'000, 10}, {20'000, 18},
        {50'000, 30}, {100'000, 50}, {200'000, 75}, {500'000, 100}};
    double worthBet = 20'000;  // from a highest bet of this on, what the house gives grows with the bet …
    double worthMost = 5;      // … up to so many times, or chips would only pile up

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
    double spinGoal = 1500, spinGoalSeconds = 24 * 3600, spinGoalCards = 2;

    // Jackpots: what they take from each stake, what all other players add in a second (as a share of the lowest stake
    // that plays for it; the lobby counts ahead by almost as much), and the share of the stakes that comes back by them
    double jackpotStake = 0.01, jackpotSecond = 0.1, jackpotReturn = 0.005;

    // News of the invented players: seconds between them, on average, and the least between any two
    double otherJackpotSeconds = 900, otherPrizeSeconds = 3600, friendRequestSeconds = 4 * 3600, giftSeconds = 2 * 3600,
           newsSeconds = 300;
    const char* prizePotPrize = "smartphone";
    double prizePotChance = 0.000'002, prizePotPower = 0.5;  // at the lowest bet; it grows with this power of the bet
    double spinPotEvery = 1'000;     // rounds until free spins fall, on average, in games without jackpots
    double spinPotSpins = 10;        // and how many
    double multiWheelEvery = 400;    // rounds until a multiplier wheel is offered, on average
    double multiWheelReminder = 25;  // and after so many one comes back that was paid for and left
    double multiWheelChips = 100'000;

    // Fortune wheel: from this charge on a field pays so many times its chips; a full mega bar multiplies it once more
    struct ChargedWheel {
        double charge, times;
    } chargedWheel[2] = {{50, 2}, {75, 4}};
    double megaFull = 200, megaTimes = 3;

    // Rankings: what the first five of a day get; those of a week and of a month get so many times that
    double placeChips[5] = {100'000, 50'000, 25'000, 10'000, 5'000};
    double placeWeekTimes = 3, placeMonthTimes = 10;
    double placeSeconds = 300;  // from one reckoning to the next

    // Big wins
    double personalBestTimes = 50;  // of the bet: from there on a new personal best is paid once more

    // Others
    double invitesDaily = 50;
    double bailoutChips = 20'000;
    double videoSeconds = 1800;
    double boosterHours = 1;
} rates;

}  // namespace service
