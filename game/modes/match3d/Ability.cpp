/*
 * Carries out the match3d abilities on a running game: more time, frozen time, a shuffled heap,
 * sweets thrown back from the tray or taken away. The two removing abilities choose their sweets,
 * mark their state, empty the tray of them and only then play the animation, so the game's state
 * is settled before any wait. Some runs hold a guard for as long as the coroutine lives.
 */
#include "game/modes/match3d/Ability.h"

#include "foundation/utility/CollectionExtension.h"
#include "game/analytics/LogHelper.h"

namespace Custom::Match3D
{

using Q7NModule::Utility::Shuffle;

Task<> AddTimerAbility::Run(PlayController& game)
{
    co_await game.View().BringTime(int(AddTimeSeconds));
    // The round may end while the time flies in, so the state is checked after the animation and
    // not before.
    if (game.GetState() != PlayController::State::Over) game.AddTime(AddTimeSeconds);
}

// ---- back to the heap

/// One after the other, and their goals count up again as they go.
Task<> ClearAllAbility::Run(PlayController& game)
{
    constexpr double apart = 0.12;
    LogHelper::SendVerboseLog("Match3DClearAllAbilityView.OnRun Start");
    // Input stays locked until the coroutine ends, also by the early return below.
    const Underway lock = game.LockInput();
    for (const Ref<Tray::Item>& item : game.ForceRemoveMany(clearCount))
    {
        game.OnRevert(*item->sweet);
        // Started and not awaited, so the flights overlap, each 0.12 after the one before.
        game.View().ThrowBack(item).Start();
        co_await Frame.Delay(apart);
        // The round may end during the pause; the items still to come are then not thrown.
        if (game.GetState() == PlayController::State::Over) co_return;
    }
    LogHelper::SendVerboseLog("Match3DClearAllAbilityView.OnRun End");
}

Task<> RevertAbility::Run(PlayController& game)
{
    // An empty tray has no last item to take, so the run ends at once.
    if (game.GetTray().All().empty()) return Task<>::Done();
    // Held by its own Ref, as it is still needed after it has left the tray.
    const Ref<Tray::Item> last = game.GetTray().All().back();
    game.ForceRemove({last});
    game.OnRevert(*last->sweet);
    return game.View().ThrowBack(last);
}

Task<> ShuffleAbility::Run(PlayController& game)
{
    const Underway run(running);
    co_await game.View().ShuffleHeap();
}

// ---- the time

Task<> TimerForceStopFrozenAbility::Run(PlayController& game)
{
    // The run is done at once; it does not wait for the freeze to end.
    game.Freeze(WaitTime);
    return Task<>::Done();
}

// ---- what is wanted, and what is not

static std::vector<Ref<Sweet>> InHeap(const PlayController& game, std::string_view kind)
{
    std::vector<Ref<Sweet>> found;
    for (const Ref<Sweet>& sweet : game.Sweets())
        if (sweet->kind == kind && sweet->state == Sweet::State::OnBoard && !sweet->IsSpecial()) found.push_back(sweet);
    // Shuffled, so that the sweets are not always taken in the order of the list.
    return Shuffle(found);
}

/// Those in the tray have been counted when they flew in.
Task<> RemoveMissionsAbility::Run(PlayController& game)
{
    const Underway run(running);
    std::vector<std::string> wanted;
    for (const PieceCount& goal : game.Goals())
        if (goal.count > 0) wanted.push_back(goal.kind);
    if (wanted.empty()) co_return;
    wanted = Shuffle(wanted);
    // A kind already begun in the tray goes first. With A, B and C wanted and only B in the tray,
    // B is taken; with none begun, the first of the shuffled kinds.
    const auto begun = std::ranges::find_if(wanted, [&](const std::string& kind) { return !game.GetTray().Incomplete(kind).empty(); });
    const std::string kind = begun == wanted.end() ? wanted.front() : *begun;

    std::vector<Ref<Sweet>> picked;
    const Tray::Items fromTray = game.GetTray().Incomplete(kind);
    for (const Ref<Tray::Item>& item : fromTray) picked.push_back(item->sweet);
    for (const Ref<Sweet>& sweet : InHeap(game, kind))
    {
        // The heap only fills up the group: with groups of three and two in the tray, one more is
        // taken and counted. If the heap has too few, fewer are taken away.
        if (picked.size() == size_t(Tray::GroupSize)) break;
        game.Count(*sweet);
        picked.push_back(sweet);
    }
    // Set before the wait below, so that InHeap no longer finds these sweets while they are flying
    // off.
    for (const Ref<Sweet>& sweet : picked) sweet->state = Sweet::State::Collected;
    game.ForceRemove(fromTray);
    co_await game.View().TakeAway(picked);
}

// Only chooses; Run makes the changes. Whole groups from the heap come first, and what is left of
// the allowance goes to smaller remainders, filled up from the tray.
std::vector<Ref<Sweet>> RemoveNotMissionAbility::Pick(const PlayController& game) const
{
    struct Kind
    {
        std::vector<Ref<Sweet>> inHeap, inTray;
    };
    std::vector<std::pair<std::string, Kind>> kinds;
    size_t left = 0;
    for (const Ref<Sweet>& sweet : Shuffle(game.Sweets()))
    {
        const bool isInHeap = sweet->state == Sweet::State::OnBoard;
        // Goals, specials and sweets that are neither in the heap nor in the tray are not
        // candidates.
        if (sweet->IsSpecial() || game.IsGoal(*sweet) || (!isInHeap && sweet->state != Sweet::State::InTray)) continue;
        auto kind = std::ranges::find(kinds, sweet->kind, [](const auto& one) { return one.first; });
        // Inserting may move the vector's storage, so the iterator is replaced by the one that
        // insert returns.
        if (kind == kinds.end()) kind = kinds.insert(kind, {sweet->kind, {}});
        (isInHeap ? kind->second.inHeap : kind->second.inTray).push_back(sweet);
        ++left;
    }
    // With PairCount 2 and groups of three at most 6 are taken, or fewer if there are fewer
    // candidates. A negative PairCount counts as zero.
    left = std::min(left, size_t(std::max(PairCount, 0) * Tray::GroupSize));
    std::erase_if(kinds, [](const auto& one) { return one.second.inHeap.empty(); }); // the tray only helps out

    std::vector<Ref<Sweet>> picked;
    const auto take = [&](std::vector<Ref<Sweet>>& from, size_t count)
    {
        for (; count > 0 && left > 0 && !from.empty(); --count, --left)
        {
            picked.push_back(from.back());
            from.pop_back();
        }
    };
    const auto hasThree = [](const auto& one) { return one.second.inHeap.size() >= size_t(Tray::GroupSize); };
    // Each round takes one group from every kind that has one. With 7 of A, 3 of B and 9 allowed:
    // three A, three B, then three more A.
    while (left > 0 && std::ranges::any_of(kinds, hasThree))
        for (auto& one : kinds)
            if (hasThree(one)) take(one.second.inHeap, Tray::GroupSize);

    // The kinds nearest to a whole group come first, in case the allowance does not reach them
    // all.
    std::ranges::stable_sort(kinds, std::greater(), [](const auto& one) { return one.second.inHeap.size(); });
    for (auto& [name, kind] : kinds)
    {
        // Worked out before the heap's list is emptied: two in the heap leave one to take from the
        // tray. A kind can still hold more than a group only when the allowance is used up, and
        // then take does nothing.
        const size_t missing = size_t(Tray::GroupSize) - kind.inHeap.size();
        take(kind.inHeap, Tray::GroupSize);
        take(kind.inTray, missing);
    }
    return picked;
}

Task<> RemoveNotMissionAbility::Run(PlayController& game)
{
    const std::vector<Ref<Sweet>> picked = Pick(game);
    Tray::Items fromTray;
    // The tray is asked to give up only its own picked items; those from the heap need just the
    // new state and the animation.
    for (const Ref<Tray::Item>& item : game.GetTray().All())
        if (std::ranges::find(picked, item->sweet) != picked.end()) fromTray.push_back(item);
    for (const Ref<Sweet>& sweet : picked) sweet->state = Sweet::State::Destroyed;
    game.ForceRemove(fromTray);
    return game.View().TakeAway(picked);
}

}
