#pragma once

#include "game/data/Dated.h"
#include "game/events/anniversary/AnniversaryEventRecorder.h"
#include "game/events/common/ChestEvent.h"

/// An event with fixed dates, whose days are rows of assets/Calendar.json under its name. Pieces carry badges; those that a won level has
/// collected are tickets, and pay for one present after the other. What belongs to one edition, such as ChristmasEvent, is its templates,
/// its words, and its data with what joining brings.
class AnniversaryEvent final : public ChestEvent
{
public:
    AnniversaryEvent(const Dated& days, int unlockLevel);

    /// The edition that the player has joined, or else the first.
    static AnniversaryEvent& Played();
    bool IsJoined() const { return AnniversaryEventRecorder::EventName() == Name; }

    SeasonPhase Phase() const override;
    const RewardLadder& LadderOf(int season) const override { return Data().tiers; }
    const RewardInfos& StartRewards() const { return Data().startRewards; }
    /// Tickets that are not yet paid into a present, as far as the player has seen them counted.
    int LastConfirmedTicketCount() const;
    int TicketCount() const;
    bool ReceiveReward() override;

    /// From the next level on it counts. The first time in his life the player is shown the way.
    bool MayJoin() const;
    Task<> CheckEventStart();
    void OpenMainPopup() const override;
    void OpenStartPopup() const override { OpenScreen().Start(); } // with a lock

private:
    void OnLevelWon() override;

    struct Contents
    {
        DESCRIBE_RECORD(Contents, startRewards, tiers)
        RewardInfos startRewards;
        RewardLadder tiers;
    };
    const Contents& Data() const;

    // ---- its years in the record
    SeasonRecord::Kept KeptInRecord() const;
    LadderProgress ProgressOf(int season) const override;
    int RoundOf(const std::string& eventId) const; // -1 when it names another event
    int LastJoined() const;
    void Join(int round) const;
    void Complete(int round) const;

    Task<bool> JoinIfCan(); // true when he has joined just now, and has seen what that brings
    Task<> JoinAndOpen();
    Task<> OpenScreen() const;
    Task<> ShowScreen() const override { return OpenScreen(); }
    Task<> SayGoodbye() override;
    Ref<Custom::CollectingHook> MakeHook() const override;

    mutable std::optional<Contents> contents;
};
