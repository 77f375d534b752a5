#pragma once

#include "engine/core/Describe.h"

namespace Q7NModule::CommonLog
{

enum class WinInfo { CANCEL = -1, FAIL, WIN };

struct ClearMissionInfo
{
    DESCRIBE_RECORD(ClearMissionInfo, Name, Count)
    std::string Name;
    int Count = 0;
};
using ClearMissionInfos = std::vector<ClearMissionInfo>;

struct ClearInfoDataMain
{
    DESCRIBE_RECORD(ClearInfoDataMain, earnMoveCount, continueCount, assetBundleVersion, dynamicDifficulty, stageName, narrowness,
                    usedItems, inventoryItems, failReason, customData)
    int earnMoveCount = 0, continueCount = 0;
    std::optional<std::string> assetBundleVersion, dynamicDifficulty, stageName, narrowness;
    std::vector<std::string> usedItems, inventoryItems;
    std::optional<std::string> failReason;
    std::string customData;
};

struct ClearInfoDataOnStart
{
    DESCRIBE_RECORD(ClearInfoDataOnStart, previousStar, IsLastLv, givenMove, startMissionInfo, playStart)
    int previousStar = 0;
    bool IsLastLv = false; // it is the first try
    int givenMove = 0;
    std::optional<ClearMissionInfos> startMissionInfo;
    float playStart = 0; // game time
};

struct ClearInfoDataOnFinish
{
    DESCRIBE_RECORD(ClearInfoDataOnFinish, winInfo, currentStar, leftMove, finishMissionInfos, endScore, playEnd)
    WinInfo winInfo = WinInfo::CANCEL;
    int currentStar = 0, leftMove = 0;
    std::optional<ClearMissionInfos> finishMissionInfos;
    int endScore = 0;
    float playEnd = 0;
};

/// One attempt at a level.
struct ClearInfoData
{
    static constexpr size_t LogMaxLength = 99;

    ClearInfoDataMain main;
    std::optional<ClearInfoDataOnStart> start;
    std::optional<ClearInfoDataOnFinish> finish;

    std::string StageName() const;
    double PlayTime() const { return start && finish ? finish->playEnd - start->playStart : 0; }
    int ClearState() const { return int(finish ? finish->winInfo : WinInfo::CANCEL); }
    int ScoreInfo() const { return finish ? finish->endScore : 0; }
    std::string StarInfo() const; // before_now
    std::string MoveInfo() const; // given_earned_used_left
    std::string MakeMissionInfo() const; // name_start_end, with '/' between

    /// Lists of items that are too long for it follow in events of their own.
    void SendLog() const;
    void SendNarrownessLog(WinInfo winInfo) const;
};

/// Keeps an attempt in the store while the game is in the background, from where it may never come back.
struct ClearInfoDataSerializer
{
    static constexpr const char *MainKey = "ClearInfoLogger_SaveKey", *StartKey = "ClearInfoMaker_SaveStartLogKey",
                                *EndKey = "ClearInfoMaker_SaveEndLogKey";

    static bool HasSavedLog();
    static void SaveLog(const ClearInfoData& clearInfoData);
    static std::optional<ClearInfoData> LoadSavedLog(); // nothing also when it cannot be read, which is logged
    static void RemoveSavedLog();
};

}
