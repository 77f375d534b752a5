/*
 * Counts what the player does towards the quests drawn for a season. Only their indexes are
 * stored, and Assigned looks them up in AllQuests at each call. TryResetAndLoadNewSeason has to
 * draw them before TryUpdateProgress counts anything, and Reset empties the list for the next
 * draw.
 */
#include "game/events/common/Quests.h"

#include "game/Prelude.h"

int Quest::GetProgress(QuestProgressType progressType) const
{
    switch (progressType)
    {
    case QuestProgressType::Current: return Progress();
    case QuestProgressType::Previous: return ShownProgress();
    }
    throw std::out_of_range("progressType");
}

void Quest::MissParameter(const std::type_info& needed)
{
    Assertion::Check(false, fmt::format("이 퀘스트에 필요한 파라미터의 타입은 {} 입니다.", FullName(needed)));
}

void Quest::OnUpdateProgress(const QuestParameter& parameter)
{
    if (IsCompleted()) return;
    // A reset does not count the parameter that caused it. Otherwise the sum stops at the goal: 8
    // of 10 and 5 more give 10. ShownProgress stays behind then, so the difference can still be
    // shown.
    if (NeedToResetProgress(parameter)) Progress = 0, ShownProgress = 0;
    else Progress = std::clamp(Progress() + GetProgressIncreased(parameter), 0, Goal());
}

void Quest::Reset()
{
    Progress = 0;
    ShownProgress = 0;
    IsClaimed = false;
}

std::vector<Ref<Quest>> QuestController::Assigned() const
{
    std::vector<Ref<Quest>> assigned;
    const std::vector<Ref<Quest>>& all = AllQuests();
    // A stored index that the list does not have is skipped and the later ones move up: of three
    // quests, 0, 5, 2 gives quests 0 and 2, and order 1 is quest 2.
    for (const int index : assignedIndexes())
        if (index >= 0 && size_t(index) < all.size()) assigned.push_back(all[size_t(index)]);
    return assigned;
}

Ptr<Quest> QuestController::AssignedAt(int order) const
{
    const std::vector<Ref<Quest>> assigned = Assigned();
    if (order >= 0 && size_t(order) < assigned.size()) return assigned[size_t(order)];
    constexpr const char* error = "questOrderIndex 인덱스 에러 !! {} But CurrentAssignedQuests.Count = {}";
    Assertion::Check(false, fmt::format(error, order, assigned.size()));
    return nullptr;
}

int QuestController::ClaimableQuestCount() const
{
    return int(std::ranges::count_if(Assigned(), [](const Ref<Quest>& quest) { return quest->CanClaim(); }));
}

void QuestController::TryResetAndLoadNewSeason()
{
    if (CanReset()) Reset();
    if (!IsActivated())
    {
        if (!runs.HasAvailableSeason()) return;
        runs.Activate();
        if (!Assertion::Check(IsActivated(), "뭔가 잘못 됐습니다. Activate 되어야 함")) return;
        OnActivated();
    }
    // A season may be active without quests while CanPlay says no; each later call tries again
    // from here.
    if (IsPlayingNow() || !CanPlay()) return;
    if (assignedIndexes().empty()) assignedIndexes = DrawQuests(previousIndexes());
    IsPlayingNow = true;
}

void QuestController::TryUpdateProgress(const QuestParameter& parameter)
{
    if (!CanProceedAnyQuest()) return;
    for (const Ref<Quest>& quest : Assigned()) quest->OnUpdateProgress(parameter);
    OnQuestProgressAdvanced();
}

bool QuestController::Claim(int order)
{
    const Ptr<Quest> quest = AssignedAt(order);
    if (!quest) return false;
    quest->IsClaimed = true;
    OnQuestProgressAdvanced();
    return true;
}

void QuestController::Reset()
{
    // The quests are reset while the list still names them; then it is kept for the next draw, and
    // only then emptied.
    for (const Ref<Quest>& quest : Assigned()) quest->Reset();
    previousIndexes = assignedIndexes();
    assignedIndexes = {};
    IsPlayingNow = false;
    runs.Reset();
}
