#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Event.h"
#include "game/boosters/BoosterData.h"
#include "game/data/SavedValue.h"

class PlayBoosterHandler;

namespace Gildrake
{
class CheckBoosterStep;
}

/// How the game reaches boosters: which the player may use, which he has chosen, and what that costs him. Levels count from 1.
class BoosterHelper
{
    using BoosterIndex = Gildrake::BoosterIndex;

public:
    // ---- the catalogue; empty, 0 or NONE for what it does not hold

    static const BoosterData& Data();
    static Ptr<BoosterInfo> GetBoosterInfo(BoosterType type) { return Data().Find(type); }
    static std::string_view GetBoosterItemId(BoosterType type) { return BoosterExtension::ToItemId(type); }
    static int GetUnlockLevel(BoosterType type);
    static Ptr<BoosterHandler> GetBoosterButton(BoosterType type); // on the screen that was set up last
    static Ptr<Gildrake::Ability> GetBoosterAbility(BoosterType type);
    static BoosterType FindBoosterByAbility(const Gildrake::Ability* ability) { return Data().FindBoosterByAbility(ability); }
    static std::string GetLocalizedName(BoosterType type) { return BoosterData::GetBoosterName(type); }
    static std::string GetLocalizedDescription(BoosterType type) { return BoosterData::GetDescription(type); }
    static constexpr auto GetAllPlayBoosterTypes = BoosterData::PlayBoosterTypes;

    // ---- what the player may use

    /// Once he has come so far, on earlier levels too.
    static bool IsBoosterUnlocked(BoosterType type, int levelIndex);
    /// On the level that brings it a booster is free, until that level is cleared.
    static bool IsFirstAttempted(int levelIndex, BoosterType type);
    static bool IsBoosterUsable(BoosterType type, int levelIndex);
    static ValueAt<bool> IsUnlockForced(BoosterType type); // by a gift

    /// The play booster that comes with this level, as long as the player has not welcomed it.
    static BoosterType GetUnlockedPlayBoosterOn(int levelIndex);
    static void SetFreeUnlockBoosterKey(BoosterType type);

    static void ConsumeBoosterItem(std::string_view boosterItemId); // one, if he has one
    [[clang::no_destroy]] static inline Event<std::string_view> OnConsumeBoosterItem; // before it is taken

    /// Once after an update from before the magic glove: gives one, and explains it.
    static Task<> ShowUpdateGuideIfCan();

    // ---- times in which a booster is unlimited

    static bool IsInfiniteTime(BoosterType type) { return GetInfiniteBoosterRemainTime(type) > TimeSpan(); }
    static TimeSpan GetInfiniteBoosterRemainTime(BoosterType type);
    static void AddInfiniteBoosterTime(BoosterType type, int durationInMinute);
    static void AddInfiniteBoosterTime(std::string_view itemId, int durationInMinute); // unlocks it too
    [[clang::no_destroy]] static inline Event<> OnAddedInfiniteTime;

    // ---- the play booster that the next touch on the board will use

    [[clang::no_destroy]] static inline Event<> OnChangedSelectedPlayBooster; // the buttons show it already
    static Ptr<PlayBoosterHandler> SelectedPlayBooster();
    static Ptr<Gildrake::Ability> SelectedPlayBoosterAbility() { return GetBoosterAbility(GetSelectedPlayBoosterType()); }
    static BoosterType GetSelectedPlayBoosterType();
    static void SelectPlayBooster(Ptr<PlayBoosterHandler> selectedBooster, bool isGameEnd = false); // at the end nobody is told
    static void ClearSelectedPlayBooster();

    // ---- the ready boosters that the next level begins with; one that is chosen twice comes twice

    static void SelectReadyBooster(BoosterIndex index) { selectedReadyBoosters.push_back(index); }
    static void UnselectReadyBooster(BoosterIndex index);
    static bool AddOrRemoveReadyBooster(BoosterIndex index); // true when it is chosen now
    static bool IsReadyBoosterSelected(BoosterIndex index) { return std::ranges::count(selectedReadyBoosters, index) > 0; }
    static void ClearReadyBoosters();
    static bool IsAnyReadyBoosterSelected() { return !selectedReadyBoosters.empty(); }
    static bool IsAnyReadyBoosterSelectedExceptInfinite();
    static void TrySelectInfiniteBooster(); // they cost nothing, also if their time ends on the way to the level
    static void UnselectInfiniteBooster(BoosterType type); // its time has ended before; what the player had chosen himself stays
    static void GiveRandomFreeBooster(std::string_view zone); // for a video: it is the player's, and chosen
    static bool CanShowReadyTutorialNow();

    /// For each level, before the chosen ones are applied.
    static void Initialize(Gildrake::IPlayGameController& controller);
    /// Hands the chosen ones to the board, which places them with its next after-move steps.
    static void ApplyReadyBoosters(bool useInventoryItem);

    /// Those that the board was handed and has not placed yet. They are paid for, so a saved level keeps them.
    static std::vector<BoosterIndex> WaitingBoosters();
    static void AddWaitingBooster(BoosterIndex index);

private:
    static void UpdatePlayBoosterHandlers();

    [[clang::no_destroy]] static inline std::vector<BoosterIndex> selectedReadyBoosters, selectedByTime;
};
