/*
 * Counts the time since the player last touched a sweet, and outlines some to take when it grows
 * long. UpdateTimer leads to ShowHint, which lets Choose pick among the uncovered sweets, and
 * ShowHintView keeps the outline on for a while. Init takes it back and starts anew, on input and
 * when the component is disabled.
 */
#include "game/modes/match3d/Match3DHintHandler.h"

#include "foundation/utility/CollectionExtension.h"
#include "game/analytics/LogHelper.h"
#include "game/modes/match3d/PlayView.h"

namespace Custom::Match3D
{

REGISTER(Match3DHintHandler)

namespace
{

struct Kind
{
    std::string name;
    bool isGoal;
    std::vector<Match3DHintHandler::Uncovered> uncovered;
    int inTray = 0;

    int Triples() const { return int(uncovered.size()) / Tray::GroupSize; }
    std::vector<Sweet*> Nearest(int count) const
    {
        auto sorted = uncovered;
        std::ranges::stable_sort(sorted, {}, &Match3DHintHandler::Uncovered::z);
        std::vector<Sweet*> nearest;
        for (int i = 0; i < std::min(count, int(sorted.size())); ++i) nearest.push_back(sorted[size_t(i)].sweet);
        return nearest;
    }
};

}

std::vector<Sweet*> Match3DHintHandler::Choose(const PlayController& controller, const std::vector<Uncovered>& uncovered)
{
    std::vector<Kind> kinds;
    for (const Uncovered& one : uncovered)
    {
        auto kind = std::ranges::find(kinds, one.sweet->kind, &Kind::name);
        if (kind == kinds.end()) kind = kinds.insert(kind, {one.sweet->kind, controller.IsGoal(*one.sweet), {}});
        kind->uncovered.push_back(one);
    }
    int room = Tray::SlotCount;
    for (const Ref<Sweet>& sweet : controller.Sweets())
    {
        if (sweet->state != Sweet::State::InTray) continue;
        --room;
        // A kind that lies only in the tray has no entry, as there is nothing of it to point at.
        if (const auto kind = std::ranges::find(kinds, sweet->kind, &Kind::name); kind != kinds.end()) ++kind->inTray;
    }
    kinds = Q7NModule::Utility::Shuffle(kinds); // so that it is not always the same of two that are as good

    if (room >= Tray::GroupSize)
    {
        for (const bool isGoal : {false, true})
        {
            const Kind* best = nullptr;
            // More than the best so far, and at first more than 0: a kind with fewer than three
            // uncovered is passed over here.
            for (const Kind& kind : kinds)
                if (kind.isGoal == isGoal && kind.Triples() > (best ? best->Triples() : 0)) best = &kind;
            if (best) return best->Nearest(Tray::GroupSize);
            // No whole triple of this sort, so go on with a group that is begun in the tray, even
            // if too few are uncovered to complete it.
            for (const Kind& kind : kinds)
                if (kind.isGoal == isGoal && kind.inTray > 0) return kind.Nearest(Tray::GroupSize - kind.inTray);
        }
        return {};
    }
    // With two slots free, one in the tray plus two uncovered comes first, then two plus one. With
    // one slot free only the latter fits.
    for (int inTray = room == 2 ? 1 : 2; inTray < Tray::GroupSize; ++inTray)
        for (const bool isGoal : {false, true})
            for (const Kind& kind : kinds)
                if (kind.isGoal == isGoal && kind.inTray == inTray && int(kind.uncovered.size()) >= Tray::GroupSize - inTray)
                    return kind.Nearest(Tray::GroupSize - inTray);
    return {};
}

void Match3DHintHandler::Init()
{
    showHintCancel.Cancel();
    // Has to come before the list is cleared, which is where Outline finds the sweets.
    Outline(false);
    showing.clear();
    hasShownHint = false;
    elapsedTime = 0;
}

void Match3DHintHandler::UpdateTimer(float seconds, const PlayController& controller)
{
    if (hasShownHint) return;
    elapsedTime += seconds;
    if (elapsedTime > ShowHintInterval) ShowHint(controller);
}

void Match3DHintHandler::ShowHint(const PlayController& controller)
{
    LogHelper::SendVerboseLog("ZozirIrid.Match3DHintHandler.ShowHint");
    // From -7 it takes 14 seconds to pass 7 again.
    elapsedTime = -ShowHintInterval; // without one, the next look comes later
    for (Sweet* sweet : Choose(controller, GetNode().Get<PlayView>()->GetTopEntityViews())) showing.emplace_back(sweet);
    if (!showing.empty()) ShowHintView().Start();
}

Task<> Match3DHintHandler::ShowHintView()
{
    hasShownHint = true;
    showHintCancel.Renew();
    Outline(true);
    co_await Frame.Delay(SecondsShown, showHintCancel.GetToken());
    Outline(false);
    showing.clear();
    elapsedTime = 0;
}

void Match3DHintHandler::Outline(bool isOn)
{
    for (const Ref<Sweet>& sweet : showing) GetNode().Get<PlayView>()->SetHint(*sweet, isOn);
}

}
