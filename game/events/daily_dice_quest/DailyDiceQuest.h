#pragma once

#include "game/events/daily_dice_quest/Dice.h"
#include "game/events/daily_dice_quest/DiceBoard.h"
#include "game/events/daily_dice_quest/DiceQuests.h"

namespace Custom::DailyDiceQuest
{

/// The event. A throw is spent, moves the figure and pays in one frame; the screens show it afterwards, or after the next start. What is
/// left of a day when it is over, or when the chest is reached, becomes coins.
class DailyDiceQuestController final : public QuestController
{
public:
    static constexpr int AvailableLevel = 25, TodayQuestsCount = 5, CoinPerRemainDiceTo = 50;
    static constexpr std::array<int, TodayQuestsCount> RewardDiceCountList{3, 4, 5, 6, 7};

    DailyDiceQuestController();
    static DailyDiceQuestController& Instance();

    Dice Dices;
    DiceBoard Board;
    SavedValue<bool> HasShownTutorial{"DailyDiceQuest_HasShownTutorial", InCloud};

    // ---- how the player stands
    bool IsAvailableDay() const { return Season.Current().has_value(); }
    bool IsAvailableLevel() const;
    bool IsSeasonEnd() const { return Season.Owing().has_value(); }
    bool IsClearCurrentSeason() const { return IsPlayingNow() && Board.IsChestReached(); }
    TimeSpan RemainTime() const; // of the day that is played; negative when it is over

    int ClaimedQuestCount() const;
    bool CanRollDice() const { return Dices.MyDiceCount() > 0; }
    bool HasDice() const { return CanRollDice() || ClaimableQuestCount() > 0; }
    /// With those of the quests that are done: after the chest nobody claims them, and the day could not end.
    int RemainDiceCount() const;
    int RemainDiceToCoin() const { return RemainDiceCount() * CoinPerRemainDiceTo; }

    bool CanShowLock() const { return !IsAvailableLevel() && IsAvailableDay(); }
    bool CanShowIcon() const;
    bool CanExposeEndPopup() const { return IsSeasonEnd() && HasDice(); }
    bool CanExposeRemainingDicePopup() const { return IsClearCurrentSeason() && CanRollDice(); }
    bool CanExposeTutorial() const { return IsActivated() && CanPlay() && !HasShownTutorial(); }

    // ---- what he does
    void TryUpdateProgress(const QuestParameter& happened) override; // not before he has been shown the event
    void OnClaimQuest(int order);
    std::optional<Dice::Faces> OnRollDice();
    void OnChangeRemainedDicesToCoin();

    // ---- the way from the lobby
    Task<> OnClickIcon();
    Task<> ShowWhatIsLeft(); // of a day whose chest was reached
    Task<> ShowEnd(); // of a day that is over, if something is left of it
    Task<> ShowTutorial(); // on the first visit

    // ---- for testers
    void ForceReset();
    void ForceResetAll();

private:
    const std::vector<Ref<Quest>>& AllQuests() const override { return catalogue; }
    std::vector<int> DrawQuests(const std::vector<int>& previous) override;
    void OnActivated() override;
    bool CanPlay() const override { return IsAvailableDay() && IsAvailableLevel(); }
    bool CanReset() const override { return IsSeasonEnd() && !HasDice(); }
    void Reset() override;

    Task<> ShowPopup(bool isTutorial);
    Task<> AnimCoinAfterRemainedDicePopup();

    const std::vector<Ref<Quest>> catalogue;
};

inline DailyDiceQuestController& TheEvent() { return DailyDiceQuestController::Instance(); }

/// The day's quest at this place. Throws when there is none.
DailyDiceQuestQuest& QuestOfToday(int order);

}
