#pragma once

#include "game/cloud_save/TwoSaves.h"
#include "game/events/common/RewardLadder.h"
#include "game/events/common/SeasonEvent.h"
#include "game/ui/themes/SeasonPassThemeChanger.h"

/// What the player has in one season of the pass. A season that comes twice, since somebody has set the date, finds all as it was.
struct PassRecord
{
    explicit PassRecord(int season);

    const int Season;
    SavedValue<int> ShownKeys, NewKeys; // those that he has seen open doors, and those that he has won since
    SavedValue<int> StartUserLevel; // how far he was when the first came into the lobby's icon; -1
    SavedValue<std::string> TakenGifts; // for each door a set of bits: "1,2,0"
    SavedValue<bool> IsTreasureTaken;
    SavedValue<bool> HasSeenPass; // open the golden doors
};

/// What the lobby's icon shows once keys have come into it, until the player looks or leaves the lobby.
struct IconProgress
{
    DESCRIBE_RECORD(IconProgress, showAlert, lastTier, lastProgress)
    bool showAlert = false; // that the door has opened
    int lastTier = 0, lastProgress = 0; // the door, and the keys for it
};

NAMED_ENUM(RewardType, Free, Premium)

/// Each month won levels bring keys, which open one door after another on the way down below the meadow. Behind each is a gift. The golden
/// doors are for those who have bought the season's pass, and so is the treasure at the bottom, which counts as the door after the last.
/// A door may have a gift of both types: then it turns golden for who has had the free one.
class PassEvent final : public SeasonEvent
{
public:
    enum class Door { Ahead, NeedsPass, Ready, Taken };
    using Look = SeasonPass::SeasonPassTheme;
    static constexpr std::string_view ShopItemId = "newgoldenpass2";

    PassEvent();
    static PassEvent& Instance() { return Of<PassEvent>("SeasonPass"); }

    PassRecord& Record() const; // of the season that was begun last
    Look LookNow() const { return LookOf(Season.LastBegun()); }
    static Look LookOf(int season);
    /// "SeasonPass@Halloween" is how a text is worded in that look, where it has words of its own. In templates a <PassDress> sees to it.
    std::string KeyOf(std::string_view text) const;
    std::string Dress(int season) const override { return NameOf(LookOf(season)); }
    /// The first key brings it into the lobby.
    bool IsInLobby() const { return Phase() == SeasonPhase::Running && Keys() > 0 && !IsComplete(); }
    bool IsComplete() const override;

    Event<int> OnUnlock; // the keys that he has seen lead just to this door
    Event<int, RewardType> OnClaim; // he has taken what was behind this one
    Event<> OnPurchase; // the pass opens the golden doors to him

    // ---- keys
    const RewardLadder& Ladder() const;
    int Keys() const; // all that were won
    bool CanEarn() const override { return Phase() == SeasonPhase::Running && Keys() < Ladder().TotalGoal(); }
    void EarnKey();
    void MarkKeysAsSeen();
    void NoteStartLevel(); // once in a season
    int KeysToArrive = 0; // in the lobby's icon; a new start shows them there
    SavedValue<IconProgress> IconShows{"SeasonPassIconProgress", OnPhone};

    // ---- doors
    int DoorCount() const { return int(Ladder().steps.size()) + 1; } // with the treasure's
    const RewardInfos& GiftsBehind(int door, RewardType type) const;
    RewardType TypeShownAt(int door) const;
    BoxType BoxBehind(int door) const { return IsTreasure(door) ? BoxType::LastBonus : Ladder().steps.at(size_t(door)).boxType; }
    Door StateOf(int door) const { return StateOf(door, Keys(), HasPass()); }
    Door StateOf(int door, int keys, bool hasPass) const;
    int Count(Door state) const { return Count(state, Keys()); }
    int Count(Door state, int keys) const;
    /// All that is ready behind these; it is still to be shown.
    RewardInfos Take(const std::vector<int>& doors);
    RewardInfos TakeAll();
    RewardInfos GoldenGifts() const; // all that the pass brings, if it is bought now
    static void AddTogether(RewardInfos& sum, const RewardInfos& more); // the same things in one

    // ---- the pass
    bool HasPass() const;
    bool IsTooLateForPass() const; // no season is on, and it would open no door any more
    bool IsPassOnSale() const { return IsInLobby() && !HasPass(); }
    /// Opens the golden doors of this season. Those of the next when this one has a pass already, or is over and has no door for it.
    void AddPass();
    /// Those that have not been used up: one opens the season that is on, unless it has a pass already, and the others wait.
    void TakeOverPasses(const DataSync::TwoSaves::GivenUp& givenUp);
    /// Before all events had one calendar, the pass counted its seasons itself.
    void BringOldSeason();
    /// Pays all that is still to be taken of a season that is over.
    void Settle();
    Task<> ShowDuePopups() override; // once a season is over, the way down with what is still behind its doors
    void OpenStartPopup() const override; // how it goes
    void OpenMainPopup() const override; // whoever comes before he is invited gets his lesson then
    bool HasNewsBelow() const; // the first door, or the golden ones, have opened
    void BeginLessonIfDue();
    bool IsTeaching = false; // the way down that opens next gives the lesson

    // ---- for testers
    void MoveTo(int door); // that it comes next; on the way down the lobby shows the keys
    void ForgetGifts();
    void ForgetPass();
    void ForgetLesson() { hadLesson = false; }

    /// For pictures of the screens: a season in which the player has taken the first gift.
    void Pretend(int season, int keys, bool hasPass);

private:
    bool IsTreasure(int door) const { return door + 1 == DoorCount(); }
    bool IsReached(int door, int keys) const;
    bool IsTaken(int door, RewardType type) const; // or there is none
    bool HasGiftForPass(int door) const { return IsReached(door, Keys()) && !IsTaken(door, RewardType::Premium); }
    void MarkTaken(int door, RewardType type);
    void PutOnTheWay(int keys);
    bool IsLessonDue() const { return IsInLobby() && !hadLesson() && Record().NewKeys() > 0; }
    void BeginIfDue();
    void OpenGoldenDoors();
    void Log(std::string_view action, const std::string& track = "-") const;

    mutable std::optional<PassRecord> record, recordBefore; // the second only goes into the cloud save, too
    SavedValue<std::string> seasonFlags{"PremiumPassSeasonRecord", InCloud, "0"}; // for each season a set of bits
    SavedValue<int> passesForLater{"SeasonPassKeptForNextSeason", InCloud};
    SavedValue<bool> hadLesson{"SeasonPassDidShownTutorial", InCloud};
};
