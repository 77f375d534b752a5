#pragma once

#include "engine/core/Describe.h"
#include "engine/store/Store.h"
#include "game/data/Define.h"
#include "game/Prelude.h"

/// A switch that testers set in the makers' panel. For everybody else it is off, whatever is stored.
class TesterSwitch
{
public:
    constexpr explicit TesterSwitch(std::string_view key, bool atFirst = false) : key(key), atFirst(atFirst) {}

    explicit operator bool() const { return Define::IsTesting() && Store::Main().GetInt(key, atFirst) == 1; }
    void Set(bool value) const { Store::Main().SetInt(key, value); }

private:
    std::string_view key;
    bool atFirst;
};

struct CheatData
{
    static constexpr TesterSwitch SetDropSpeedEqual{"CHEAT_DATA_1"}; // a column falls at one speed
    static constexpr TesterSwitch EnableBuyTest{"CHEAT_DATA_5"}; // testers pay in the store too; off, they are given what they buy
    static constexpr TesterSwitch TabSwiperTest{"CHEAT_DATA_6"}; // the lobby's tabs follow every drag that did not begin on a button
    static constexpr TesterSwitch ShowFlyawayPriority{"CHEAT_DATA_7"}; // each tile shows how much flyers want it
    static constexpr TesterSwitch RewardAdFailTest{"REWARD_AD_FAIL_TEST"}; // every rewarded video fails
    static constexpr TesterSwitch UseTestLevelData{"USE_TEST_LEVEL_DATA_KEY", !Define::IsEditor()}; // for level data still being tried
    static constexpr TesterSwitch IsCascadingTestMode{"CascadingCheatKey"}; // new pieces help as on the day after a loss or a purchase
    static constexpr TesterSwitch AlwaysShowPiggyBank{"ALWAYS_SHOW_PIGGY_BANK"}; // also before its level
    static constexpr TesterSwitch AlwaysBuyPiggyBank{"ALWAYS_BUY_PIGGY_BANK"}; // a single coin in it is enough
    static constexpr TesterSwitch AlwaysReverseStoreList{"ALWAYS_REVERSE_STORE_LIST"}; // as for those who have paid
    static inline int CharacterOnSolver = -1; // who comes along when a solver plays, or the recommended one
};

/// What the Custom tab shows: one feature's cheats, or all.
// clang-format off
NAMED_ENUM(CheatGroup,
    ShowAllGroup = 1,
    Common = 2,
    SafeArea = 4,
    Tutorial = 8,
    Vibration = 16,
    ZurIvore = 32,
    WinStreak = 64,
    SeasonPass = 128,
    DynamicCascade = 256,
    UltimateSundae = 512,
    MarshmallowCup = 1024,
    GameParameter = 2048,
    TestRecorder = 4096,
    Performance = 8192,
    InterstitialAd = 16384,
    CascadingCheat = 32768,
    AnniversaryEvent = 65536,
    Solver = 131072,
    TeamCandyJar = 262144,
    VizudAzere = 524288,
    Match3DEvent = 1048576,
    DailyDiceQuest = 2097152,
    VisibleAlwaysGroup = 1073741823
)
// clang-format on
