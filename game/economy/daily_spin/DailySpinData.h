#pragma once

#include "engine/core/DateTime.h"
#include "game/data/RewardInfo.h"
#include "game/Prelude.h"

/// One slot of the wheel.
struct DailySpinRewardInfo
{
    DESCRIBE_RECORD(DailySpinRewardInfo, probability, isSpecial, rewardInfos)

    int probability = 0; // a weight
    bool isSpecial = false; // the jackpot
    RewardInfos rewardInfos;
};

using DailySpinTable = std::vector<DailySpinRewardInfo>; // in the order of the slots

/// What assets/DailySpinDataContainer.json holds.
struct DailySpinDataContainer
{
    DESCRIBE_RECORD(DailySpinDataContainer, unlockLevel, maxCoinSpinCount, coinSpinPrice, freeInfos, freeInfosForRich, bonusInfos)

    int unlockLevel = 19, maxCoinSpinCount = 5;
    std::vector<int> coinSpinPrice; // by the day's bonus spins so far; the last repeats
    DailySpinTable freeInfos, freeInfosForRich, bonusInfos;

    /// The default one when the file is missing or of no use.
    static DailySpinDataContainer Load();
    static DailySpinDataContainer CreateDefault();
    void SetToDefault();
};

struct DailySpinUtility
{
    /// Names a slot by what it pays. Players' records hold it.
    static int GetRewardIdentifier(const DailySpinRewardInfo& rewardInfo);
    /// By weight; none from an empty table.
    static std::optional<DailySpinRewardInfo> GetRandomInfo(const DailySpinTable& rewardTable);
    static std::optional<DailySpinRewardInfo> GetRandomInfoExcept(DailySpinTable rewardTable, int ignoreRewardCode);
};

/// The player's spins.
class DailySpinUserData
{
    DESCRIBE_RECORD(DailySpinUserData, lastSpinTime, haveEverUsedBonusSpin, usedTodayFreeSpin, todayCoinSpinCount, lastGainedRewardCode,
                    hasExposedPopup)

public:
    static constexpr std::string_view SaveKey = "DAILY_SPIN_USER_DATA";

    static DailySpinUserData LoadOrCreateData();
    void Save(); // only what has changed
    bool IsDirty() const { return AsText() != savedText; }

    DateTime LastSpinTime() const;
    void SetLastSpinTime(DateTime value);

    std::string lastSpinTime;
    bool haveEverUsedBonusSpin = false, usedTodayFreeSpin = false;
    int todayCoinSpinCount = 0; // those for a video too
    int lastGainedRewardCode = 0; // of the last bonus spin, on whichever day
    bool hasExposedPopup = false;

private:
    std::string AsText() const;

    std::string savedText;
};
