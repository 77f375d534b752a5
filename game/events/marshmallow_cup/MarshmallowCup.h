#pragma once

#include "game/data/SavedValue.h"
#include "game/events/common/LadderClimb.h"
#include "game/events/marshmallow_cup/CupRecords.h"
#include "game/rewards/GainAnimateHelper.h"

/// Who has cleared the whole map plays its levels again for a fortnight. Yellow pieces are trophies, and they buy one prize after another,
/// each in the frame that wins it. Another cup comes when the map has grown.
class MarshmallowCup final : public Object, public LadderClimb
{
public:
    static constexpr int SeasonDurationDay = 14, MarshmallowCupMinMove = 20, DecreaseTurnCount = 2;
    static constexpr std::string_view Name = "MarshmallowCup";
    static constexpr GainWhere Origin{Name};

    MarshmallowCup();
    static MarshmallowCup& Instance();
    static const MarshmallowCupEventData& EventData();

    // ---- how the player stands
    static bool IsUnlock(); // he has cleared the map
    bool CanStart() const;
    bool HasQualification() const; // a cup runs,
    bool NowPlaying() const; // and it has the map
    TimeSpan RemainTime() const; // below zero once it is over
    bool IsReceivedAllRewards() const;
    bool NeedFinish() const;
    int ClearedCount() const; // counts from zero again when the levels do
    int WonNumber() const { return wonNumber; } // of the level that was won last
    int NextLevelID() const;
    int TotalStageClearCount() const;

    // ---- what he does
    void StartEvent(); // with a gift
    void SetActivePlaying(bool isActive);
    void ClearStage(int addedTrophy);
    void BuyPrizes(); // as many as his trophies pay
    void FinishEvent();

    // ---- his trophies, in all prizes
    const RewardLadder& Ladder() const override { return EventData().rewardDatas; }
    int EarnedCount() const override;
    int ShownCount() const override;
    void MarkShown(int count) override;
    int NewCount() const override;
    bool CanEarn() const override { return NowPlaying(); }
    int CollectedInLevel() const override;
    void Explain() const override;
    void PretendSteps(int count) override;

    // ---- in the lobby
    Task<> ShowPopup(); // what is due
    void OnClickIcon(); // gives the map to the cup, or back
    static Task<> ToHomeTab();

    void Refresh(); // at the start, and when the cloud has brought another cup
    void AddTrophyByCheat(int addedTrophy);
    void ClearTrophyCount(); // that have bought nothing yet
    void SetTier(int tier); // from 1
    void ClearUserData();

private:
    int GetNextStageID(int clearCount, const std::vector<int>& played) const; // -1 when none is left
    void Change(const std::function<void(MarshmallowCupUserData&)>& change);
    void TellStanding() const;

    Task<> StartEventAsync();
    Task<> ShowMarshCupStartAnim();
    Task<> ShowTutorial();
    Task<> FinishEventAsync();

    SavedValue<std::optional<MarshmallowCupUserData>> userData;
    SavedValue<std::optional<MarshmallowCupUserStageData>> userStageData;
    SavedValue<bool> isTutorialPlayed{"MarshmallowCupTutorialPlayed", InCloud};
    SavedValue<bool> isUpdateChecked{"MarshmallowCupManager_UpdateChecked", OnPhone};
    int wonNumber = 0;
};

inline MarshmallowCup& Cup() { return MarshmallowCup::Instance(); }
