#pragma once

#include "game/data/SavedNumbers.h"
#include "game/events/common/SeasonSets.h"

/// Something that happened in the game, as quests hear of it. Each sort is a class with its own data.
class QuestParameter
{
public:
    virtual ~QuestParameter() = default;
};

/// What the player has reached, or as much of it as he has been shown.
enum class QuestProgressType { Current, Previous };

/// One thing to do so many times within a season. What is done, and how far it has been shown, are stored under the quest's own key.
class Quest : public Object
{
public:
    explicit Quest(const std::string& key)
        : Progress(key + "_CurrentProgress", InCloud), ShownProgress(key + "_PrevProgress", InCloud), IsClaimed(key + "_IsClaimed", InCloud)
    {}

    virtual int Goal() const = 0;
    int GetProgress(QuestProgressType progressType) const;
    bool IsCompleted(QuestProgressType progressType = QuestProgressType::Current) const { return GetProgress(progressType) >= Goal(); }
    bool CanClaim(QuestProgressType progressType = QuestProgressType::Current) const { return IsCompleted(progressType) && !IsClaimed(); }

    /// A completed quest stays as it is until it is reset.
    void OnUpdateProgress(const QuestParameter& parameter);
    virtual void Reset();

    SavedValue<int> Progress, ShownProgress;
    SavedValue<bool> IsClaimed;

protected:
    virtual int GetProgressIncreased(const QuestParameter& parameter) const = 0; // 0 for what it does not count
    virtual bool NeedToResetProgress(const QuestParameter& parameter) const { return false; }

    /// For a quest that needs this sort. None, and reported, when it is another.
    template <class T> static const T* GetParameterType(const QuestParameter& parameter)
    {
        const auto* const needed = dynamic_cast<const T*>(&parameter);
        if (!needed) MissParameter(typeid(T));
        return needed;
    }

private:
    static void MissParameter(const std::type_info& needed);
};

/// An event that draws some quests for each of its seasons, as soon as the player may take part. A season that is over goes on owing what
/// can be claimed, and the next begins when nothing is owed any more.
class QuestController : public Object
{
public:
    QuestController(const std::string& event, Seasons dates) : QuestController(event, New<SeasonSet>(event, std::move(dates), DateTime()))
    {}

    /// When progress was made or a quest was claimed.
    Event<> OnQuestProgressAdvanced;

    SavedValue<bool> IsPlayingNow; // quests were drawn

    bool IsActivated() const { return runs.IsActivated() && Season.LastBegun() >= 0; }
    bool CanProceedAnyQuest() const { return IsPlayingNow() && IsActivated() && !Season.Owing(); }
    std::vector<Ref<Quest>> Assigned() const; // this season's, in their order
    Ptr<Quest> AssignedAt(int order) const; // none when there are fewer
    int ClaimableQuestCount() const;

    /// At the start, at each entry into the lobby, and when something was claimed or exchanged.
    virtual void TryResetAndLoadNewSeason();
    virtual void TryUpdateProgress(const QuestParameter& parameter);
    bool Claim(int order); // only marks it; the event pays in the same frame. False when there is no such quest

    StrictSeasonRecord& Season;

protected:
    /// All from which an edition of the event draws.
    virtual const std::vector<Ref<Quest>>& AllQuests() const = 0;
    /// Their numbers in that list; those of the season before are there to be varied.
    virtual std::vector<int> DrawQuests(const std::vector<int>& previous) = 0;
    virtual void OnActivated() {} // a season has begun, though perhaps without quests
    virtual bool CanPlay() const { return Season.Current().has_value(); }
    virtual bool CanReset() const { return IsActivated() && Season.Owing() && ClaimableQuestCount() == 0; }
    virtual void Reset();

private:
    QuestController(const std::string& event, const Ref<SeasonSet>& run)
        : IsPlayingNow(event + "_IsPlayingNow", InCloud), Season(run->Season), runs(fmt::format("{0}.{0}SeasonSet", event), {run})
    {}

    SeasonSets runs; // one, which has no end
    SavedNumbers assignedIndexes{"Quest_CurrentSeasonQuestIndexList"}, previousIndexes{"Quest_PrevSeasonQuestIndexList"};
};
