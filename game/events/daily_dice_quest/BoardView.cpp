/*
 * Draws the day's dice board: the tiles with their gifts, boxes and chest, and the figure that
 * hops round them. DiceBoardView makes the tile views once from templates and hands them with the
 * figure to BoardGameView, which calls them during a walk. When the figure comes to rest, the
 * tile's OnArrive sends out pictures of its rewards. The views read the tiles and the event's
 * state, and of these they change only whether a box has been seen open.
 */
#include "game/events/daily_dice_quest/BoardView.h"

#include "engine/core/Clock.h"
#include "engine/input/Input.h"
#include "engine/scene/Template.h"
#include "game/data/SimpleSound.h"
#include "game/events/daily_dice_quest/DailyDiceQuest.h"
#include "game/events/daily_dice_quest/SmallPopups.h"
#include "game/ui/bubbles/MessageBubbleHelper.h"
#include "game/ui/PageSpeedHandler.h"
#include "ui_framework/input_locks/ScreenLock.h"
#include "ui_framework/pools/Pool.h"

using Q7NModule::VQPool::Pool;

namespace Custom::DailyDiceQuest
{

REGISTER(DiceTileView)
REGISTER(DiceBoxTileView)
REGISTER(DiceChestTileView)
REGISTER(BabyMarsh)
REGISTER(DiceBoardView)

// ---- a tile

/// As the kind that its view shows. Developers hear of another, and nothing is drawn of it.
template <class Kind> static Kind* TileAs(const Weak<BoardGame::BoardGameTile>& tile, const char* complaint)
{
    auto* const found = dynamic_cast<Kind*>(tile.IfAlive());
    Assertion::Check(found, complaint);
    return found;
}

void DiceTileView::SetView(BoardGame::BoardGameTile& newTile, bool isTokenOn)
{
    tile = &newTile;
    animator->Play(isTokenOn ? "downIdle" : "idle");
    if (gift) gift->SetActive(!TheEvent().IsClearCurrentSeason());
    if (!drawer) return;
    // Only the first reward of the tile is drawn.
    if (const auto* giving = TileAs<RewardTile>(tile, "SetView : boardGameTile is not DailyDiceQuestBonusRewardTile bonusRewardTile"))
        drawer->DrawReward(giving->Rewards().at(0));
}

Task<> DiceTileView::OnArrive()
{
    if (drawer && TileAs<RewardTile>(tile, "OnArrive : boardGameTile is not DailyDiceQuestBonusRewardTile bonusRewardTile"))
        FlyReward(drawer->GetRewardInfo()).Start();
    return Task<>::Done();
}

Task<> DiceTileView::FlyReward(RewardInfo reward, Vector3 offset, float size)
{
    // Gives the drawer back to the pool on every way out, also when the wait below is cancelled by
    // an exception.
    struct Flying
    {
        Weak<RewardDrawer> drawer; // it goes with the popup
        ~Flying()
        {
            if (drawer) Pool::AbandonImmediate(drawer->GetNode());
        }
    };
    const Flying flying{Pool::GetItem<RewardDrawer>("DiceFlyingReward", GetNode().Parent()->Parent())}; // above all tiles
    if (!flying.drawer) co_return;
    flying.drawer->GetNode().SetPosition(GetNode().Position() + offset);
    flying.drawer->GetNode().SetScale(size);
    flying.drawer->DrawReward(reward);
    flying.drawer->GetNode().Get<Animation>()->Restart(); // it may have flown before
    SimpleSound::Play("sfx_reward_chest_get_item");
    co_await Frame.Delay(1.3, WhileInUse()); // as long as its animation
}

// ---- a box

static constexpr const char* noBox = "boardGameTile is not DailyDiceQuestRandomRewardTile randomRewardTile";

void DiceBoxTileView::SetView(BoardGame::BoardGameTile& newTile, bool isTokenOn)
{
    // First, because it sets the tile that the next line reads.
    DiceTileView::SetView(newTile, isTokenOn);
    if (const auto* shown = TileAs<RandomRewardTile>(tile, noBox)) box->Play(shown->IsSeenOpen() ? "opened" : "ready");
}

Task<> DiceBoxTileView::OnArrive()
{
    auto* const arrived = TileAs<RandomRewardTile>(tile, noBox);
    if (!arrived || arrived->IsSeenOpen()) co_return;
    // Marked before the lid moves, so a later arrival or redraw finds the box open and no second
    // gift flies.
    arrived->IsSeenOpen = true;
    box->Play("open");
    FlyReward(arrived->Reward()).Start();
}

// ---- the chest

void DiceChestTileView::SetView(BoardGame::BoardGameTile& newTile, bool)
{
    // Passing false keeps this tile in its idle pose even with the figure on it.
    DiceTileView::SetView(newTile, false);
    // Must follow the call above, which hides the gift once the season is cleared.
    gift->SetActive(true);
    chest->Play(TheEvent().IsClearCurrentSeason() ? "opened" : "ready");
}

Task<> DiceChestTileView::OnArrive()
{
    const auto* const arrived = dynamic_cast<ChestRewardTile*>(tile.IfAlive());
    if (!arrived) co_return;
    const RewardInfos rewards = arrived->Rewards();
    {
        // Tied to this block, so that touch handling and the screen locks return to their former
        // state when the popup closes or throws, before the chest opens.
        struct Untouched
        {
            Untouched() { PageSpeedHandler::Instance().IgnoreTouch(true); }
            ~Untouched() { PageSpeedHandler::Instance().IgnoreTouch(false); }
        } const untouched;
        const Q7NModule::Core::ScreenLocksLifted lifted;
        co_await PopupUtility::ShowAsync<DailyDiceQuestChestRewardPopup>(rewards);
    }
    chest->Play("open");
    constexpr int across = 3;
    constexpr float columns = 120, rows = 134, below = -333, seconds = 0.1f, size = 0.88f; // from their places on the tray
    std::vector<Task<>> flights;
    for (int i = 0; i < int(rewards.size()); ++i)
    {
        // Three in a row, around the middle column. The fifth gift, i = 4, lies in column 0 and
        // row 1, at x = 0 and y = -333 - 134 = -467.
        const Vector3 place(float(i % across - 1) * columns, below - float(i / across) * rows, 0);
        flights.push_back(FlyReward(rewards[size_t(i)], place, size));
        co_await Frame.Delay(seconds, WhileInUse());
    }
    // The chest's turn ends only with the last gift, and so the move counts as seen only then.
    for (const Task<>& flight : flights) co_await flight;
}

// ---- the figure

void BabyMarsh::Init(Vector3 place, BoardGame::BoardGameDirectionType direction)
{
    GetNode().SetPosition(place);
    animator->Play(TheEvent().IsClearCurrentSeason() ? "reward" : "idle");
    SetDirection(direction);
}

void BabyMarsh::SetDirection(BoardGame::BoardGameDirectionType direction)
{
    using enum BoardGame::BoardGameDirectionType;
    // North and South are not mirrored and keep the look to the left.
    const bool isMirrored = direction == East || direction == NorthEast || direction == SouthEast; // it is drawn as it looks to the left
    figure->SetScale({isMirrored ? -1.f : 1.f, 1, 1});
}

Task<> BabyMarsh::AnimMove(Vector3 place, BoardGame::BoardGameDirectionType direction, bool)
{
    constexpr float height = 64;
    const Vector3 from = GetNode().Position();
    animator->Play("move");
    SetDirection(direction);
    // The hop passes through the point halfway, raised by the height, and comes down at the goal.
    // Linear easing keeps neighbouring hops at one even pace.
    co_await Sequence::Make()
        .Append(MoveAlong(GetNode(), {(from + place) / 2 + Vector3(0, height, 0), place}, 0.4f).SetEase(EaseKind::Linear))
        .CallAt(0.1f, [] { SimpleSound::Play("baby_marsh_jump"); })
        .SetTarget(*this)
        .Ended();
    // If the figure went out of use during the hop, the exception ends the walk in PlayBoardGame
    // before the move is marked as seen.
    WhileInUse().ThrowIfCancelled();
}

// Ends at the first press or after the given seconds, whichever comes first.
static Task<> PressOrDelay(double seconds)
{
    const double end = Frame.Time + seconds;
    co_await Frame.Until([end] { return Frame.Time >= end || Input::IsAnyDown(); });
}

void BabyMarsh::ShowToastMessageWhenClear()
{
    SimpleSound::Play("sinker_get");
    words->GetNode().SetActive(true);
    words->SetDefault();
    MessageBubble::MessageBubbleHelper::ShowAsyncWithoutSetting(*words, PressOrDelay(2.5), true).Start();
}

// ---- the ring

/// It begins below in the middle and goes round to the left; the chest is above in the middle.
Vector2 DiceBoardView::PlaceOf(int tile)
{
    // The sides are 3, 8, 6, 8 and 3 steps long, together 28, which leads back to the start.
    constexpr int halfWidth = 3, halfHeight = 4;
    constexpr std::array<std::array<int, 3>, 5> sides{
        {{-1, 0, halfWidth}, {0, 1, 2 * halfHeight}, {1, 0, 2 * halfWidth}, {0, -1, 2 * halfHeight}, {-1, 0, halfWidth}}};
    Vector2 place(0, -halfHeight);
    for (const auto& [x, y, length] : sides)
    {
        // Takes from each side what is left of the number. Tile 14 goes 3 left, 8 up and 3 right,
        // which is (0, 4), above in the middle; the other sides then add nothing.
        const int steps = std::min(tile, length);
        place += Vector2(float(x * steps), float(y * steps));
        tile -= steps;
    }
    return place;
}

void DiceBoardView::MakeTiles()
{
    // The special kinds are asked for before RewardTile, since a chest or box derived from it
    // would match that too.
    const auto templateOf = [](const BoardGame::BoardGameTile& tile)
    {
        if (dynamic_cast<const ChestRewardTile*>(&tile)) return "DiceChestTile";
        if (dynamic_cast<const RandomRewardTile*>(&tile)) return "DiceBoxTile";
        return dynamic_cast<const RewardTile*>(&tile) ? "DiceGiftTile" : "DiceTile";
    };
    std::vector<std::pair<int, Node*>> made;
    for (int i = 0; i < TheEvent().Board.TotalTileCount(); ++i)
    {
        const Ref<Node> node = Template::Named(templateOf(*TheEvent().Board.Tiles()[size_t(i)]))->Make(tiles);
        node->SetLocalPosition(PlaceOf(i) * pitch);
        views.emplace_back(node->Get<BoardGame::BoardGameTileView>());
        made.emplace_back(i, node.Get());
    }
    const auto farness = [](const auto& one)
    {
        const Vector2 place = PlaceOf(one.first);
        return std::pair(place.y, std::abs(place.x)); // the chest's wide plate, in the middle, lies over both its neighbours
    };
    // The highest row comes first, and within a row the tile farthest from the middle. As each is
    // then set last in turn, lower rows lie over higher ones.
    std::ranges::stable_sort(made, std::greater(), farness);
    for (const auto& [number, node] : made) node->SetAsLast();
}

void DiceBoardView::Initialize()
{
    // Made once; later calls keep the views and only show the state anew.
    if (views.empty()) MakeTiles();
    Init(TheEvent().Board, views, {marsh.IfAlive()});
    // After Init, which puts the figure on its booked tile and fills the views that GetTokenPos
    // reads. Tile 13 is the left neighbour of tile 14.
    if (TheEvent().IsClearCurrentSeason()) marsh->GetNode().SetPosition(GetTokenPos(TileIndexWhenClearSeason));
}

void DiceBoardView::OnArrive()
{
    Arrived();
    SimpleSound::Play("baby_laugh");
}

}
